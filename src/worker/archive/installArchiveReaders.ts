import { errorText } from '../../core/errorText';
import type { AssetStore } from '../store/AssetStore';
import type { FoundRecord } from './DirectoryIndex';
import { DPK } from './DPK';

/** Archives that are searched before all others, in this order. */
const FIRST_ARCHIVES = ['main.dpk', 'data.dpk', 'rdata.dpk', 'palette.dpk'];

interface Candidate {
    readonly archive: DPK;
    readonly entry: FoundRecord;
}

function rankOf(archive: DPK): number {
    const rank = FIRST_ARCHIVES.indexOf(archive.file.name.toLowerCase());
    return rank < 0 ? FIRST_ARCHIVES.length : rank;
}

/**
 * The archives that have a file. Those with exactly this name come first, because a similar name may be another Korean
 * word.
 */
function findCandidates(archives: readonly DPK[], name: string): Candidate[] {
    const candidates: Candidate[] = [];
    for (const archive of archives) {
        const entry = archive.search(name);
        if (entry && (entry.type & DPK.FILELIST_TYPE_FILE) !== 0) candidates.push({ archive, entry });
    }
    return candidates.sort((a, b) => Number(b.entry.isExact) - Number(a.entry.isExact));
}

/** The names that match. If the expression isn't global, only the first match of each archive counts. */
function searchArchives(archives: readonly DPK[], pattern: RegExp): string[] {
    return archives.flatMap((archive) => {
        const matches = archive.table.data.match(pattern) ?? [];
        return pattern.global ? matches : matches.slice(0, 1);
    });
}

/** Sorts the open archives, and makes the store search them before the files that ship with the app. */
export function installArchiveReaders(store: Pick<typeof AssetStore, 'gameFiles' | 'sources'>): void {
    const archives = store.gameFiles.sort((a, b) => rankOf(a) - rankOf(b));
    store.sources.splice(-1, 0, {
        async read(name) {
            const path = name.replaceAll('/', '\\');
            for (const { archive, entry } of findCandidates(archives, path)) {
                try {
                    return await archive.readEntry(entry);
                } catch (error) {
                    console.warn(`Skipping unreadable asset in ${archive.file.name}: ${path} (${errorText(error)})`);
                }
            }
            return undefined;
        },
        search: (pattern, found) => [...searchArchives(archives, pattern), ...found],
    });
}
