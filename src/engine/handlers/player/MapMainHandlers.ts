import { MobileUI } from '../../../controls/touch/MobileUI/MobileUI';
import { isOrderJustDropped } from '../../../entities/control/requestAfterWalk';
import { EntityManager } from '../../../entities/EntityManager';
import { getPlayer } from '../../../entities/getPlayer';
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { ChatType } from '../../../player/chat/lineKinds';
import { WalkGrid } from '../../../renderer/map/grid/WalkGrid';
import { LatencyProbe } from '../../../renderer/probes/LatencyProbe';
import { recallPlayer } from '../units/recallPlayer';
import { onParameterChange, onRecovery, onStatRaised, onStatusBlock } from './parameters';
import { RankTypes, showRanking, showRankingOfIds, showRates, showStatusCheck } from './reports';
import { onActionFailure, onBroadcast, onNumberedMessage, onOwnChat } from './serverLines';

const { ZC } = PACKET;

const USER_COUNT_MESSAGE = 178;

function onOwnMove({ MoveData, moveStartTime }: PacketOf<typeof ZC.NOTIFY_PLAYERMOVE>): void {
    const [fromX, fromY, toX, toY] = MoveData;
    LatencyProbe.reply(toX, toY);
    recallPlayer();
    getPlayer()?.walkTo(fromX, fromY, toX, toY, 0, moveStartTime);
}

function onAttackRange({ currentAttRange }: PacketOf<typeof ZC.ATTACK_RANGE>): void {
    const player = getPlayer();
    if (player) player.attack_range = currentAttRange;
}

/**
 * Walks to the target and attacks it, unless the player has just gone elsewhere, perhaps to flee. The server may also have
 * chosen the target, when it fights for the player.
 */
function onTooFarToAttack({ targetAID }: PacketOf<typeof ZC.ATTACK_FAILURE_FOR_DISTANCE>): void {
    if (!isOrderJustDropped() && !MobileUI.isJoystickPushed) EntityManager.get(targetAID)?.onFocus();
}

/** Updates the player's own state from the map server, and shows messages to the player. */
export const MapMainHandlers = {
    init(): void {
        hookPackets([
            handle(ZC.NOTIFY_PLAYERMOVE, onOwnMove),
            handle(
                [ZC.PAR_CHANGE, ZC.LONGPAR_CHANGE, ZC.LONGLONGPAR_CHANGE, ZC.STATUS_CHANGE, ZC.COUPLESTATUS],
                onParameterChange,
            ),
            handle(ZC.STATUS, onStatusBlock),
            handle(ZC.STATUS_CHANGE_ACK, onStatRaised),
            handle(ZC.ATTACK_RANGE, onAttackRange),
            handle([ZC.BROADCAST, ZC.BROADCAST2], onBroadcast),
            handle(ZC.USER_COUNT, ({ count }) =>
                addChatMessage(USER_COUNT_MESSAGE, ChatType.INFO, { values: [count] }),
            ),
            handle(ZC.NOTIFY_PLAYERCHAT, onOwnChat),
            handle(ZC.ATTACK_FAILURE_FOR_DISTANCE, onTooFarToAttack),
            handle(ZC.ACTION_FAILURE, onActionFailure),
            handle([ZC.MSG, ZC.MSG_COLOR], onNumberedMessage),
            // The handlers are registered only once, but the next server may use another client date. So both versions
            // of the recovery packet are handled.
            handle([ZC.RECOVERY, ZC.RECOVERY2], onRecovery),
            handle(ZC.BLACKSMITH_RANK, (topTen) => showRanking(RankTypes.BLACKSMITH, topTen)),
            handle(ZC.ALCHEMIST_RANK, (topTen) => showRanking(RankTypes.ALCHEMIST, topTen)),
            handle(ZC.TAEKWON_RANK, (topTen) => showRanking(RankTypes.TAEKWON, topTen)),
            handle(ZC.ACK_RANKING, (ranking) => showRanking(ranking.rankType, ranking)),
            handle(ZC.ACK_RANKING2, showRankingOfIds),
            handle(ZC.UPDATE_MAPINFO, ({ xPos, yPos, type }) => WalkGrid.setCellType(xPos, yPos, type)),
            handle([ZC.PERSONAL_INFORMATION, ZC.PERSONAL_INFORMATION2], showRates),
            handle(ZC.ACK_STATUS_GM, showStatusCheck),
        ]);
    },
};
