/*
 * Gathers the names from every archive on the command line into one shared `names`, and only then
 * matches them against `questions` and prints the results. The matching has to wait for the last
 * archive, because a job or effect may find its name in any of them. Jobs come first and effects
 * second, each as rows grouped by rule, followed by comments on what has no row. An archive that
 * can't be read is reported and skipped, and the lists are still printed from the others.
 */
import { closeSync, fstatSync, openSync, readSync } from 'node:fs';
import { basename } from 'node:path';
import { inspect } from 'node:util';
import { lowerAscii } from '../src/core/bytes/lowerAscii';
import { TextEncoding } from '../src/core/bytes/TextEncoding';
import { errorText } from '../src/core/errorText';
import type { FoundEffect } from '../src/core/files/nameSearch';
import { listNameQuestions } from '../src/db/lookups/listNameQuestions';
import { JOBID } from '../src/db/tables/jobs/JOBID';
import { EffectIds } from '../src/db/tables/skills/EffectIds';
import { createFoundParts } from '../src/effects/table/createFoundParts';
import { keepRepeating } from '../src/effects/table/EffectTable';
import { listEffectQuestions } from '../src/effects/table/listEffectQuestions';
import { DPK } from '../src/worker/archive/DPK';
import { type CollectedNames, collectFromArchive, createNames } from '../src/worker/names/collectNames';
import { matchBodies } from '../src/worker/names/matchBodies';
import { matchEffects } from '../src/worker/names/matchEffects';
import { createSyncFile, installFileReaderSync } from './syncFile';

// Lists which files of jobs and effects were found by their names in a game's archives, by which rule, and what is
// still missing. The rows can be copied into the tables as they stand:
//
//     npx tsx tools/listFoundNames.ts main.dpk data.dpk

const KOREAN = 'windows-949';
/**
 * By default `inspect` shortens deeply nested objects to `[Object]` and cuts arrays after 100
 * items, and such a row could not be copied into a table.
 */
const UNLIMITED = { depth: null, breakLength: Number.POSITIVE_INFINITY, maxArrayLength: null } as const;

const questions = listNameQuestions(listEffectQuestions());
/**
 * Turned around, from number to constant, since matches carry the number but rows are written with
 * the constant. If two constants share a number, the later one is printed.
 */
const constants = new Map(Object.entries(JOBID).map(([constant, job]) => [job, constant]));
/**
 * The numbers become strings because an effect's `key` is a string, and a `Map` would not find a
 * number by it.
 */
const effectIds = new Map(Object.entries(EffectIds).map(([id, number]) => [String(number), id]));

/** Reads an archive's directory only, however large the archive is. */
async function collect(path: string, names: CollectedNames): Promise<void> {
    const descriptor = openSync(path, 'r');
    try {
        // Reads at a given position, so calls may come in any order. At the end of the file fewer
        // bytes may arrive than were asked for, and `subarray` drops the unfilled rest.
        const read = (start: number, end: number) => {
            const bytes = new Uint8Array(end - start);
            return bytes.subarray(0, readSync(descriptor, bytes, 0, bytes.length, start));
        };
        const archive = new DPK();
        archive.load(createSyncFile(basename(path), fstatSync(descriptor).size, read));
        // Has to be awaited here: otherwise `finally` would close the descriptor while the names
        // are still being collected.
        await collectFromArchive(archive.index, questions.places, names);
    } finally {
        closeSync(descriptor);
    }
}

