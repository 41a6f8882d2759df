// Limits the time and memory for one file, which the file's size alone doesn't. Types that contain each other multiply
// without end, and any number of pointers may lead to the same long list.

import type { GR2LoadedFile } from '../container/loadGR2Sections';

const MAX_MEMBERS = 1_000_000;
/** The number of letters, or of numbers in a list, that cost about as much as one member. */
const VALUES_PER_MEMBER = 16;

export class Gr2ParseError extends Error {
    override readonly name = 'Gr2ParseError';
}

const spent = new WeakMap<GR2LoadedFile, number>();

export function spendMembers(loaded: GR2LoadedFile, count: number): void {
    const total = (spent.get(loaded) ?? 0) + count;
    if (total > MAX_MEMBERS) throw new Gr2ParseError(`parse exceeds its budget of ${MAX_MEMBERS} members`);
    spent.set(loaded, total);
}

export const spendValues = (loaded: GR2LoadedFile, count: number) => spendMembers(loaded, count / VALUES_PER_MEMBER);
