import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createChance } from '../../../tools/stories/hardUse/createChance';
import {
    ENDS_THE_STAY,
    type Filler,
    forgePacket,
    MOVES_THE_PLAYER,
    packCells,
    UNIT_FIELD,
} from '../../../tools/stories/hardUse/forgePacket';
import {
    findLeftovers,
    listShown,
    listValues,
    listWindowContents,
    watchPage,
} from '../../../tools/testing/listHoldings';
import { useHandlers } from '../../../tools/testing/useHandlers';
import { errorText } from '../../core/errorText';
import { PACKETVER } from '../../core/state/PACKETVER';
import { Session } from '../../core/state/Session';
import { Entity } from '../../entities/Entity';
import { EntityManager } from '../../entities/EntityManager';
import { Hud } from '../../mobile/hud/Hud';
import { NetworkManager } from '../../network/NetworkManager';
import { PacketRegistry } from '../../network/PacketRegistry';
import { PacketReader } from '../../network/packets/layout/PacketReader';
import { sizeAt } from '../../network/packets/layout/reply';
import { PACKET } from '../../network/packets/PACKET';
import { getAudioContext } from '../../renderer/audio/getAudioContext';
import { MapScene } from '../../scene/MapScene';
import { UIManager } from '../../ui/window/UIManager';
import { CharEngine } from '../characters/CharEngine';
import { GameEngine } from '../GameEngine';
import { MapEngine } from './MapEngine';

const { ZC } = PACKET;
const LOOP_BACK = 0x01_00_00_7f;
const MARK = 'Leftover';
const [ACCOUNT, STRANGER, DRAUGHT] = [2_000_001, 900_001, 501];
const SEEDS = [1, 2, 3];
const EVERY_FEATURE = {
    enableMapName: true,
    enableCashShop: true,
    enableBank: true,
    enableRefineUI: true,
    enableCheckAttendance: true,
    enableAchievements: true,
};
/** They belong to the way into the game, or hold what the player has set for every character. */
const NOT_OF_A_STAY = /^(Char(Select|Create)|Win(Login|List|Loading)|Intro|Pincode|\w+Option|ShortCuts|FPS|Replay)/;
/** The names of the chat's tabs are a preference. */
const TYPED_FIELDS = ':is(input:not([type=checkbox], [type=radio], [type=file]), textarea):not(.tab input)';

const modules = import.meta.glob<object>(
    ['../../{player,entities,effects,controls,engine,scene,ai,mobile}/**/*.ts', '!../../**/*.test.ts'],
    { eager: true },
);

function enterFirst(): void {
    MapEngine.needsUIVerUpdate = true;
    MapEngine.init(LOOP_BACK, 5121, 'meadow.gat');
}

const stay = useHandlers([{ init: enterFirst }], { config: EVERY_FEATURE });
const listWindows = () => [...UIManager.components.values()].filter(({ name }) => !NOT_OF_A_STAY.test(name));

