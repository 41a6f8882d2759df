/**
 * The kinds of chat lines. The kind gives a line its colour, and its bits combine: the player's own public talk is
 * PUBLIC with SELF. Two bits have no colour. ANSWER marks a line that answers the player's last press; an ERROR always
 * does. TOLD marks a line whose message the player also reads in a window or a box.
 */
export const ChatType = Object.freeze({
    SELF: 1,
    PUBLIC: 2,
    PRIVATE: 4,
    PARTY: 8,
    GUILD: 16,
    ANNOUNCE: 32,
    ERROR: 64,
    INFO: 128,
    BLUE: 256,
    ADMIN: 512,
    MAIL: 1024,
    CLAN: 2048,
    ANSWER: 4096,
    TOLD: 8192,
} as const);

/** The subject of a chat line, which decides the tabs that show it. */
export const ChatFilter = Object.freeze({
    PUBLIC_LOG: 0,
    PUBLIC_CHAT: 1,
    WHISPER: 2,
    PARTY: 3,
    GUILD: 4,
    ITEM: 5,
    EQUIP: 6,
    STATUS: 7,
    PARTY_ITEM: 8,
    PARTY_STATUS: 9,
    SKILL_FAIL: 10,
    PARTY_SETUP: 11,
    EQUIP_DAMAGE: 12,
    WOE: 13,
    PARTY_SEARCH: 14,
    BATTLE: 15,
    PARTY_BATTLE: 16,
    EXP: 17,
    PARTY_EXP: 18,
    QUEST: 19,
    BATTLEFIELD: 20,
    CLAN: 21,
} as const);

/** Colours by kind of line: the first row whose bits are all set in the line's type counts. */
const COLORS: readonly (readonly [bits: number, color: string])[] = [
    [ChatType.PUBLIC | ChatType.SELF, '#00FF00'],
    [ChatType.PARTY | ChatType.SELF, 'rgb(200, 200, 100)'],
    [ChatType.PARTY, 'rgb(230,215,200)'],
    [ChatType.GUILD, 'rgb(180, 255, 180)'],
    [ChatType.PRIVATE, '#FFFF00'],
    [ChatType.ERROR, '#FF0000'],
    [ChatType.INFO, '#FFFF63'],
    [ChatType.BLUE, '#00FFFF'],
    [ChatType.ADMIN, '#FFFF00'],
    [ChatType.MAIL, '#F4D293'],
];

/** Whether the line answers the player's last press. The player must see such a line even when the chat is closed. */
export const isAnswer = (type = 0): boolean =>
    (type & (ChatType.ERROR | ChatType.ANSWER)) !== 0 && (type & ChatType.TOLD) === 0;

/** The colour of a line that brings none of its own. */
export function lineColor(type = 0): string {
    return COLORS.find(([bits]) => (type & bits) === bits)?.[1] ?? 'white';
}
