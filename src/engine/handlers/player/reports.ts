// Rankings, rates and other tables from the server, written into the chat.

import { after } from '../../../core/after';
import { Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import { getNameByGID } from '../../../db/lookups/characterNames';
import { getMessage } from '../../../db/lookups/messages';
import { DBState } from '../../../db/state/DBState';
import type { PacketOf } from '../../../network/hookPackets';
import type { PACKET } from '../../../network/packets/PACKET';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';

type ZC = typeof PACKET.ZC;

export const RankTypes = { BLACKSMITH: 0, ALCHEMIST: 1, TAEKWON: 2, KILLER: 3 } as const;

const RANKS = 10;
const NAMES_WAIT_MS = 5000;
const UNKNOWN = 'Unknown';
/** Messages by rank type. */
const RANK_KIND_MESSAGES = [2386, 2387, 2388, 2389];
const MESSAGE = { RANKING: 2383, POINTS: 2385, RATES: 3032 };
const RATE_TITLES = { exp: 1933, drop: 1934, death: 1935 };
const RATES_COLOR = '#ffb563';
const RATES_RULE = '='.repeat(69);
const [GREEN, YELLOW] = ['#00ff17', '#ffff00'];
const NO_BREAK_SPACE = '\u00a0';

const log = (text: string, type: number, color?: string) => chatLog.add(text, type, ChatFilter.PUBLIC_LOG, color);

interface TopTen {
    readonly Name: readonly (string | undefined)[];
    readonly Point: readonly number[];
}

export function showRanking(rankType: number, { Name, Point }: TopTen): void {
    const kindMessage = RANK_KIND_MESSAGES[rankType];
    const kind = kindMessage ? getMessage(kindMessage) : UNKNOWN;
    log(`=========== ${kind} ${getMessage(MESSAGE.RANKING)} ===========`, ChatType.ANNOUNCE);
    for (let i = 0; i < RANKS; i++) {
        log(`[${i + 1}] ${Name[i] || 'None'} : ${Point[i] ?? 0} ${getMessage(MESSAGE.POINTS)}`, ChatType.ANNOUNCE);
    }
}

function findName(characterId: number): string | undefined {
    const name = characterId > 0 ? DBState.CNameTable[characterId] : undefined;
    return name === UNKNOWN ? undefined : name;
}

/**
 * Shows a ranking that has ids instead of names. Unknown names are requested and waited for, but only for a few
 * seconds.
 */
export async function showRankingOfIds({ rankType, CharID, Point }: PacketOf<ZC['ACK_RANKING2']>): Promise<void> {
    const { signal } = spans.stay;
    const missing = CharID.filter((id) => id > 0 && findName(id) === undefined);
    if (missing.length > 0) {
        const timeUp = new Promise<void>((resolve) => after(NAMES_WAIT_MS, resolve));
        await Promise.race([Promise.all(missing.map((id) => getNameByGID(id))), timeUp]);
    }
    if (!signal.aborted) showRanking(rankType, { Name: CharID.map(findName), Point });
}

export function showRates(packet: PacketOf<ZC['PERSONAL_INFORMATION2']>): void {
    const describe = (kind: keyof typeof RATE_TITLES) => {
        // Rates are in thousandths of a percent.
        const rates = [packet[`total_${kind}`], ...[0, 3, 2].map((entry) => packet.info[entry]?.[kind] ?? 0)];
        const text = getMessage(MESSAGE.RATES).replace(/%\.1f%%|%s/g, (marker) =>
            marker === '%s' ? Session.ServerName || 'Unknown Server' : `${((rates.shift() ?? 0) / 1000).toFixed(1)}%`,
        );
        return `${getMessage(RATE_TITLES[kind])}${text}\n`;
    };
    Session.ratesInfo = describe('exp') + describe('drop') + describe('death');
    log(RATES_RULE, ChatType.INFO, RATES_COLOR);
    log(Session.ratesInfo, ChatType.SELF, RATES_COLOR);
    log(RATES_RULE, ChatType.INFO, RATES_COLOR);
}

/** Writes the values of another character, which a game master has asked for, into the chat. */
export function showStatusCheck(s: PacketOf<ZC['ACK_STATUS_GM']>): void {
    const sp = (count: number) => NO_BREAK_SPACE.repeat(count);
    const pad = (value: number, width = 3) => String(value).padStart(width, NO_BREAK_SPACE);
    const columns = (gap: number, values: Record<string, number>) =>
        Object.entries(values)
            .map(([label, value]) => `${label}=${pad(value)}`)
            .join(sp(gap));
    const stats = { STR: s.str, AGI: s.agi, VIT: s.vit, INT: s.Int, DEX: s.dex };
    const costs = {
        STR: s.standardStr,
        AGI: s.standardAgi,
        VIT: s.standardVit,
        INT: s.standardInt,
        DEX: s.standardDex,
    };
    const powers = {
        attPower: s.attPower,
        refiningPow: s.refiningPower,
        MAXmatPow: s.max_mattPower,
        MINmatPower: s.min_mattPower,
    };
    const defences = {
        plusdefPow: s.plusdefPower,
        mdefPower: s.mdefPower,
        plusmdefPow: s.plusmdefPower,
        plusASPD: s.plusASPD,
    };
    const chances = {
        hitSuccessVal: s.hitSuccessValue,
        avoidSuccessVal: s.avoidSuccessValue,
        plusAvoidSuccessValue: s.plusAvoidSuccessValue,
    };
    const lines = [
        `[ ${Session.gmCheckTarget || UNKNOWN} ]`,
        `${sp(13)}${columns(6, stats)}${sp(6)}LUK=${s.luk}`,
        `standard ${columns(6, costs)}${sp(6)}LUK=${pad(s.standardLuk, 2)}`,
        `${sp(4)}${columns(4, powers)}${sp(7)}ASPD=${pad(s.ASPD)}`,
        `itemdefPow=${pad(s.itemdefPower)}${sp(5)}${columns(4, defences)}`,
        columns(4, chances),
    ];
    for (const [i, line] of lines.entries()) log(line, ChatType.INFO, i % 2 === 0 ? GREEN : YELLOW);
    Session.gmCheckTarget = undefined;
}
