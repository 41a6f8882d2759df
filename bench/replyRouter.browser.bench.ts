import { onOwnChat } from '../src/engine/handlers/player/serverLines';
import { onEntityChat } from '../src/engine/handlers/units/unitSpeech';
import { ReplyRouter } from '../src/mobile/services/ReplyRouter';
import { ChatBox } from '../src/windows/chat/ChatBox/ChatBox';
import { ServiceLines } from '../src/windows/chat/ServiceLines';

// Ordinary chat through its handlers into the chat box, with and without the router. Rounds of both take turns.

const LINES = 10_000;
const LINES_A_FRAME = 100;
const ROUNDS = 11;

const median = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1];

function timeLines(): number {
    ChatBox.clean();
    const startedAt = performance.now();
    for (let line = 1; line <= LINES; line++) {
        const msg = `Hazel : this is line ${line} of a long evening`;
        if (line % 2) onOwnChat({ msg });
        else onEntityChat({ GID: 0, msg });
        if (line % LINES_A_FRAME === 0) ChatBox.flushLines();
    }
    return performance.now() - startedAt;
}

ChatBox.append();
timeLines();
const [plain, routed]: number[][] = [[], []];
for (let round = 0; round < ROUNDS; round++) {
    plain.push(timeLines());
    const removeRouter = ServiceLines.add(ReplyRouter.consume);
    routed.push(timeLines());
    removeRouter();
}
const ratio = (median(routed) / median(plain)).toFixed(2);
console.log(`${LINES} chat lines with the reply router: ${ratio} times without it (${median(routed).toFixed(0)} ms)`);
