import { findEntry } from '../findEntry';
import { LoadedTables } from '../state/LoadedTables';
import { NameTable_VAR } from '../tables/items/NameTable_VAR';
import { SkillInfo } from '../tables/skills/SkillInfo';

const COLOUR_CODE = /\^([0-9a-f]{6})/gi;
const MS_PER_SECOND = 1000;

/** A text of the game's message table. Without it, the fallback or a note that names the id. */
export function getMessage(id: number, fallback?: string): string {
    return LoadedTables.MsgStringTable[id] ?? fallback ?? `NO MSG ${id}`;
}

/** A chat line of an emotion: the one at a position, or the one under a key. */
export function getMessageEmotionCSV(position: number | string): string | null {
    const table = LoadedTables.EmotionMessageTable;
    const key = typeof position === 'number' ? Object.keys(table)[position] : position;
    return table[key] ?? null;
}

export function getSkillName(skillId: number): string {
    return findEntry(SkillInfo, skillId)?.SkillName ?? '';
}

export function getSkillDescription(skillId: number): string {
    const builtIn = findEntry(SkillInfo, skillId)?.Description?.join('\n');
    return LoadedTables.SkillDescriptionTable[skillId] || builtIn || '...';
}

/** The line that shows a random option, with "%d" for its value. */
export function getOptionName(option: number): string {
    return findEntry(NameTable_VAR, option) ?? 'UNKNOWN RANDOM OPTION';
}

const twoDigits = (value: number) => String(value).padStart(2, '0');

/** Seconds since 1970 as local month/day hour:minute. */
export function formatUnixDate(seconds: number): string {
    const date = new Date(seconds * MS_PER_SECOND);
    const day = `${twoDigits(date.getMonth() + 1)}/${twoDigits(date.getDate())}`;
    return `${day} ${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`;
}

/** Turns the colour codes of a game text, "^" and six hexadecimal digits, into markup. */
export function formatMsgToHtml(text: string): string {
    let isOpen = false;
    const markup = text.replace(COLOUR_CODE, (_code, colour) => {
        const start = `${isOpen ? '</span>' : ''}<span style="color:#${colour}">`;
        isOpen = true;
        return start;
    });
    return isOpen ? `${markup}</span>` : markup;
}
