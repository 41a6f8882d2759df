import { expect, test, vi } from 'vitest';
import { writeDpk } from '../../tools/sample-game/writers/writeDpk';
import { Client } from '../core/files/Client';
import { Thread } from '../core/files/Thread';
import { ConfigStore } from '../core/state/ConfigStore';
import { PACKETVER } from '../core/state/PACKETVER';
import { DBManager } from './DBManager';
import { JOBID } from './tables/jobs/JOBID';
import { SKID } from './tables/skills/SKID';

async function openEmptyArchive(): Promise<void> {
    const ready = new Promise<void>((resolve) => Thread.hook('THREAD_READY', () => resolve()));
    Thread.init();
    await ready;
    const opened = new Promise<void>((resolve) => {
        Client.onFilesLoaded = () => resolve();
    });
    await Client.init([new File([writeDpk(new Map())], 'empty.dpk')]);
    await opened;
}

/** The sample game ships with the app, and would answer for the empty archive. */
function hideShippedFiles(): void {
    type Send = (type: string, request: { filename?: string }, reply?: (...values: unknown[]) => void) => number;
    const send = Thread.send as Send;
    const sendAstray: Send = (type, request, reply) => {
        if (!request?.filename) return send(type, request, reply);
        const astray = { ...request, filename: `absent/${request.filename}` };
        return send(type, astray, (content, error) => reply?.(content, error, request));
    };
    vi.spyOn(Thread, 'send').mockImplementation(sendAstray as typeof Thread.send);
}

test('without a single game file both stages end, and the built-in tables answer', async () => {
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
    await expect.poll(() => DBManager.isLoaded).toBe(true);

    expect(DBManager.getMapName('prontera.gat')).toBe('NO MSG 187');
    expect(DBManager.getItemInfo(1116)).toMatchObject({ identifiedDisplayName: 'Unknown Item', ClassNum: 3 });
    expect(DBManager.getSkillName(SKID.AL_HEAL)).toBe('Heal');
    expect(DBManager.getMonsterName(1002)).toBe('Radere');
    expect(DBManager.getOptionName(9)).toBe('MaxHP +%d%%');
    expect(DBManager.getTownInfo('prontera')).not.toBeNull();
    expect(DBManager.getMapInfo('xmas.rsw')?.displayName).toBe('Lutie, the Snow Village');
    expect(DBManager.getBodyPath(JOBID.SUPERNOVICE_B, 1)).toBe(DBManager.getBodyPath(JOBID.NOVICE, 1));
});
