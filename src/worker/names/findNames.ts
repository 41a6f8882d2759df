import type { FoundNames, NameRequest } from '../../core/files/nameSearch';
import { AssetStore } from '../store/AssetStore';
import type { FileIndex } from '../store/FileSource';
import { getQuietMs } from '../store/recordAssetLoad';
import { collectFromArchive, collectFromIndex, createNames } from './collectNames';
import { matchBodies } from './matchBodies';
import { matchEffects } from './matchEffects';

/** The search runs only after no file was loaded for this long, so that the game never waits for it. */
const QUIET_MS = 300;
/** How long the search runs before it checks for requests of the game. */
const SLICE_MS = 4;
const FNV_OFFSET = 2166136261;
const FNV_PRIME = 16777619;

const sleep = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

async function waitForQuiet(): Promise<void> {
    await sleep(0);
    while (getQuietMs() < QUIET_MS) await sleep(QUIET_MS / 4);
}

/** Creates a function that pauses the search for the game's own requests whenever a slice of time is used up. */
function createPause(): () => Promise<void> | undefined {
    let sliceEnd = performance.now() + SLICE_MS;
    return () => {
        if (performance.now() < sliceEnd) return undefined;
        return waitForQuiet().then(() => {
            sliceEnd = performance.now() + SLICE_MS;
        });
    };
}

function hash(text: string): number {
    let result = FNV_OFFSET;
    for (let i = 0; i < text.length; i++) result = Math.imul(result ^ text.charCodeAt(i), FNV_PRIME);
    return result >>> 0;
}

/** The readable indexes of all sources. Each one corrects those before it. */
async function readIndexes(): Promise<FileIndex[]> {
    const reads = AssetStore.sources.map((source) => source.readIndex?.().catch(() => undefined));
    const indexes = await Promise.all(reads);
    return indexes.filter((index) => index !== undefined).reverse();
}

/**
 * Searches the game files for the names that are asked for, once nobody waits for a file. Null when neither the files
 * nor the questions have changed since the last search.
 */
export async function findNames({ questions, basis: earlier }: NameRequest): Promise<FoundNames | null> {
    const archives = AssetStore.gameFiles;
    const indexes = await readIndexes();
    const sources = [
        ...archives.map(({ file, table }) => `${file.size} ${table.checksum}`),
        ...indexes.map(({ version }) => version),
    ];
    const basis = [...sources, JSON.stringify(questions)].map(hash).join(' ');
    if (basis === earlier) return null;

    await waitForQuiet();
    const pause = createPause();
    const names = createNames();
    for (const { index } of archives) await collectFromArchive(index, questions.places, names, pause);
    for (const { files } of indexes) await collectFromIndex(files, questions.places, names, pause);
    const bodies = await matchBodies(names.body, questions, pause);
    return { basis, bodies, effects: await matchEffects(names, questions.effects, pause) };
}
