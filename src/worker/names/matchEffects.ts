import type { EffectQuestion, EffectRule, FoundAnimation, FoundEffect } from '../../core/files/nameSearch';
import { type CollectedNames, noPause, type Pause } from './collectNames';

const MOMENTS = ['cast', 'hit', 'atk', 'atk2'];
const MOMENT = /^(.+)_(cast|hit|atk2?)$/;
/** The short form of a job or of another group, such as "ui_", at the start of an effect's name. */
const GROUP = /^[a-z]{2,3}_/;
/** Names shorter than this match too many files. */
const SHORTEST_NAME = 4;
/** If more files than this match, the effect's structure isn't understood, and none is used. */
const MOST_PARTS = 3;
const REDUCED = /^min_|_min$/;
const SOUND_FOLDER = 'effect/';

interface Animation {
    /** The file's name as the archive has it. */
    readonly file: string;
    /** The names of the file's folders in lower case. */
    readonly folders: readonly string[];
    readonly name: string;
}

/** Whether the name is ASCII. All names of effects are, and such names are the same in every code page. */
const isPlain = (file: string) => /^[ -~]+$/.test(file);

function readAnimation(file: string): Animation {
    const steps = file.toLowerCase().split('/');
    return { file, folders: steps.slice(0, -1), name: steps.at(-1)! };
}

const squeeze = (name: string) => name.replaceAll('_', '');

/**
 * Splits an effect's name into its skill and the moment of the skill at which it shows. The tail is the skill's name
 * without the job's short form.
 */
function readName({ name, family }: EffectQuestion): { skill: string; tail: string; moment?: string } {
    const [, skill = name, moment] = MOMENT.exec(name) ?? [];
    return { skill, tail: skill.slice(family.length), moment };
}

function addTo<Value>(lists: Map<string, Value[]>, key: string, value: Value): void {
    const list = lists.get(key);
    if (list) list.push(value);
    else lists.set(key, [value]);
}

/**
 * Finds the files of effects. Only whole folder and file names are compared, because parts of words would match by
 * chance.
 */
class EffectMatcher {
    private readonly files: ReadonlySet<string>;
    private readonly byFolder = new Map<string, Animation[]>();
    private readonly top = new Map<string, Animation[]>();
    private readonly sprites: ReadonlyMap<string, string>;
    private readonly sounds: ReadonlyMap<string, string>;
    /** The moments of each skill that have an effect, '' for the skill itself. */
    private readonly moments = new Map<string, string[]>();
    /** Skills by their name without the job's short form. */
    private readonly families = new Map<string, Set<string>>();
    /** The names of all effects, without underscores. */
    private readonly effects: ReadonlySet<string>;

    constructor(names: CollectedNames, effects: readonly EffectQuestion[]) {
        // A patch may write the name of an older archive's file with other capital letters, so the names are matched in
        // lower case.
        const index = (files: Iterable<string>) =>
            new Map([...files].filter(isPlain).map((file) => [file.toLowerCase(), file]));
        const files = index(names.animation);
        this.files = new Set(files.keys());
        for (const animation of [...files.values()].map(readAnimation)) {
            if (REDUCED.test(animation.name)) continue;
            for (const folder of new Set(animation.folders)) addTo(this.byFolder, folder, animation);
            if (animation.folders.length === 0) addTo(this.top, squeeze(animation.name), animation);
        }
        this.sprites = index(names.sprite);
        this.sounds = index(names.sound);
        this.effects = new Set(effects.map(({ name }) => squeeze(name)));
        for (const effect of effects) {
            const { skill, tail, moment = '' } = readName(effect);
            addTo(this.moments, skill, moment);
            this.families.set(tail, (this.families.get(tail) ?? new Set()).add(skill));
        }
    }

    /** Finds the files of an effect, as a list of one or none. */
    find(effect: EffectQuestion): FoundEffect[] {
        const { key, name } = effect;
        const sound = this.findSound(name);
        if (readName(effect).skill.length < SHORTEST_NAME) return [];
        const found = this.findInFolder(effect) ?? this.findAtTop(name);
        if (found) return [{ key, ...found, sound }];
        const sprite = this.sprites.get(name) ?? this.sprites.get(`${name}/${name}`);
        return sprite || sound ? [{ key, rule: 'file name', sprite, sound }] : [];
    }

    private findSound(name: string): string | undefined {
        const heard = name.replace(/_sounds?$/, '');
        if (heard.length < SHORTEST_NAME) return undefined;
        return this.sounds.get(`${SOUND_FOLDER}ef_${heard}`) ?? this.sounds.get(SOUND_FOLDER + heard);
    }

