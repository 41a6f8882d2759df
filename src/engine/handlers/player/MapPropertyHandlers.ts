import { Session } from '../../../core/state/Session';
import { MapFlag, MapProperty, MapType } from '../../../db/tables/world/MapProperty';
import { handle, hookPackets } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { PvPCount } from '../../../windows/events/pvp/PvPCount';
import { PvPTimer } from '../../../windows/events/pvp/PvPTimer';

const { ZC } = PACKET;

function onProperty({ type, flag = 0 }: { readonly type: number; readonly flag?: number }): void {
    const state = Session.mapState;
    state.property = type;
    state.flag = flag;
    state.isPVPZone = type === MapProperty.FREEPVPZONE;
    state.isAgitZone = type === MapProperty.AGITZONE;
    Session.IsPKZone = type === MapProperty.PKSERVERZONE;
    Session.IsSiegeMode = state.isAgitZone || (flag & MapFlag.SIEGE) !== 0;
    Session.IsEventPVPMode = type === MapProperty.EVENTPVPZONE;
    // If a packet has no flags, those of the last packet stay in force.
    if (flag === 0) return;
    const has = (bit: number) => (flag & bit) !== 0;
    state.isPVP = has(MapFlag.PVP);
    state.isGVG = has(MapFlag.GVG);
    state.isSiege = has(MapFlag.SIEGE);
    state.isNoLockOn = has(MapFlag.DISABLE_LOCKON);
    state.showPVPCounter = has(MapFlag.COUNT_PK);
    state.showBFCounter = has(MapFlag.BATTLEFIELD);
    if (state.isPVP) PvPTimer.append();
}

function onRanking(place: { readonly ranking: number; readonly total: number }): void {
    PvPCount.show();
    PvPCount.setData(place);
    if (place.total > 0 && place.ranking === 1) PvPTimer.show();
    else PvPTimer.hide();
}

function onType({ type }: { readonly type: number }): void {
    Session.mapState.type = type;
    Session.mapState.isBattleField = type === MapType.BATTLEFIELD;
}

/** Keeps `Session.mapState` as the server describes the map, and shows the ranking of its fighters. */
export const MapPropertyHandlers = {
    init(): void {
        hookPackets([
            handle([ZC.NOTIFY_MAPPROPERTY, ZC.MAPPROPERTY_R2, ZC.MAPPROPERTY], onProperty),
            handle(ZC.NOTIFY_MAPPROPERTY2, onType),
            handle(ZC.NOTIFY_RANKING, onRanking),
        ]);
    },
};
