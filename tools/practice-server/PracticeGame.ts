/*
 * Holds what the servers share during a practice game: one ready-made account with its character,
 * the walkable cells of the meadow map, and a clock. The map is built once per PracticeGame, while
 * its fields are set up, and later checks only read its bytes. An account gets a code from logIn,
 * and findLoggedIn finds it only by that code together with its id, so the login has to come
 * first.
 */
import { randomInt } from 'node:crypto';
import { buildMap } from '../sample-game/art/buildMap';
import { MEADOW } from '../sample-game/art/groundPlans';
import { TERRAIN } from '../sample-game/writeGat';
import type { Cell } from './PacketWriter';

/** The client dates whose packets the servers speak. */
export const CLIENT_DATES = [20180620, 20031223] as const;
export type ClientDate = (typeof CLIENT_DATES)[number];

export const LOCALHOST = [127, 0, 0, 1] as const;
/** The ports that the servers announce. A client names them behind the address of the one real port. */
export const PORTS = { account: 6900, character: 6121, map: 5121 } as const;

export const START_CELL: Cell = [44, 44];

export interface Character {
    readonly id: number;
    readonly name: string;
    readonly slot: number;
    readonly map: string;
    /**
     * A move must replace the whole pair, because a new character shares its array with
     * START_CELL.
     */
    cell: Cell;
    readonly level: number;
    readonly jobLevel: number;
    readonly hp: number;
    readonly maxHp: number;
    readonly sp: number;
    readonly maxSp: number;
    readonly speed: number;
    readonly hair: number;
    readonly stats: readonly [str: number, agi: number, vit: number, int: number, dex: number, luk: number];
}

export interface Account {
    readonly id: number;
    readonly user: string;
    readonly password: string;
    readonly sex: 0 | 1;
    readonly character: Character;
    /** Shown at the other servers, none before the first login. */
    authCode?: number;
}

const createAccount = (): Account => ({
    id: 2000001,
    user: 'player',
    password: 'meadow',
    sex: 1,
    character: {
        id: 150001,
        name: 'Rowan',
        slot: 0,
        map: `${MEADOW.name}.gat`,
        cell: START_CELL,
        level: 5,
        jobLevel: 3,
        hp: 61,
        maxHp: 64,
        sp: 12,
        maxSp: 15,
        speed: 150,
        hair: 1,
        stats: [7, 6, 5, 4, 3, 2],
    },
});

const GAT_HEADER_BYTES = 14;
const GAT_CELL_BYTES = 20;
const GAT_TERRAIN_AT = 16;

function readFreeCells(): (cell: Cell) => boolean {
    const gat = buildMap(MEADOW).find(([name]) => name.endsWith('.gat'))![1];
    const view = new DataView(gat.buffer, gat.byteOffset);
    const side = MEADOW.side * 2;
    const free: number[] = [TERRAIN.WALKABLE, TERRAIN.WATER];
    return ([x, y]) => {
        // Without this check, x = -1 in row 1 would read the last cell of row 0.
        if (x < 0 || y < 0 || x >= side || y >= side) return false;
        // Cells lie row by row, with x counting fastest. For [1, 0] the terrain is read at 14 + 1
        // * 20 + 16 = 50.
        return free.includes(view.getUint32(GAT_HEADER_BYTES + (y * side + x) * GAT_CELL_BYTES + GAT_TERRAIN_AT, true));
    };
}

/** What the three servers know together. */
export class PracticeGame {
    readonly clientDate: ClientDate;
    readonly accounts: readonly Account[] = [createAccount()];
    readonly isFree = readFreeCells();
    playersOnline = 0;

    constructor(clientDate: ClientDate) {
        this.clientDate = clientDate;
    }

    /** The servers' clock in milliseconds. */
    get tick(): number {
        return Math.round(performance.now());
    }

    logIn(account: Account): number {
        // The upper bound is excluded, so the code is never 0 and fits a signed 32-bit field.
        // Another login replaces it, and the earlier code then finds no account.
        account.authCode = randomInt(1, 2 ** 31);
        return account.authCode;
    }

    findLoggedIn(id: number, authCode: number): Account | undefined {
        return this.accounts.find((account) => account.id === id && account.authCode === authCode);
    }
}
