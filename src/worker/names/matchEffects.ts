import type { EffectQuestion, EffectRule, FoundAnimation, FoundEffect } from '../../core/files/nameSearch';
import { type CollectedNames, noPause, type Pause } from './collectNames';

const MOMENTS = ['cast', 'hit', 'atk', 'atk2'];
const MOMENT = /^(.+)_(cast|hit|atk2?)$/;
/** The letters of a job's family before the name of its skill. */
const FAMILY = /^[a-z]{2,3}_/;
/** Shorter names could be anything. */
const SHORTEST_NAME = 4;
/** An effect of more parts than these is one that we don't understand. */
const MOST_PARTS = 3;
const REDUCED = /^min_|_min$/;
const SOUND_FOLDER = 'effect/';

interface Animation {
    /** As the archive writes it. */
    readonly file: string;
    /** In lower case. */
    readonly folders: readonly string[];
    readonly name: string;
}

/** Letters of ASCII: the names of effects have no others, and these read alike in every code page. */
const isPlain = (file: string) => /^[ -~]+$/.test(file);

function readAnimation(file: string): Animation {
    const steps = file.toLowerCase().split('/');
    return { file, folders: steps.slice(0, -1), name: steps.at(-1)! };
}

const squeeze = (name: string) => name.replaceAll('_', '');

/** What an effect's name says: the skill, and at which of its moments the effect shows. */
function readName(name: string): { skill: string; moment?: string } {
    const [, skill = name, moment] = MOMENT.exec(name) ?? [];
    return { skill, moment };
}

function addTo<Value>(lists: Map<string, Value[]>, key: string, value: Value): void {
    const list = lists.get(key);
    if (list) list.push(value);
    else lists.set(key, [value]);
}

/** Finds the files of effects, by whole steps of their paths only: parts of words would find others by chance. */
class EffectMatcher {
    private readonly files: ReadonlySet<string>;
    private readonly byFolder = new Map<string, Animation[]>();
    private readonly top = new Map<string, Animation[]>();
    private readonly sprites: ReadonlyMap<string, string>;
    private readonly sounds: ReadonlyMap<string, string>;
    /** The moments of each skill that have an effect, '' for the skill itself. */
    private readonly moments = new Map<string, string[]>();
    /** The skills of each name without its family. */
    private readonly families = new Map<string, Set<string>>();

    constructor(names: CollectedNames, effects: readonly EffectQuestion[]) {
        const animations = [...names.animation].filter(isPlain).map(readAnimation);
        this.files = new Set(animations.map(({ file }) => file.toLowerCase()));
        for (const animation of animations) {
            if (REDUCED.test(animation.name)) continue;
            for (const folder of new Set(animation.folders)) addTo(this.byFolder, folder, animation);
            if (animation.folders.length === 0) addTo(this.top, squeeze(animation.name), animation);
        }
        const index = (files: Iterable<string>) =>
            new Map([...files].filter(isPlain).map((file) => [file.toLowerCase(), file]));
        this.sprites = index(names.sprite);
        this.sounds = index(names.sound);
        for (const { name } of effects) {
            const { skill, moment = '' } = readName(name);
            addTo(this.moments, skill, moment);
            const tail = skill.replace(FAMILY, '');
            this.families.set(tail, (this.families.get(tail) ?? new Set()).add(skill));
        }
    }

    /** At most one. */
    find({ key, name }: EffectQuestion): FoundEffect[] {
        const sound = this.findSound(name);
        const { skill } = readName(name);
        if (skill.length < SHORTEST_NAME) return [];
        const found = this.findInFolder(name) ?? this.findAtTop(name);
        if (found) return [{ key, ...found, sound }];
        const sprite = this.sprites.get(name) ?? this.sprites.get(`${name}/${name}`);
        return sprite || sound ? [{ key, rule: 'file name', sprite, sound }] : [];
    }

