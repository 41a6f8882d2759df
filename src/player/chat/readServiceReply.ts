const MAX_PERCENT = 100;

/** The rewards for one level of the pass. */
export type PassRewardRow = readonly [freeItemId: number, freeAmount: number, vipItemId: number, vipAmount: number];

export interface AutoSkillEntry {
    readonly id: number;
    readonly level: number;
    readonly isOn: boolean;
}

interface ReplyFields {
    /** Days have the form yyyymmdd. */
    rewards: { today: number; last: number; claimed: number; vip: boolean; credits: number };
    staminaMode: { isOn: boolean; isShort: boolean };
    staminaStatus: { remaining: number; total: number; autoPercent: number };
    /** The season has the form yyyymm. The server's operator decides what the fifteen numbers mean. */
    passState: { season: string; numbers: readonly number[] };
    passRewards: { page: number; rows: readonly PassRewardRow[] };
    passNotice: { count: number };
    vipStatus: { revision: number; active: boolean };
    shopBalance: { command: string; nonce: number; isOk: boolean; wallet: number; carried: number };
    shopStock: { nonce: number; itemId: number; remaining: number; limit: number };
    /** Group 2 holds the attack skills, and group 3 the buffs. */
    autoSkills: { group: number; entries: readonly AutoSkillEntry[] };
    autoSkillsEnd: object;
    redeem: { text: string };
    autoBattleNotice: { notice: 'stopped' | 'refused' | 'target'; text: string };
}

export type ServiceReply<Kind extends keyof ReplyFields = keyof ReplyFields> = {
    [K in Kind]: Readonly<{ kind: K } & ReplyFields[K]>;
}[Kind];

/** The pattern of a whole line, and a function that reads its groups. It returns undefined for impossible values. */
type Grammar = readonly [form: RegExp, read: (...groups: string[]) => ServiceReply | undefined];

const toNumbers = (text: string, separator: string) => text.split(separator).map(Number);

function readStamina(...groups: string[]): ServiceReply | undefined {
    const [remaining, total, autoPercent] = groups.map(Number);
    if (remaining > total || autoPercent > MAX_PERCENT) return undefined;
    return { kind: 'staminaStatus', remaining, total, autoPercent };
}

function readRewards(...groups: string[]): ServiceReply {
    const [today, last, claimed, vip, credits] = groups.map(Number);
    return { kind: 'rewards', today, last, claimed, vip: vip === 1, credits };
}

function readPassRow(text: string): PassRewardRow {
    const [freeItemId, freeAmount, vipItemId, vipAmount] = toNumbers(text, ',');
    return [freeItemId, freeAmount, vipItemId, vipAmount];
}

function readBalance(command: string, ...groups: string[]): ServiceReply {
    const [nonce, flag, wallet, carried] = groups.map(Number);
    return { kind: 'shopBalance', command, nonce, isOk: flag === 1, wallet, carried };
}

function readStock(...groups: string[]): ServiceReply {
    const [nonce, itemId, remaining, limit] = groups.map(Number);
    return { kind: 'shopStock', nonce, itemId, remaining, limit };
}

function readAutoSkills(group: string, list = ''): ServiceReply {
    const rows = list ? list.split(',').map((entry) => toNumbers(entry, ':')) : [];
    const entries = rows.map(([id, level, flag]) => ({ id, level, isOn: flag === 1 }));
    return { kind: 'autoSkills', group: Number(group), entries };
}

const noticeOf =
    (notice: ReplyFields['autoBattleNotice']['notice']) =>
    (text: string): ServiceReply => ({ kind: 'autoBattleNotice', notice, text });

/** The beginnings of all replies. With this one test, ordinary chat is ruled out quickly. */
const BEGINNING = /^(?:HVL|\[(?:Stamina|Redeem)\] |Card stamina: |Auto-Battle |AUTO BATTLE |Semi-Auto )/;

// biome-ignore format: one row a line
const GRAMMARS: readonly Grammar[] = [
    [/^HVLRewards\|(\d{8})\|(\d+)\|(\d+)\|([01])\|(\d+)$/, readRewards],
    [/^\[Stamina\] (ON|OFF) - [\d,]+ left$/, (mode) => ({ kind: 'staminaMode', isOn: mode === 'ON', isShort: true })],
    [/^HVLStaminaMode\|([01])$/, (mode) => ({ kind: 'staminaMode', isOn: mode === '1', isShort: false })],
    [/^Card stamina: (\d+)\/(6000|12000) kills remaining\. Auto-Battle rewards: (\d{1,3})%\.$/, readStamina],
    [/^HVLBP\|(\d{6})\|((?:\d+\|){14}\d+)$/, (season, list) => ({ kind: 'passState', season, numbers: toNumbers(list, '|') })],
    [/^HVLBPRewards\|([1-5])\|((?:\d+(?:,\d+){3};){9}\d+(?:,\d+){3})$/, (page, list) => ({ kind: 'passRewards', page: Number(page), rows: list.split(';').map(readPassRow) })],
    [/^HVLBPNotice\|(\d+)$/, (count) => ({ kind: 'passNotice', count: Number(count) })],
    [/^HVLVIP\|status\|(\d+)\|(\d+)\|\d+$/, (revision, flag) => ({ kind: 'vipStatus', revision: Number(revision), active: flag === '1' })],
    [/^HVLShop\|(status|withdraw)\|(\d+)\|([01])\|(\d+)\|(\d+)$/, readBalance],
    [/^HVLShopStock\|(\d+)\|(\d+)\|(\d+)\|(\d+)$/, readStock],
    [/^HVLAutoSkills\|([23])\|(\d+:\d+:\d+(?:,\d+:\d+:\d+)*)?$/, readAutoSkills],
    [/^HVLAutoSkills\|end$/, () => ({ kind: 'autoSkillsEnd' })],
    [/^\[Redeem\] (.*)$/s, (text) => ({ kind: 'redeem', text })],
    [/^(Auto-Battle stopped\.)$/, noticeOf('stopped')],
    [/^(AUTO BATTLE could not start here\. Check the server restriction message\.)$/, noticeOf('refused')],
    [/^(AUTO BATTLE requires AUTOBattle or ZOZOZIVA\.)$/, noticeOf('refused')],
    [/^((?:Semi-Auto|Auto-Battle) target: .*)$/s, noticeOf('target')],
];

/** Reads a reply of the server's services from a chat line; undefined for ordinary chat. */
export function readServiceReply(text: string): ServiceReply | undefined {
    if (!BEGINNING.test(text)) return undefined;
    for (const [form, read] of GRAMMARS) {
        const groups = form.exec(text);
        if (groups) return read(...groups.slice(1));
    }
    return undefined;
}

/**
 * Whether a reply is a sentence for the player, which stays in the chat. All other replies are for the program alone.
 */
export const isShownReply = ({ kind }: ServiceReply): boolean => kind === 'redeem' || kind === 'autoBattleNotice';
