import { handle, hookPackets } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { PCGoldTimer } from '../../../windows/events/PCGoldTimer/PCGoldTimer';

/** The points that an hour of play in a gold PC cafe earns. */
export const GoldPcCafeHandlers = {
    init(): void {
        hookPackets([
            handle(PACKET.ZC.GOLDPCCAFE_POINT, (report) => {
                PCGoldTimer.setData(report);
                PCGoldTimer.show();
            }),
        ]);
    },
};
