/*
 * Turns the server's answers about the prize wheel into calls on its window. Every answer but the
 * list of prizes carries a result, and only 0 moves the window on: to open, to show where the
 * wheel stops, to hide or to take the prize. A refused spin is also reported to the window, while
 * a refused close changes nothing.
 */
import { handle, hookPackets } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { Roulette } from '../../../windows/events/Roulette/Roulette';

const { ZC } = PACKET;

const DONE = 0;
const PRIZE_FAILURES: Partial<Record<number, string>> = {
    1: 'Failed to receive item',
    2: 'Item count exceeded',
    3: 'Overweight',
};

/** The prize wheel. Its failures appear only in the console. */
export const RouletteHandlers = {
    init(): void {
        hookPackets([
            handle(ZC.ACK_OPEN_ROULETTE, (packet) => {
                if (packet.result === DONE) Roulette.onOpen(packet);
                else console.error('Failed to open roulette:', packet.result);
            }),
            handle(ZC.ACK_ROULETTE_INFO, (packet) => Roulette.onRouletteInfo(packet)),
            handle(ZC.ACK_GENERATE_ROULETTE, (packet) => {
                if (packet.result === DONE) Roulette.onResult(packet);
                else {
                    console.error('Roulette spin failed:', packet.result);
                    Roulette.onRefusal();
                }
            }),
            handle(ZC.ACK_CLOSE_ROULETTE, ({ result }) => {
                if (result === DONE) Roulette.hide();
            }),
            handle(ZC.RECV_ROULETTE_ITEM, ({ result }) => {
                // A result of 2 logs "Item count exceeded"; one without an entry, such as 9, logs
                // the general text. A prize is passed on only while `__loaded` is set.
                if (result !== DONE)
                    console.error('[Roulette]', PRIZE_FAILURES[result] ?? 'Failed to receive roulette item');
                else if (Roulette.__loaded) Roulette.onItemReceived();
            }),
        ]);
    },
};
