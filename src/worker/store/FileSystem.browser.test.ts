import { expect, test } from 'vitest';
import type { ChosenFile } from '../../core/files/ThreadMessages';

// Browsers offer the sandbox to workers only, so here each run of the app is a worker.
const RUN = `
    import { FileSystem } from '${location.origin}/src/worker/store/FileSystem.ts';
    onmessage = async ({ data: { files, save } }) => {
        const events = [];
        const answer = async () => {
            const read = async (path) => (await FileSystem.getFileSync(path)?.text()) ?? null;
            postMessage({
                events,
                listed: FileSystem.search('data.ini').length,
                archives: FileSystem.search(/\\.dpk$/g).length,
                korean: await read('game\\\\몬스터 100%.txt'),
                hidden: await read('game/.hidden'),
            });
        };
        FileSystem.bind('onerror', (name) => events.push(name));
        FileSystem.bind('onuploaded', () => { events.push('uploaded'); answer(); });
        FileSystem.bind('onready', () => { events.push('ready'); if (!save) answer(); });
        FileSystem.init(files, save, { used: 0, remaining: 1e6 });
    };
`;

async function runApp(files: readonly ChosenFile[], save: boolean): Promise<unknown> {
    const address = URL.createObjectURL(new Blob([RUN], { type: 'text/javascript' }));
    const worker = new Worker(address, { type: 'module' });
    try {
        return await new Promise((resolve, reject) => {
            worker.onmessage = (event) => resolve(event.data);
            worker.onerror = reject;
            worker.postMessage({ files, save });
        });
    } finally {
        worker.terminate();
        URL.revokeObjectURL(address);
    }
}

const chosen = (path: string, text: string): ChosenFile => ({ path, file: new File([text], path.split('/').pop()!) });

test('a copy of the chosen files is used in later runs until files are chosen again', async () => {
    const files = [chosen('DATA.INI', ''), chosen('game/몬스터 100%.txt', 'monster'), chosen('game/.hidden', 'x')];
    const copied = { listed: 1, archives: 0, korean: 'monster', hidden: null };
    expect(await runApp(files, true)).toEqual({ events: ['ready', 'uploaded'], ...copied });
    expect(await runApp([], false)).toEqual({ events: ['ready'], ...copied });

    const others = [chosen('a.dpk', ''), chosen('b.dpk', '')];
    const replaced = { listed: 0, archives: 2, korean: null, hidden: null };
    expect(await runApp(others, false)).toEqual({ events: ['ready'], ...replaced });
    expect(await runApp(others, true)).toEqual({ events: ['ready', 'uploaded'], ...replaced });
    expect(await runApp([], false)).toEqual({ events: ['ready'], ...replaced });
});
