import { hasFeature } from '../../core/state/features';
import { Session } from '../../core/state/Session';
import { spans } from '../../core/state/spans';
import { DBManager } from '../../db/DBManager';
import { getAllSignboardsForMap } from '../../db/lookups/maps';
import { EffectManager } from '../../effects/EffectManager';
import type { Entity } from '../../entities/Entity';
import { EntityManager } from '../../entities/EntityManager';
import { getPlayer } from '../../entities/getPlayer';
import { StateConsts } from '../../entities/look/StateConsts';
import { onceHandled } from '../../network/keepAlive';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { bag } from '../../player/belongings/bag';
import { cart } from '../../player/belongings/cart';
import { unansweredTalk } from '../../player/chat/unansweredTalk';
import { companions } from '../../player/company/companions';
import { guild } from '../../player/company/guild';
import { party } from '../../player/company/party';
import { Camera } from '../../renderer/camera/Camera';
import { MapScene } from '../../scene/MapScene';
import { SignboardManager } from '../../scene/SignboardManager';
import { Announce } from '../../windows/chat/Announce';
import { chooseBasicInfo } from '../../windows/status/BasicInfo/chooseBasicInfo';
import { placeAnimal } from '../handlers/units/huntingAnimals';
import { endAllStatuses } from '../handlers/units/unitStatuses';
import { PluginManager } from '../PluginManager';
import { waitForDatabase } from '../waitForDatabase';
import { introducePlayer } from './introducePlayer';
import { onWalkEnd, stopWalkRepeat } from './walkRequests';

const { CZ } = PACKET;

/** Values of `sex` from here on don't tell the character's sex. */
const NO_SEX = 2;
const RATES_COLOR = '#FFFF00';

const shown = spans.stay.keep(() => ({ rates: false }));

interface MapChange {
    readonly mapName: string;
    readonly xPos: number;
    readonly yPos: number;
}

function placePlayer(player: Entity, { xPos, yPos }: MapChange): void {
    // The last route is dropped. Otherwise, an unfinished dash would continue to its old goal.
    player.resetRoute();
    player.set({ PosDir: [xPos, yPos, 0], GID: Session.AID });
    EntityManager.add(player);
    if (player.effectState & StateConsts.EffectState.FALCON) placeAnimal(player, 'falcon');
    if (player.effectState & StateConsts.EffectState.WUG) placeAnimal(player, 'wug');
    // Packets that arrived while the map loaded may already have created an aura. The new one replaces it.
    player.aura.remove(EffectManager);
    player.aura.load(EffectManager);
}

function placeSignboards(): void {
    const columns = getAllSignboardsForMap(MapScene.currentMap.toLowerCase().replace(/\.(gat|rsw)/, ''));
    for (const [x, column] of Object.entries(columns ?? {})) {
        for (const [y, signboard] of Object.entries(column)) SignboardManager.add(Number(x), Number(y), signboard);
    }
}

/** Shows the server's rates once in a stay. On every map, they would delay real notices. */
function announceRates(): void {
    if (!Session.ratesInfo || shown.rates) return;
    shown.rates = true;
    Announce.say(Session.ratesInfo, RATES_COLOR, { allowNewlines: true });
}

function forgetMissingCompanions(): void {
    for (const companion of companions) {
        if (companion.unitId && !EntityManager.get(companion.unitId)) companion.leave(false);
    }
}

function onMapLoaded(change: MapChange): void {
    const player = getPlayer();
    if (!player) return;
    placePlayer(player, change);
    placeSignboards();
    Camera.setTarget(player);
    Camera.init();
    PluginManager.init();
    sendRequest(CZ.NOTIFY_ACTORINIT);
    // The answer also tells how slow the line is, which the first steps need.
    onceHandled(spans.map.bind(forgetMissingCompanions));
    announceRates();
    if (!hasFeature('pointShop')) return;
    if (Session.requestCashShop) sendRequest(CZ.PC_CASH_POINT_ITEMLIST);
    Session.requestCashShop = false;
    sendRequest(CZ.BLOCKING_PLAY_CANCEL);
}

/** Loads the tables again if files of them were lost. The map's loading screen hides this. */
export function refillTables(goOn: () => void): void {
    if (DBManager.lostFiles.size === 0) {
        goOn();
        return;
    }
    const dressAgain = () => {
        // The names of the clothes' files may have been missing.
        getPlayer()?.view.reload();
        goOn();
    };
    waitForDatabase(dressAgain, goOn);
}

export function changeMap({ mapName, xPos, yPos }: MapChange): void {
    // Requests that wait for the end of a walk must not be sent on the new map.
    stopWalkRepeat();
    Session.moveAction = undefined;
    MapScene.onLoad = () => onMapLoaded({ mapName, xPos, yPos });
    MapScene.setMap(mapName);
}

/**
 * Clears party, guild, companions and items before a new map server. It sends them all again and knows nothing of open
 * requests.
 */
function forgetCompany(): void {
    for (const companion of companions) companion.clear();
    bag.clear();
    cart.clear();
    party.clear();
    guild.awaitStanding();
    unansweredTalk.whispers.length = unansweredTalk.blockNicks.length = 0;
    unansweredTalk.lines.clear();
}

export function acceptEnter(
    { PosDir, sex = NO_SEX }: { readonly PosDir: ArrayLike<number>; readonly sex?: number },
    mapName: string,
): void {
    const player = getPlayer();
    if (!player) return;
    player.onWalkEnd = onWalkEnd;
    if (sex < NO_SEX) player.sex = sex;
    forgetCompany();
    endAllStatuses(player);
    chooseBasicInfo(player);
    introducePlayer(player);
    changeMap({ mapName, xPos: PosDir[0], yPos: PosDir[1] });
}