beforeEach(() => {
    vi.spyOn(NetworkManager, 'connect').mockImplementation((_host, _port, onConnected) => {
        onConnected(true);
        return () => {};
    });
    vi.spyOn(NetworkManager, 'setPing').mockReturnValue();
    vi.spyOn(NetworkManager, 'close').mockReturnValue();
    vi.spyOn(MapScene, 'setMap').mockReturnValue();
    for (const engine of [GameEngine, CharEngine]) vi.spyOn(engine, 'reload').mockImplementation(CharEngine.leave);
    // Pictures that a made-up item has not, and what handlers rightly log about made-up values.
    for (const level of ['log', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
});

afterEach(() => vi.restoreAllMocks());

/** A character that has nothing yet. */
function enter(): void {
    stay.player = new Entity({ objecttype: Entity.TYPE_PC, GID: ACCOUNT, job: 0, sex: 1, head: 1, speed: 150 });
    Object.assign(Session, { Entity: stay.player, AID: ACCOUNT, GID: 150_001 });
    MapEngine.init(LOOP_BACK, 5121, 'meadow.gat');
    stay.receive(ZC.ACCEPT_ENTER3, { PosDir: [7, 9, 0], sex: 2 });
    MapScene.onLoad();
}

function leave(): void {
    stay.receive(ZC.RESTART_ACK, { type: 1 });
    UIManager.removeComponents();
    MapScene.free();
}

function openWindows(): void {
    for (const window of listWindows()) window.append();
}

function typeEverywhere(): void {
    for (const window of listWindows()) {
        for (const field of window.queryAll<HTMLInputElement>(TYPED_FIELDS)) {
            field.value = field.type === 'number' ? '77' : `${MARK} typed`;
            for (const type of ['input', 'change']) field.dispatchEvent(new Event(type, { bubbles: true }));
        }
    }
}

/** Gives every hooked packet to its handler, with texts, numbers and ids that can be found again. */
function receiveEverything(seed: number): string[] {
    const chance = createChance(seed);
    const { pick } = chance;
    const fill: Filler = ({ type, name }) => {
        if (type === 'cell') return packCells([20, 20]);
        if (type === 'move') return packCells([20, 20], [21, 21]);
        if (type === 'text') return `${MARK} ${seed}`;
        if (!name || /count|len/i.test(name)) return undefined;
        if (/ITID|item_?id/i.test(name)) return DRAUGHT;
        return UNIT_FIELD.test(name) ? pick([ACCOUNT, STRANGER]) : pick([1, 2, 5, 77]);
    };
    return PacketRegistry.flatMap((entry, id) => {
        if (!entry?.callback || ENDS_THE_STAY.test(entry.name) || MOVES_THE_PLAYER.test(entry.name)) return [];
        const { name, Struct, callback } = entry;
        const length = sizeAt(Struct.size ?? -1, PACKETVER.value);
        const bytes = forgePacket({ id, name, length }, chance, fill);
        if (!bytes) return [];
        const reader = new PacketReader(new ArrayBuffer(0));
        reader.open(bytes, 0, bytes.length, length < 0 ? 4 : 2, name);
        try {
            callback(reader.read(Struct));
            return [];
        } catch (error) {
            return `${name}: ${errorText(error)}`;
        }
    });
}

function lookAround(page: ReturnType<typeof watchPage>) {
    const listMarks = (holder: object) => listValues(holder).filter((line) => line.includes(MARK));
    return new Map([
        ...listWindowContents(listWindows()),
        [
            'the page',
            [...document.body.children].flatMap((child) => [child.id || child.className, ...listShown(child)]),
        ],
        ['timers and listeners', page.list()],
        ['storage', Object.entries(localStorage).flatMap(([key, value]) => (value.includes(MARK) ? [key] : []))],
        ['Session', listValues({ ...Session, Entity: undefined, serverTick: 0, ping: 0 })],
        ['the focus', [String(EntityManager.getFocusEntity()?.GID)]],
        ...listWindows().map((window) => [`${window.name}'s fields`, listMarks(window)] as const),
        ...Object.entries(modules).map(([path, exported]) => [path, listMarks({ ...exported })] as const),
    ]);
}

test('the next character finds nothing of the last one', async () => {
    // What is made at its first use, and stays.
    getAudioContext();
    Hud.message('');
    Hud.openDialog('', '');
    Hud.closeDialog();
    const page = watchPage();
    // Everything is built and has been left once, so that only what was told and typed makes a difference.
    enter();
    openWindows();
    leave();
    enter();
    const before = lookAround(page);
    openWindows();
    const faults = SEEDS.flatMap(receiveEverything);
    openWindows();
    typeEverywhere();
    EntityManager.setFocusEntity(stay.addUnit(STRANGER + 1));
    leave();
    enter();
    const leftovers = findLeftovers(before, lookAround(page));
    page.stop();
    expect([...faults, ...leftovers]).toEqual([]);
});
