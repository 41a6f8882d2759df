// Compares how names sound, because many Korean names are English words: 프리스트 is "Priest". A name becomes a string
// of a few sounds. Sounds that Korean writes alike are one letter: f and p are "p", l and r are "l". "N" is the end of
// "song".

const FIRST_SYLLABLE = 0xac00;
const VOWELS = 21;
const ENDINGS = 28;
/**
 * The sounds of a Korean syllable's first consonants, in the order of their numbers; below, those of vowels and last
 * consonants. The vowel between u and i has no sound: Korean writes it where an English word has none, as in 스타 ("star").
 */
const FIRST_SOUNDS = 'g,g,n,d,d,l,m,b,b,s,s,,j,j,c,k,t,p,h'.split(',');
const VOWEL_SOUNDS = 'a,e,a,e,o,e,o,e,o,ua,ue,e,o,u,uo,ue,ui,u,,i,i'.split(',');
const LAST_SOUNDS = ',k,k,k,n,n,n,t,l,l,l,l,l,l,l,l,m,p,p,t,t,N,t,t,k,t,p,t'.split(',');

/** Replacements for English spellings, in the order in which they are applied. */
const SPELLINGS: readonly (readonly [RegExp, string])[] = [
    [/inger/g, 'iNer'],
    [/a(?=([^aeiourwxy]|ng)e|tor\b)/g, 'ei'],
    [/(.)\1+/g, '$1'],
    [/\bchr/g, 'kr'],
    [/st(?=[lm])/g, 's'],
    [/ae/g, 'e'],
    [/kw/g, 'gu'],
    [/ow\b/g, 'o'],
    [/\bkn/g, 'n'],
    [/igh/g, 'ai'],
    [/alk/g, 'ok'],
    [/ph/g, 'p'],
    [/th/g, 's'],
    [/ch/g, 'C'],
    [/sh/g, 's'],
    [/ng(?![eiy])/g, 'N'],
    [/n(?=k)/g, 'N'],
    [/c(?=[eiy])/g, 's'],
    [/ck|c|q/g, 'k'],
    [/x/g, 'ks'],
    [/g(?=[eiy])|z/g, 'j'],
    [/e\b/g, ''],
    [/f/g, 'p'],
    [/v/g, 'b'],
    [/r(?![aeiouy])/g, ''],
    [/r/g, 'l'],
    [/w/g, 'u'],
    [/y/g, 'i'],
    [/C/g, 'c'],
    [/[^a-zN]/g, ''],
    [/(.)\1+/g, '$1'],
];

const VOWEL_WEIGHT = 0.5;
/** The costs of a change between two consonants and between two vowels that are nearly the same. */
const SMALL_CHANGE = 0.5;
const SMALL_VOWEL_CHANGE = 0.2;
const NEAR_SOUNDS = ['bp', 'dt', 'gk', 'cj', 'Nn', 'Nk', 'Ng', 'st', 'ct', 'cs', 'js', 'kh'];
const NEAR_VOWELS = ['ae', 'ao', 'ei', 'eo', 'ou'];

/** Whether the name consists of Korean syllables only. */
export const isHangul = (name: string): boolean => /^[\uac00-\ud7a3]+$/.test(name);

function soundOfSyllable(letter: string): string {
    const code = letter.charCodeAt(0) - FIRST_SYLLABLE;
    const first = FIRST_SOUNDS[Math.floor(code / (VOWELS * ENDINGS))];
    return first + VOWEL_SOUNDS[Math.floor(code / ENDINGS) % VOWELS] + LAST_SOUNDS[code % ENDINGS];
}

/** The sounds of an English or a Korean name. */
export function soundOf(name: string): string {
    if (isHangul(name))
        return [...name]
            .map(soundOfSyllable)
            .join('')
            .replace(/(.)\1+|(N)g/g, '$1$2');
    return SPELLINGS.reduce((text, [spelling, sound]) => text.replace(spelling, sound), name.toLowerCase());
}

const isVowel = (sound: string) => 'aeiou'.includes(sound);
const weigh = (sound: string) => (isVowel(sound) ? VOWEL_WEIGHT : 1);
const weighAll = (sounds: string) => [...sounds].reduce((sum, sound) => sum + weigh(sound), 0);

function weighChange(from: string, to: string): number {
    if (from === to) return 0;
    const isNear = (pairs: readonly string[]) => pairs.includes(from + to) || pairs.includes(to + from);
    if (isVowel(from) && isVowel(to)) return isNear(NEAR_VOWELS) ? SMALL_VOWEL_CHANGE : VOWEL_WEIGHT;
    if (isVowel(from) || isVowel(to)) return 1 + VOWEL_WEIGHT;
    return isNear(NEAR_SOUNDS) ? SMALL_CHANGE : 1;
}

/** How different two names sound, from 0 (the same) to 1. */
export function compareSounds(a: string, b: string): number {
    let costs = [0];
    for (const sound of b) costs.push(costs.at(-1)! + weigh(sound));
    for (const sound of a) {
        const next = [costs[0] + weigh(sound)];
        for (let i = 0; i < b.length; i++) {
            const changed = costs[i] + weighChange(sound, b[i]);
            next.push(Math.min(costs[i + 1] + weigh(sound), next[i] + weigh(b[i]), changed));
        }
        costs = next;
    }
    return costs.at(-1)! / Math.max(weighAll(a), weighAll(b), 1);
}
