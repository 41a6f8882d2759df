import { expect, test } from 'vitest';
import { spans } from '../../core/state/spans';
import { chatLog } from './chatLog';
import { ChatFilter } from './lineKinds';

const { BATTLE, PUBLIC_LOG, WHISPER } = ChatFilter;

test('a late listener finds the talk from before a long fight, in order, and nothing of the last character', () => {
    chatLog.add('hello', 0, WHISPER);
    for (let i = 0; i < 450; i++) chatLog.add(`hit ${i}`, 0, BATTLE);
    chatLog.add('well fought');
    const { lines } = chatLog;
    expect([lines.length, ...[0, 1, 400, 401].map((i) => lines[i].text)]).toEqual([
        402,
        'hello',
        'hit 50',
        'hit 449',
        'well fought',
    ]);
    expect(lines[401].filterType).toBe(PUBLIC_LOG);
    spans.stay.end();
    expect(chatLog.lines).toEqual([]);
});
