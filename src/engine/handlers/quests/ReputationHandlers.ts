import { handle, hookPackets } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { reputation } from '../../../player/quests/reputation';
import { Reputation } from '../../../windows/quests/Reputation/Reputation';

export const ReputationHandlers = {
    init(): void {
        hookPackets([
            handle(PACKET.ZC.REPUTE_INFO, ({ reputeInfo }) => reputation.learn(reputeInfo)),
            handle(PACKET.ZC_REPUTE_OPEN, ({ table, type }) => Reputation.open(table, type)),
        ]);
    },
};