/** Returns an archive's name as the tables write it, with escaped bytes, and a comment with its Korean letters. */
function printName(name: string): { text: string; comment: string } {
    // Quotes and backslashes are escaped before the bytes are, or the backslashes of the `\x`
    // sequences would be doubled.
    const quoted = name.replace(/['\\]/g, '\\$&');
    // Each letter stands for one byte, so two digits are enough: 0xB0 becomes `\xB0`, and 0x0A is
    // padded to `\x0A`.
    const escapeByte = (letter: string) => `\\x${letter.charCodeAt(0).toString(16).toUpperCase().padStart(2, '0')}`;
    const text = `'${quoted.replace(/[^ -~]/g, escapeByte)}'`;
    return { text, comment: text.includes('\\x') ? ` // ${TextEncoding.decodeString(name, KOREAN)}` : '' };
}

function printByRule<Found extends { readonly rule: string }>(
    table: string,
    found: readonly Found[],
    print: (each: Found) => string,
): void {
    // A `Set` keeps the order of insertion, so the rules appear in the order in which they first
    // found something.
    for (const rule of new Set(found.map((each) => each.rule))) {
        const rows = found.filter((each) => each.rule === rule);
        console.log(`\n// ${table}, found by ${rule}: ${rows.length}`);
        for (const row of rows) console.log(`    ${print(row)}`);
    }
}

function printMissing(what: string, names: readonly string[]): void {
    console.log(`\n// ${what}: ${names.length}`);
    for (const name of names) console.log(`//     ${name}`);
}

async function printBodies(names: CollectedNames): Promise<void> {
    const found = await matchBodies(names.body, questions);
    printByRule('JobBodySpriteTable', found, ({ job, name }) => {
        const { text, comment } = printName(name);
        return `[JOBID.${constants.get(job)}]: ${text},${comment}`;
    });
    const jobs = new Set(found.map(({ job }) => job));
    // A job is missing only if it has no body in the questions and no rule has found one now.
    const missing = questions.jobs.filter(({ job, body }) => !body && !jobs.has(job));
    printMissing(
        'Jobs still without a body',
        missing.map(({ job }) => constants.get(job)!),
    );
    // Capitals are ignored, because archives may write a name differently for each sex or in a patch.
    const used = new Set(
        [...found.map(({ name }) => name), ...questions.jobs.map(({ body = '' }) => body)].map(lowerAscii),
    );
    // Names with a slash, which lie in a folder further down, are left out of this list.
    const unused = [...names.body].filter((name) => !used.has(lowerAscii(name)) && !name.includes('/')).map(printName);
    printMissing(
        'Bodies that no job uses',
        unused.map(({ text, comment }) => text + comment),
    );
}

async function printEffects(names: CollectedNames): Promise<void> {
    const found = await matchEffects(names, questions.effects);
    const isSeen = ({ animations, sprite }: FoundEffect) => Boolean(animations?.length || sprite);
    printByRule('fileRows', found.filter(isSeen), (effect) => {
        const id = effectIds.get(effect.key);
        // A key that starts with a digit, such as `3rd`, is no valid property name without quotes.
        // Keys with an id don't need this, as they are printed as `[Ids.…]`.
        const key = /^\d/.test(effect.key) ? `'${effect.key}'` : effect.key;
        const parts = keepRepeating(effect.key, createFoundParts(effect));
        return `${id ? `[Ids.${id}]` : key}: ${inspect(parts, UNLIMITED)},`;
    });
    // With a row for the sound alone, the effect would no longer be seen.
    printMissing(
        'Effects with only a sound, which the app adds to its own look without a row',
        found.filter((effect) => !isSeen(effect)).map(({ key, sound }) => `${effectIds.get(key) ?? key}: ${sound}`),
    );
    // Includes the effects that have only a sound, so they are not listed a second time as being
    // without files.
    const keys = new Set(found.map(({ key }) => key));
    const missing = questions.effects.filter(({ key, isWanted }) => isWanted && !keys.has(key));
    printMissing(
        'Effects still without files',
        missing.map(({ key }) => effectIds.get(key) ?? key),
    );
}

installFileReaderSync();
const names = createNames();
const paths = process.argv.slice(2);
if (paths.length === 0) {
    console.error('Name the archives: npx tsx tools/listFoundNames.ts main.dpk data.dpk');
    process.exitCode = 1;
}
for (const path of paths) {
    try {
        await collect(path, names);
    } catch (error) {
        // One bad archive doesn't stop the run. Setting `exitCode` instead of exiting lets the
        // lists be printed while the caller still learns of the failure.
        console.error(`${path}: ${errorText(error)}`);
        process.exitCode = 1;
    }
}
if (paths.length > 0) {
    await printBodies(names);
    await printEffects(names);
}
