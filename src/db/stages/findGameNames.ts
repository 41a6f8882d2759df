import type { FoundNames, NameKind } from '../../core/files/nameSearch';
import { Thread } from '../../core/files/Thread';
import { PreferenceStore } from '../../core/state/PreferenceStore';
import { listNameQuestions } from '../lookups/listNameQuestions';
import { jobNames } from '../lookups/looks/jobNames';
import { onDemandModules } from './onDemandModules';

const VERSION = 1;
const NOTHING: FoundNames = { basis: '', bodies: [], effects: [] };

/** The number of searches. The result of an older search is ignored, because it belongs to other game files. */
let searches = 0;

function take({ bodies, effects }: FoundNames): void {
    jobNames.setFound(Object.fromEntries(bodies.map(({ job, name }) => [job, name])));
    onDemandModules.effectFinder?.setFound(effects);
    const counts: Readonly<Record<NameKind, number>> = {
        body: bodies.length,
        animation: effects.filter(({ animations }) => animations).length,
        sprite: effects.filter(({ sprite }) => sprite).length,
        sound: effects.filter(({ sound }) => sound).length,
    };
    console.log(`[GameNames] Bodies of jobs, found by name: ${counts.body}`);
    console.log(`[GameNames] Effects with an animation, found by name: ${counts.animation}`);
    console.log(`[GameNames] Effects with a sprite, found by name: ${counts.sprite}`);
    console.log(`[GameNames] Effects with a sound, found by name: ${counts.sound}`);
}

/**
 * Searches the names of the game's files for looks that the tables lack. The result is stored on the device and used
 * until the files change. The game doesn't wait for the search.
 */
export function findGameNames(): void {
    const search = ++searches;
    const kept = PreferenceStore.get('GameNames', { ...NOTHING }, VERSION, false);
    const questions = listNameQuestions(onDemandModules.effectFinder?.listQuestions() ?? []);
    jobNames.expectMore();
    Thread.send('FIND_NAMES', { questions, basis: kept.basis }, (found, error) => {
        if (search !== searches) return;
        if (error) console.warn(`[GameNames] The names of the game's files can't be searched: ${error}`);
        if (found) Object.assign(kept, found).save();
        take(error ? NOTHING : kept);
    });
}