    private findSound(name: string): string | undefined {
        const heard = name.replace(/_sounds?$/, '');
        if (heard.length < SHORTEST_NAME) return undefined;
        return this.sounds.get(`${SOUND_FOLDER}ef_${heard}`) ?? this.sounds.get(SOUND_FOLDER + heard);
    }

    /** A skill's folder serves its effects at all moments. */
    private findInFolder(name: string): { animations: FoundAnimation[]; rule: EffectRule } | undefined {
        const { skill, moment = '' } = readName(name);
        const tail = skill.replace(FAMILY, '');
        // A name without a family may also be that of a layer in some skill's folder.
        const files = tail === skill ? this.listTopFolder(skill) : this.byFolder.get(skill);
        const isOwnTail = tail.length >= SHORTEST_NAME && this.families.get(tail)?.size === 1;
        const own = (files ?? (isOwnTail ? this.listTopFolder(tail) : undefined) ?? []).filter(
            (animation) => this.tellMoment(files ? skill : tail, skill, animation) === moment,
        );
        const animations = this.joinVariants(own);
        if (animations.length === 0 || animations.length > MOST_PARTS) return undefined;
        return { animations, rule: files ? 'skill folder' : 'older skill folder' };
    }

    /** In the older layout a skill's folder has none around it. */
    private listTopFolder(folder: string): Animation[] | undefined {
        return this.byFolder.get(folder)?.filter(({ folders }) => folders[0] === folder);
    }

    /** A file that names no moment belongs to the skill itself, or else to the only moment that there is. */
    private tellMoment(folder: string, skill: string, { folders, name }: Animation): string {
        const known = this.moments.get(skill) ?? [];
        const start = folders.indexOf(folder) + 1;
        // The skill's own name tells no moment, whatever words it has.
        const ownName = skill.replace(FAMILY, '');
        const words = [...folders.slice(start), name].flatMap((step) => step.replace(ownName, '').split('_'));
        const told = MOMENTS.findLast((moment) => words.some((word) => word.replace(/\d+$/, '') === moment));
        if (told) return told;
        return known.includes('') || known.length !== 1 ? '' : known[0];
    }

    private findAtTop(name: string): { animations: FoundAnimation[]; rule: EffectRule } | undefined {
        const stem = squeeze(name);
        const single = this.top.get(stem);
        const files = single ?? this.listSeries(stem);
        if (files.length === 0 || (single && single.length > 1)) return undefined;
        const animations = this.joinVariants(files).map((animation) => ({ ...animation, isAttached: true }));
        return animations.length === 1 ? { animations, rule: 'file name' } : undefined;
    }

    /** "x1", "x2" and so on. */
    private listSeries(stem: string): Animation[] {
        const series: Animation[] = [];
        for (let next = this.top.get(`${stem}1`); next; next = this.top.get(`${stem}${series.length + 1}`)) {
            series.push(...next);
        }
        return series.length > 1 ? series : [];
    }

    /** "x_1", "x_2" and so on are one animation, of which any is played. */
    private joinVariants(files: readonly Animation[]): FoundAnimation[] {
        const groups = new Map<string, string[]>();
        for (const { file } of files) addTo(groups, file.replace(/\d+$/, ''), file);
        return [...groups].flatMap(([stem, group]) => {
            const isSeries = group.length > 1 && group.every((_, i) => group.includes(`${stem}${i + 1}`));
            if (!isSeries) return group.map((file) => this.describe(file));
            return [{ ...this.describe(`${stem}%d`), rand: [1, group.length] as const }];
        });
    }

    private describe(file: string): FoundAnimation {
        const folder = file.slice(0, file.lastIndexOf('/') + 1);
        const name = file.slice(folder.length);
        const isThere = (each: string) => this.files.has(each.toLowerCase().replace('%d', '1'));
        const min = [`${folder}min_${name}`, `${file}_min`].find(isThere);
        return {
            file,
            ...(min && { min }),
            ...(folder && { texturePath: folder }),
            ...(/_bottom/i.test(name) && { isFloor: true }),
        };
    }
}

/** The animations, or else the sprite, and the sound of every effect whose name tells them. */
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
