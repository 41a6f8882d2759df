import { errorText } from '../../core/errorText';
import type { AssetStore } from '../store/AssetStore';
import type { FoundRecord } from './DirectoryIndex';
import { DPK } from './DPK';

/** These are asked before all others, in this order. */
const FIRST_ARCHIVES = ['main.dpk', 'data.dpk', 'rdata.dpk', 'palette.dpk'];

interface Candidate {
    readonly archive: DPK;
    readonly entry: FoundRecord;
}

function rankOf(archive: DPK): number {
    const rank = FIRST_ARCHIVES.indexOf(archive.file.name.toLowerCase());
    return rank < 0 ? FIRST_ARCHIVES.length : rank;
}

/** The archives that have a file, those first that have it under its very name. */
function findCandidates(archives: readonly DPK[], name: string): Candidate[] {
    const candidates: Candidate[] = [];
    for (const archive of archives) {
        const entry = archive.search(name);
        if (entry && (entry.type & DPK.FILELIST_TYPE_FILE) !== 0) candidates.push({ archive, entry });
    }
    return candidates.sort((a, b) => Number(b.entry.isExact) - Number(a.entry.isExact));
}

async function readFirstReadable(candidates: readonly Candidate[], name: string): Promise<ArrayBuffer | undefined> {
    for (const { archive, entry } of candidates) {
        try {
            return await archive.readEntry(entry);
        } catch (error) {
            console.warn(`Skipping unreadable asset in ${archive.file.name}: ${name} (${errorText(error)})`);
        }
    }
    return undefined;
}

/** Puts the archives in order and lets each read its files, going on to the next archive when it can't. */
export function installArchiveReaders(store: Pick<typeof AssetStore, 'gameFiles' | 'getHTTP'>): void {
    const archives = store.gameFiles.sort((a, b) => rankOf(a) - rankOf(b));
    for (const archive of archives) {
        archive.getFile = (name, callback) => {
            const candidates = findCandidates(archives, name);
            const own = candidates.findIndex((candidate) => candidate.archive === archive);
            // A similar name can be another Korean word, so it only serves when no archive has the very name.
            if (own < 0 || candidates[own]!.entry.isExact !== candidates[0]!.entry.isExact) return false;
            readFirstReadable(candidates.slice(own), name).then((content) => {
                if (content) callback(content, null);
                else store.getHTTP(name, callback);
            });
            return true;
        };
    }
}
