import { onOwnChat } from '../src/engine/handlers/player/serverLines';
import { onEntityChat } from '../src/engine/handlers/units/unitSpeech';
import { ReplyRouter } from '../src/mobile/services/ReplyRouter';
import { ServiceLines } from '../src/player/chat/ServiceLines';
import { ChatBox } from '../src/windows/chat/ChatBox/ChatBox';

// Measures how long ordinary chat takes from its handlers into the chat box, with and without the router that passes
// the server's replies on to the services. The two cases take short turns, so that a busy machine slows them alike.

const LINES = 10_000;
const LINES_A_TURN = 500;
const LINES_A_FRAME = 100;
const ROUNDS = 5;

const median = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1];

function timeTurn(): number {
    const startedAt = performance.now();
    for (let line = 1; line <= LINES_A_TURN; line++) {
        const msg = `Hazel : this is line ${line} of a long evening`;
        if (line % 2) onOwnChat({ msg });
        else onEntityChat({ GID: 0, msg });
        if (line % LINES_A_FRAME === 0) ChatBox.flushLines();
    }
    return performance.now() - startedAt;
}

ChatBox.append();
const turns = Array.from({ length: (ROUNDS * LINES) / LINES_A_TURN }, () => {
    const plain = timeTurn();
    const removeRouter = ServiceLines.add(ReplyRouter.consume);
    const routed = timeTurn();
    removeRouter();
    return { plain, routed };
});
const ratio = median(turns.map(({ plain, routed }) => routed / plain)).toFixed(2);
const routedMs = (median(turns.map(({ routed }) => routed)) * LINES) / LINES_A_TURN;
console.log(`${LINES} chat lines with the reply router: ${ratio} times without it (${routedMs.toFixed(0)} ms)`);
