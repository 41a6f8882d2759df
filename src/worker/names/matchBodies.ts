import { lowerAscii } from '../../core/bytes/lowerAscii';
import { TextEncoding } from '../../core/bytes/TextEncoding';
import type { BodyRule, FoundBody, JobQuestion, MountQuestion, NameQuestions } from '../../core/files/nameSearch';
import { noPause, type Pause } from './collectNames';
import { compareSounds, isHangul, soundOf } from './wordSounds';

const KOREAN = 'windows-949';
/** Names that differ more than this count as different words. Short names must be closer. */
const FARTHEST = 0.25;
const FARTHEST_PER_CONSONANT = 0.03;
/**
 * The weight of a difference between two Korean names. It is higher than between an English and a Korean name, which
 * always differ a little.
 */
const KOREAN_WEIGHT = 2.5;
/** A name is only accepted if it is closer than all others by at least this much. */
const LEAD = 0.08;
/**
 * A word counts as the word for a mount if at least this many jobs with this mount have it before or after their names.
 */
const FEWEST_RIDERS = 3;

/** The text before and after the rider's name in the name of a mounted job. */
interface MountWord {
    readonly before: string;
    readonly after: string;
}

const countConsonants = (sound: string) => sound.replace(/[aeiou]/g, '').length;
const nameMount = ({ before, after }: MountWord, rider: string) => before + rider + after;
const readKorean = (name: string) => TextEncoding.decodeString(name, KOREAN);

/** The value, if all are the same; otherwise undefined. */
const only = <Value>(values: Iterable<Value>): Value | undefined => {
    const all = new Set(values);
    return all.size === 1 ? [...all][0] : undefined;
};

/**
 * Finds the body sprites of jobs among the file names that no known job uses. A rule takes only certain matches: a job
 * without a name looks like a novice, but one with a wrong name looks like somebody else.
 */
class BodyMatcher {
    readonly found: FoundBody[] = [];
    /** File names without a job, by their Korean reading. */
    private readonly free: Map<string, string>;
    private readonly jobs: readonly JobQuestion[];
    /** The mounts, grouped by kind. */
    private readonly mounts: readonly (readonly MountQuestion[])[];
    /** The Korean names of all known and found bodies and, in the second map, those of the jobs' palettes. */
    private readonly bodies = new Map<number, string>();
    private readonly palettes = new Map<number, string>();

    constructor(names: Iterable<string>, { jobs, mounts }: NameQuestions) {
        this.jobs = jobs;
        const kinds = new Set(mounts.map(({ kind }) => kind));
        this.mounts = [...kinds].map((kind) => mounts.filter((mount) => mount.kind === kind));
        for (const { job, body, palette } of jobs) {
            if (body) this.bodies.set(job, readKorean(lowerAscii(body)));
            if (palette) this.palettes.set(job, readKorean(lowerAscii(palette)));
        }
        const known = new Set(this.bodies.values());
        this.free = new Map([...names].map((name) => [lowerAscii(readKorean(name)), name]));
        for (const name of known) this.free.delete(name);
    }

    async match(pause: Pause): Promise<void> {
        this.matchConstants();
        await this.matchSounds(pause);
        const newWords = await this.findNewWords(pause);
        let count: number;
        do {
            count = this.found.length;
            for (const mounts of this.mounts) {
                await pause();
                this.matchMounts(mounts, newWords.get(mounts));
            }
        } while (this.found.length > count);
    }

    private take(job: number, name: string, rule: BodyRule): void {
        this.found.push({ job, name: this.free.get(name)!, rule });
        this.free.delete(name);
        this.bodies.set(job, name);
    }

    private listMissing(): JobQuestion[] {
        return this.jobs.filter(({ job }) => !this.bodies.has(job));
    }

    private matchConstants(): void {
        for (const { job, constant } of this.listMissing()) {
            if (this.free.has(constant)) this.take(job, constant, 'constant');
        }
    }

    /** Matches jobs and files by sound: pairs that are closest to each other and far from all others. */
    private async matchSounds(pause: Pause): Promise<void> {
        const files = [...this.free.keys()].filter(isHangul).map((name) => ({ name, sound: soundOf(name) }));
        const jobs = this.jobs.map(({ job, spoken }) => {
            return { job, names: spoken.map((name) => [soundOf(name), isHangul(name) ? KOREAN_WEIGHT : 1] as const) };
        });
        const measure = (names: (typeof jobs)[number]['names'], file: string) =>
            Math.min(1, ...names.map(([sound, weight]) => compareSounds(sound, file) * weight));
        const pairs: { job: number; name: string }[] = [];
        for (const { job, names } of jobs) {
            if (this.bodies.has(job)) continue;
            await pause();
            const near = files.map((file) => ({ ...file, distance: measure(names, file.sound) }));
            const [nearest, next] = near.sort((one, other) => one.distance - other.distance);
            if (!nearest) continue;
            const farthest = Math.min(FARTHEST, countConsonants(nearest.sound) * FARTHEST_PER_CONSONANT);
            if (nearest.distance > farthest) continue;
            const rivalDistance = nearest.distance + LEAD;
            const isRival = (other: (typeof jobs)[number]) =>
                other.job !== job && measure(other.names, nearest.sound) < rivalDistance;
            if ((next && next.distance < rivalDistance) || jobs.some(isRival)) continue;
            pairs.push({ job, name: nearest.name });
        }
        for (const { job, name } of pairs) this.take(job, name, 'sound');
    }

