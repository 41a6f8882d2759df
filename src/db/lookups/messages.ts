import { findEntry } from '../findEntry';
import { LoadedTables } from '../state/LoadedTables';
import { NameTable_VAR } from '../tables/items/NameTable_VAR';
import { SkillInfo } from '../tables/skills/SkillInfo';

const COLOUR_CODE = /\^([0-9a-f]{6})/gi;
const MS_PER_SECOND = 1000;

/** A text from the game's message table. If it is missing, the fallback, or else a note with the id. */
export function getMessage(id: number, fallback?: string): string {
    return LoadedTables.MsgStringTable[id] ?? fallback ?? `NO MSG ${id}`;
}

/** The chat line of an emotion, by its position in the list or by its key. */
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

/** The text for a random option, with "%d" for its value. */
export function getOptionName(option: number): string {
    return findEntry(NameTable_VAR, option) ?? 'UNKNOWN RANDOM OPTION';
}

const twoDigits = (value: number) => String(value).padStart(2, '0');

/** Writes seconds since 1970 as local date and time: month/day hour:minute. */
export function formatUnixDate(seconds: number): string {
    const date = new Date(seconds * MS_PER_SECOND);
    const day = `${twoDigits(date.getMonth() + 1)}/${twoDigits(date.getDate())}`;
    return `${day} ${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`;
}

/** Turns a text's colour codes ("^" and six hexadecimal digits) into markup. */
export function formatMsgToHtml(text: string): string {
    let isOpen = false;
    const markup = text.replace(COLOUR_CODE, (_code, colour) => {
        const start = `${isOpen ? '</span>' : ''}<span style="color:#${colour}">`;
        isOpen = true;
        return start;
    });
    return isOpen ? `${markup}</span>` : markup;
}