    /** Finds the effect in its skill's folder, which holds the effects for all moments. */
    private findInFolder(effect: EffectQuestion): { animations: FoundAnimation[]; rule: EffectRule } | undefined {
        const { skill, tail, moment = '' } = readName(effect);
        // "wz_meteor" is only the name of a skill's folder, wherever that lies. "meteor" may also be a folder inside the
        // folder of another skill, so it counts only at the top.
        const files = GROUP.test(skill) ? this.byFolder.get(skill) : this.listTopFolder(skill);
        const isOwnTail = tail.length >= SHORTEST_NAME && this.families.get(tail)?.size === 1;
        const own = (files ?? (isOwnTail ? this.listTopFolder(tail) : undefined) ?? []).filter(
            (animation) => this.tellMoment(files ? skill : tail, effect, animation) === moment,
        );
        const animations = this.joinVariants(own);
        if (animations.length === 0 || animations.length > MOST_PARTS) return undefined;
        return { animations, rule: files ? 'skill folder' : 'older skill folder' };
    }

    /**
     * The files of a folder that is directly in the folder of all effects. Older skills have their files in such a
     * folder, whose name lacks the job's short form. If that is a single word, such as "comet", the folder may hold other
     * things, so only files count whose name, or that of a folder inside, begins with the same word.
     */
    private listTopFolder(folder: string): Animation[] | undefined {
        const repeatsWord = (step: string) => step.startsWith(folder) && !/[a-z]/.test(step.charAt(folder.length));
        return this.byFolder.get(folder)?.filter(({ folders: [first, ...others], name }) => {
            return first === folder && (folder.includes('_') || [...others, name].some(repeatsWord));
        });
    }

    /**
     * The moment of the skill at which a file is shown, such as "hit". A file whose name has no moment belongs to the
     * skill itself (''), or to the skill's only moment if it has effects for no other.
     */
    private tellMoment(folder: string, effect: EffectQuestion, { folders, name }: Animation): string {
        // Words in the skill's own name don't tell the moment.
        const { skill, tail: ownName } = readName(effect);
        const known = this.moments.get(skill) ?? [];
        const start = folders.indexOf(folder) + 1;
        const words = [...folders.slice(start), name].flatMap((step) => step.replace(ownName, '').split('_'));
        const readMoment = (word: string) => (known.includes(word) ? word : word.replace(/\d+$/, ''));
        const told = MOMENTS.findLast((moment) => words.some((word) => readMoment(word) === moment));
        if (told) return told;
        return known.includes('') || known.length !== 1 ? '' : known[0];
    }

    private findAtTop(name: string): { animations: FoundAnimation[]; rule: EffectRule } | undefined {
        const stem = squeeze(name);
        if (this.isInSeries(stem)) return undefined;
        const single = this.top.get(stem);
        const files = single ?? this.listSeries(stem);
        if (files.length === 0 || (single && single.length > 1)) return undefined;
        const animations = this.joinVariants(files).map((animation) => ({ ...animation, isAttached: true }));
        return animations.length === 1 ? { animations, rule: 'file name' } : undefined;
    }

    /**
     * Lists the files "x1", "x2" and so on, which together are the effect "x". If there is an effect "x1", each file is an
     * effect of its own.
     */
    private listSeries(stem: string): Animation[] {
        if (this.effects.has(`${stem}1`)) return [];
        const series: Animation[] = [];
        for (let next = this.top.get(`${stem}1`); next; next = this.top.get(`${stem}${series.length + 1}`)) {
            series.push(...next);
        }
        return series.length > 1 ? series : [];
    }

    private isInSeries(name: string): boolean {
        const stem = name.replace(/\d+$/, '');
        return stem !== name && this.listSeries(stem).some((animation) => squeeze(animation.name) === name);
    }

    /** Joins "x_1", "x_2" and so on into one animation, of which a random one is played. */
    private joinVariants(files: readonly Animation[]): FoundAnimation[] {
        const groups = new Map<string, string[]>();
        for (const { file } of files) addTo(groups, file.replace(/\d+$/, ''), file);
        return [...groups].flatMap(([stem, group]) => {
            const isSeries = group.length > 1 && group.every((_, i) => group.includes(`${stem}${i + 1}`));
            if (!isSeries) return group.map((file) => this.describe(file));
            return [{ ...this.describe(`${stem}%d`, group.length), rand: [1, group.length] as const }];
        });
    }

    /** Describes a file, or a series of files. A series has a reduced variant only if each of its files has one. */
    private describe(file: string, variants = 1): FoundAnimation {
        const folder = file.slice(0, file.lastIndexOf('/') + 1);
        const name = file.slice(folder.length);
        const numbers = Array.from({ length: variants }, (_, i) => String(i + 1));
        const isThere = (each: string) =>
            numbers.every((number) => this.files.has(each.toLowerCase().replace('%d', number)));
        const min = [`${folder}min_${name}`, `${file}_min`].find(isThere);
        return {
            file,
            ...(min && { min }),
            ...(folder && { texturePath: folder }),
            ...(/_bottom/i.test(name) && { isFloor: true }),
        };
    }
}

/** Finds the files of all effects by their names: animations, or else a sprite, and the sound. */
export async function matchEffects(
    names: CollectedNames,
    effects: readonly EffectQuestion[],
    pause: Pause = noPause,
): Promise<FoundEffect[]> {
    const matcher = new EffectMatcher(names, effects);
    const found: FoundEffect[] = [];
    for (const effect of effects) {
        if (!effect.isWanted) continue;
        await pause();
        found.push(...matcher.find(effect));
    }
    return found;
}