    private matchMounts(mounts: readonly MountQuestion[], newWord?: MountWord): void {
        const words = this.listWords(mounts);
        if (words.length === 0 && newWord) words.push(newWord);
        for (const { rider, mounted } of mounts) {
            if (this.bodies.has(mounted)) continue;
            const names = this.listNames(rider).flatMap((name) => words.map((word) => nameMount(word, name)));
            const name = only(names.filter((each) => this.free.has(each)));
            if (name !== undefined) this.take(mounted, name, 'mount');
        }
        this.matchByElimination(mounts, words);
    }

    private listNames(job: number): string[] {
        return [this.bodies.get(job), this.palettes.get(job)].filter((name) => name !== undefined);
    }

    /** The words for the mount in the known names of mounted jobs. */
    private listWords(mounts: readonly MountQuestion[]): MountWord[] {
        const words = new Map<string, MountWord>();
        for (const { rider, mounted } of mounts) {
            const longestFirst = this.listNames(rider).sort((a, b) => b.length - a.length);
            for (const whole of this.listNames(mounted)) {
                const name = longestFirst.find((each) => whole.includes(each));
                if (name === undefined || name === whole) continue;
                const start = whole.indexOf(name);
                const word = { before: whole.slice(0, start), after: whole.slice(start + name.length) };
                words.set(nameMount(word, ' '), word);
            }
        }
        return [...words.values()];
    }

    /**
     * Finds the words for the mounts that no known name contains. Game files have either all of these mounts or none. If
     * one has no word, the others aren't mounts either, but for example festival outfits of some jobs.
     */
    private async findNewWords(pause: Pause): Promise<Map<readonly MountQuestion[], MountWord | undefined>> {
        const words = new Map<readonly MountQuestion[], MountWord | undefined>();
        for (const mounts of this.mounts.filter((each) => this.listWords(each).length === 0)) {
            await pause();
            const candidates = this.listNewWords(mounts);
            if (candidates.length === 0) return new Map();
            words.set(mounts, only(candidates));
        }
        return words;
    }

    /** Lists the words that several riders of this mount have beside their names, and no other job. */
    private listNewWords(mounts: readonly MountQuestion[]): MountWord[] {
        const riders = new Set(mounts.map(({ rider }) => rider));
        const bearers = new Map<string, { word: MountWord; jobs: Set<number>; isShared: boolean }>();
        for (const [job, name] of this.bodies) {
            if (name.length < 2 || !isHangul(name)) continue;
            for (const whole of this.free.keys()) {
                const isBehind = whole.endsWith(name);
                if (whole === name || (!isBehind && !whole.startsWith(name))) continue;
                const rest = isBehind ? whole.slice(0, -name.length) : whole.slice(name.length);
                if (!isHangul(rest)) continue;
                const word = isBehind ? { before: rest, after: '' } : { before: '', after: rest };
                const key = nameMount(word, ' ');
                const bearer = bearers.get(key) ?? { word, jobs: new Set(), isShared: false };
                bearers.set(key, bearer);
                if (riders.has(job)) bearer.jobs.add(job);
                else bearer.isShared = true;
            }
        }
        return [...bearers.values()]
            .filter(({ isShared, jobs }) => !isShared && jobs.size >= FEWEST_RIDERS)
            .map(({ word }) => word);
    }

    /**
     * If only one rider has no name yet, and only one free name also exists with the mount's word, they belong
     * together. A name that contains another job's name is a new outfit of that job.
     */
    private matchByElimination(mounts: readonly MountQuestion[], words: readonly MountWord[]): void {
        const rider = only(mounts.map((each) => each.rider).filter((job) => !this.bodies.has(job)));
        if (rider === undefined) return;
        const hasMount = (name: string) => words.some((word) => this.free.has(nameMount(word, name)));
        const name = only([...this.free.keys()].filter((each) => isHangul(each) && hasMount(each)));
        if (name === undefined) return;
        const others = [...this.bodies.values(), ...this.palettes.values()];
        if (!others.some((other) => name.includes(other))) this.take(rider, name, 'elimination');
    }
}

export async function matchBodies(
    names: Iterable<string>,
    questions: NameQuestions,
    pause: Pause = noPause,
): Promise<FoundBody[]> {
    const matcher = new BodyMatcher(names, questions);
    await matcher.match(pause);
    return matcher.found;
}
