import { ChatBox } from '../src/windows/chat/ChatBox/ChatBox';

// Measures how long a new chat line takes after many earlier ones. The lines come one at a time, each with its own
// layout, as on a busy channel.

const SAMPLE_LINES = 100;
const FULL_PANE = 400;
const LONG_STAY = 10_000;
const ROUNDS = 9;

let count = 0;

function addLines(lines: number): void {
    for (let i = 0; i < lines; i++) ChatBox.addText(`Rowan : this is line ${count++} of a long evening`);
    ChatBox.flushLines();
}

/** Measures the median time for a new line after this many earlier ones. */
function timeLineAfter(earlierLines: number): number {
    const times = Array.from({ length: ROUNDS }, () => {
        ChatBox.clean();
        for (let added = 0; added < earlierLines; added += SAMPLE_LINES) addLines(SAMPLE_LINES);
        const startedAt = performance.now();
        for (let i = 0; i < SAMPLE_LINES; i++) addLines(1);
        return (performance.now() - startedAt) / SAMPLE_LINES;
    });
    return times.sort((a, b) => a - b)[ROUNDS >> 1];
}

ChatBox.append();
timeLineAfter(SAMPLE_LINES);
const [early, full, late] = [SAMPLE_LINES, FULL_PANE, LONG_STAY].map(timeLineAfter);
const kept = Math.max(...ChatBox.queryAll('.content').map((pane) => pane.childElementCount));
if (kept !== FULL_PANE) throw new Error(`a tab holds ${kept} lines`);
const against = (time: number, lines: number) => `${(late / time).toFixed(2)} times one after ${lines}`;
console.log(
    `Chat line after ${LONG_STAY}: ${against(early, SAMPLE_LINES)}, ${against(full, FULL_PANE)} (${late.toFixed(2)} ms)`,
);
console.log(`Chat lines that a tab holds after ${LONG_STAY}: ${kept}`);
