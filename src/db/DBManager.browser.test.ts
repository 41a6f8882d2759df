/*
 * Loads the database with an empty archive and checks what the lookups answer when no game file
 * can be read. The archive is opened first, then requests for files are diverted, and only then do
 * the two load stages run, the second after the first has reported that it is ready.
 */
import { expect, test, vi } from 'vitest';
import { writeDpk } from '../../tools/sample-game/writers/writeDpk';
import { Client } from '../core/files/Client';
import { Thread } from '../core/files/Thread';
import { ConfigStore } from '../core/state/ConfigStore';
import { PACKETVER } from '../core/state/PACKETVER';
import { DBManager } from './DBManager';
import { getItemInfo } from './lookups/items/itemInfo';
import { getBodyPath } from './lookups/looks/bodyPaths';
import { getMapInfo, getMapName, getMonsterName, getTownInfo } from './lookups/maps';
import { getOptionName, getSkillName } from './lookups/messages';
import { JOBID } from './tables/jobs/JOBID';
import { SKID } from './tables/skills/SKID';

async function openEmptyArchive(): Promise<void> {
    // The hook is registered before `Thread.init`, so the ready message can't be missed;
    // `onFilesLoaded` is likewise set before `Client.init`.
    const ready = new Promise<void>((resolve) => Thread.hook('THREAD_READY', () => resolve()));
    Thread.init();
    await ready;
    const opened = new Promise<void>((resolve) => {
        Client.onFilesLoaded = () => resolve();
    });
    await Client.init([new File([writeDpk(new Map())], 'empty.dpk')]);
    await opened;
}

/** Hides the sample game that ships with the app: it would provide the files that the empty archive lacks. */
function hideShippedFiles(): void {
    type Send = (type: string, request: { filename?: string }, reply?: (...values: unknown[]) => void) => number;
    // Keeps the real function before the spy replaces it; calling `Thread.send` from the
    // replacement would recurse without end.
    const send = Thread.send as Send;
    const sendAstray: Send = (type, request, reply) => {
        if (!request?.filename) return send(type, request, reply);
        // The path gets a folder that doesn't exist, so the load fails in the ordinary way. The
        // reply still receives the original request, and callers see the name they asked for.
        const astray = { ...request, filename: `absent/${request.filename}` };
        return send(type, astray, (content, error) => reply?.(content, error, request));
    };
    vi.spyOn(Thread, 'send').mockImplementation(sendAstray as typeof Thread.send);
}

test('without any game files, both load stages end and the built-in tables are used', async () => {
    for (const level of ['log', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
    await openEmptyArchive();
    hideShippedFiles();
    ConfigStore.set('loadLua', true);
    PACKETVER.value = 20_211_103;
    await new Promise<void>((resolve) => {
        DBManager.onReady = resolve;
        DBManager.init();
    });
    await DBManager.lazyInit();
    // Polled, so the test doesn't depend on the flag being set at the moment `lazyInit` settles.
    await expect.poll(() => DBManager.isLoaded).toBe(true);

    // The answers are of two kinds: placeholders such as "NO MSG 187" and "Unknown Item", and real
    // entries such as "Heal" from the built-in tables.
    expect(getMapName('prontera.gat')).toBe('NO MSG 187');
    expect(getItemInfo(1116)).toMatchObject({ identifiedDisplayName: 'Unknown Item', ClassNum: 3 });
    expect(getSkillName(SKID.AL_HEAL)).toBe('Heal');
    expect(getMonsterName(1002)).toBe('Radere');
    expect(getOptionName(9)).toBe('MaxHP +%d%%');
    expect(getTownInfo('prontera')).not.toBeNull();
    expect(getMapInfo('xmas.rsw')?.displayName).toBe('Lutie, the Snow Village');
    expect(getBodyPath(JOBID.SUPERNOVICE_B, 1)).toBe(getBodyPath(JOBID.NOVICE, 1));
});
