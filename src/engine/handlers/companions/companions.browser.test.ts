import { afterEach, beforeAll, describe, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { useHandlers } from '../../../../tools/testing/useHandlers';
import { centerOf, input, setScreen, takeShot } from '../../../../tools/testing/useSampleGame';
import { AIDriver } from '../../../ai/AIDriver';
import { clock } from '../../../core/clock';
import { MouseState } from '../../../core/input/MouseState';
import { ConfigStore } from '../../../core/state/ConfigStore';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { Session } from '../../../core/state/Session';
import { getMessage } from '../../../db/lookups/messages';
import { createLuaVMs } from '../../../db/lua/machine/createLuaVMs';
import { LuaModuleLoader } from '../../../db/lua/modules/LuaModuleLoader';
import { LuaMachines } from '../../../db/state/LuaMachines';
import { SKID } from '../../../db/tables/skills/SKID';
import { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import { PACKET } from '../../../network/packets/PACKET';
import { homunculus, mercenary, pet } from '../../../player/company/companions';
import type { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { WindowLinks } from '../../../ui/window/WindowLinks';
import { SlashCommands } from '../../../windows/chat/commands/SlashCommands';
import { homunculusRequests, mercenaryRequests } from '../../../windows/companions/companionRequests';
import { HomunInformations } from '../../../windows/companions/HomunInformations';
import { MercenaryInformations } from '../../../windows/companions/MercenaryInformations';
import { PetEvolution } from '../../../windows/companions/PetEvolution/PetEvolution';
import { PetInformations } from '../../../windows/companions/PetInformations/PetInformations';
import { SkillListHOM } from '../../../windows/skills/SkillList/CompanionSkillLists';
import { mapWindows } from '../../map/mapWindows';
import { onEntityEntry, onEntityVanish } from '../units/unitEntries';
import { HomunculusHandlers } from './HomunculusHandlers';
import { MercenaryHandlers } from './MercenaryHandlers';
import { PetHandlers } from './PetHandlers';

const { CZ, ZC } = PACKET;
const [PET, HOMUNCULUS, MERCENARY, MONSTER] = [70, 71, 72, 73];
const STRENGTH = { atk: 114, Matk: 8, hit: 32, critical: 4, def: 12, Mdef: 6, flee: 25, aspd: 500 };
const POINTS = { hp: 12_000, maxHP: 15_000, sp: 9, maxSP: 40, ATKRange: 1 };

const stay = useHandlers([PetHandlers, HomunculusHandlers, MercenaryHandlers]);

afterEach(() => {
    Object.assign(Session, { petId: 0, homunId: 0, mercId: 0, homCustomAI: false });
    AIDriver.HOM_AGGRESSIVE = false;
    vi.useRealTimers();
    vi.restoreAllMocks();
});

const at = (x: number, y: number) => ({ PosDir: [x, y, 0] });
const text = (window: GUIComponent, row: string) => window.query(`.${row} > .value`).textContent;

const enter = (GID: number, objecttype: number) =>
    onEntityEntry({ GID, objecttype, job: 1002, effectState: 0, ...at(22, 20) });

/** The width of a gauge's fill, and its colour. */
function readGauge(window: GUIComponent, row: string): string {
    const { data } = window.query<HTMLCanvasElement>(`.${row} canvas`).getContext('2d')!.getImageData(1, 2, 59, 1);
    const reds = data.filter((_, i) => i % 4 === 0);
    const count = (red: number) => reds.filter((value) => value === red).length;
    return count(0xff) ? `${count(0xff)} red` : `${count(0x20)} blue`;
}

function bringPet(fields = {}): Entity {
    const pet = EntityManager.get(PET) ?? stay.addUnit(PET, { objecttype: Entity.TYPE_PET });
    stay.receive(ZC.CHANGESTATE_PET, { type: 0, GID: PET });
    stay.receive(ZC.PROPERTY_PET, { szName: '<b>$&', nLevel: 3, nFullness: 40, job: undefined, ...fields });
    return pet;
}

/** Brings out a homunculus. Its script is stopped, so that the tests decide when it acts. */
function bringHomunculus(fields = {}): Entity {
    const entity =
        EntityManager.get(HOMUNCULUS) ?? stay.addUnit(HOMUNCULUS, { objecttype: Entity.TYPE_HOM, job: 6001 });
    const properties = { szName: 'Mossling', nLevel: 5, nFullness: 50, exp: 120, maxEXP: 400, ...fields };
    stay.receive(ZC.CHANGESTATE_MER, { state: 0, GID: HOMUNCULUS });
    stay.receive(ZC.PROPERTY_HOMUN5, { ...STRENGTH, ...POINTS, ...properties });
    HomunInformations.stopAI();
    return entity;
}

function hireMercenary(seconds: number, kills: number): void {
    const contract = { ExpireDate: Math.floor(Date.now() / 1000) + seconds, approval_monster_kill_counter: kills };
    stay.receive(ZC.MER_INIT, { AID: MERCENARY, name: 'Bram', level: 10, ...STRENGTH, ...POINTS, ...contract });
}

test('packets with zeros and unknown ids throw nothing, with and without their companion', () => {
    expect(stay.findThrowingHandlers()).toEqual([]);
    const bringAll = (id: number) => {
        Session.petId = Session.homunId = Session.mercId = Number(stay.addUnit(id).GID);
    };
    expect(stay.findThrowingHandlers(bringAll)).toEqual([]);
});

describe('a pet', () => {
    test.each([
        [800, 1],
        [950, 2],
    ])('of intimacy %i answers a meal with %i acts', (nRelationship, count) => {
        bringPet({ nRelationship });
        stay.receive(ZC.FEED_PET, { cRet: 1 });
        const acts = stay.sent(CZ.PET_ACT).map(({ data }) => data);
        expect([acts.length, acts[0] % 10]).toEqual([count, 2]);
        for (const data of acts) stay.receive(ZC.PET_ACT, { GID: PET, data });
        stay.receive(ZC.FEED_PET, { cRet: 0, ITID: 512 });
        expect(stay.texts).toEqual([...(count > 1 ? ['<b>$& : Crunchy!'] : []), 'You have no Apple to give.']);
    });

    test('of a stranger is asked for its name once, and says nothing without one', () => {
        stay.addUnit(PET, { objecttype: Entity.TYPE_PET });
        for (const _ of [1, 2]) stay.receive(ZC.PET_ACT, { GID: PET, data: 1_002_020 });
        expect([stay.sent(CZ.REQNAME2).length, stay.texts]).toEqual([1, []]);
    });

    test('after its special performance a pet begins with the first one again', () => {
        const pet = bringPet();
        const perform = (data: number) => {
            stay.receive(ZC.CHANGESTATE_PET, { type: 4, GID: PET, data });
            return pet.action;
        };
        expect([4, 5].map(perform)).toEqual([pet.ACTION.SPECIAL, pet.ACTION.PERF1]);
    });

    test('evolves into the chosen pet, once its intimacy is high enough', () => {
        const list = PetInformations.query<HTMLSelectElement>('.commands');
        const chooseLast = () => {
            list.selectedIndex = list.length - 1;
            list.dispatchEvent(new Event('change'));
        };
        bringPet({ nRelationship: 999 });
        chooseLast();
        expect([stay.lines.length, PetEvolution.isShown]).toEqual([1, false]);
        bringPet({ nRelationship: 1000 });
        expect([...list.options].slice(6).map(({ text }) => text)).toEqual([
            'Evolution - Sunback',
            'Evolution - Emberback',
        ]);
        chooseLast();
        expect([PetEvolution.query('.target').textContent, list.value]).toEqual(['Emberback', 'default']);
        // The pet's window was only hidden to make room for the evolution. The player has not closed it.
        const isShown = PetInformations.isShown;
        PetInformations.remove();
        expect([isShown, PetInformations.frame.wasLeftOpen]).toEqual([false, true]);
    });

    test('keeps the place and state of its window, and its tick box waits for the server', () => {
        const settings: number[][] = [];
        PetInformations.onConfigUpdate = (...setting) => void settings.push(setting);
        bringPet();
        PetInformations.ui?.css({ left: 333, top: 44 });
        PetInformations.hideInfo();
        bringPet({ bModified: 1 });
        expect(PetInformations.isShown).toBe(false);
        PetInformations.onShortCut?.({ cmd: 'TOGGLE' });
        expect(PetInformations.ui?.position()).toEqual({ left: 333, top: 44 });
        PetInformations.query('.feeding').click();
        expect([settings, PetInformations.query('.box').ariaChecked]).toEqual([[[2, 1]], 'false']);
        expect(PetInformations.query('.rename').hidden).toBe(true);
    });
});

test.each([
    ['pet', PetInformations, bringPet],
    ['homunculus', HomunInformations, bringHomunculus],
])('a packet about a %s changes neither the name that is being typed nor the focus', (_kind, window, bring) => {
    bring({ bModified: 0 });
    window.show();
    const field = window.query<HTMLInputElement>('input.name');
    field.focus();
    field.value = 'Mo';
    bring({ bModified: 0 });
    expect([field.value, window.getRoot()?.activeElement]).toEqual(['Mo', field]);
    field.blur();
});

test.each([
    ['pet', PetInformations, bringPet],
    ['homunculus', HomunInformations, bringHomunculus],
])("the only renaming of a %s isn't used up before a new name is typed", async (_kind, window, bring) => {
    bring({ szName: 'Burr', bModified: 0 });
    window.show();
    const [field, button] = [window.query<HTMLInputElement>('input.name'), window.query('.rename')];
    const press = async (typed?: string) => {
        if (typed !== undefined) field.value = typed;
        await userEvent.click(button);
        const isTyping = window.getRoot()?.activeElement === field;
        return isTyping && field.value.slice(field.selectionStart ?? 0, field.selectionEnd ?? 0);
    };
    expect([await press(), await press(' '), await press('Burr ')]).toEqual(['Burr', 'Burr', 'Burr']);
    field.value = 'Fluff';
    await userEvent.keyboard('{Escape}');
    expect(await press()).toBe('Burr');
    field.value = 'Half a na';
    window.hide();
    window.show();
    expect(await press()).toBe('Burr');
    await userEvent.keyboard('{Enter}');
    const listRenamings = () => [...stay.sent(CZ.RENAME_PET), ...stay.sent(CZ.RENAME_MER)];
    expect([window.isEditableFocused(), listRenamings()]).toEqual([false, []]);
    await press('Moss');
    expect(listRenamings()).toHaveLength(1);
});

describe('the windows of the fighters', () => {
    test('a homunculus shows zeros, and stays free to be renamed when its points change', () => {
        bringHomunculus({ bModified: 1 });
        bringHomunculus({ bModified: 1, nFullness: 0, exp: 0, maxEXP: 0 });
        stay.receive(ZC.HO_PAR_CHANGE, { param: 6, value: 50_000 });
        const rows = ['aspd', 'hunger', 'exp', 'hp'].map((row) => text(HomunInformations, row));
        expect(rows).toEqual(['150', '0/100', '0/0', '12000/50000']);
        expect(HomunInformations.query('.hp .low .mid').style.width).toBe('18px');
        HomunInformations.show();
        const field = HomunInformations.query<HTMLInputElement>('input');
        field.focus();
        field.value = 'Moss';
        field.dispatchEvent(new KeyboardEvent('keydown', { keyCode: 13, bubbles: true, composed: true }));
        expect(stay.sent(CZ.RENAME_MER)).toMatchObject([{ name: 'Moss' }]);
    });

    test('a homunculus gets one meal until the server has answered', () => {
        bringHomunculus();
        const feed = () => {
            homunculusRequests.feed();
            document.querySelector('#WinPrompt')?.shadowRoot?.querySelector<HTMLElement>('.btn')?.click();
        };
        feed();
        feed();
        homunculusRequests.feedUnasked();
        expect(stay.sent(CZ.COMMAND_MER)).toHaveLength(1);
        stay.receive(ZC.FEED_MER, { cRet: 1 });
        feed();
        expect(stay.sent(CZ.COMMAND_MER)).toHaveLength(2);
    });

    test('an older client feeds a homunculus that is known to be hungry, until the window goes', () => {
        vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
        PACKETVER.value = 20_170_101;
        ConfigStore.set('enableHomunAutoFeed', true);
        const setHunger = (data: number) => stay.receive(ZC.CHANGESTATE_MER, { state: 2, GID: HOMUNCULUS, data });
        const feed = vi.spyOn(homunculusRequests, 'feedUnasked').mockReturnValue();
        const countMeals = () => vi.advanceTimersByTime(60_000) && feed.mock.calls.length;
        stay.player.life.hp = 1;
        bringHomunculus().life.hunger = -1;
        HomunInformations.setFeedConfig(1);
        expect(countMeals()).toBe(0);
        setHunger(24);
        expect([countMeals(), readGauge(HomunInformations, 'hunger')]).toEqual([1, '14 red']);
        setHunger(31);
        expect([countMeals(), EntityManager.getLife(HOMUNCULUS)?.hunger]).toEqual([1, 31]);
        HomunInformations.fighter.startAI();
        HomunInformations.remove();
        expect(vi.getTimerCount()).toBe(0);
    });

    test.each([
        [420, 120, ['0h 7m', '14 red', '23 blue']],
        [4000, 0, ['1h 6m', '59 blue', '0 blue']],
    ])('a mercenary with %i seconds left and %i kills', (seconds, kills, shown) => {
        vi.spyOn(Date, 'now').mockReturnValue(Date.now());
        hireMercenary(seconds, kills);
        const gauges = ['time', 'kills'].map((row) => readGauge(MercenaryInformations, row));
        expect([text(MercenaryInformations, 'time'), ...gauges]).toEqual(shown);
    });

    test('the window of a mercenary shows its fights and its contract, even while the mercenary is out of view', () => {
        vi.useFakeTimers();
        hireMercenary(3600, 0);
        MercenaryInformations.show();
        MercenaryInformations.stopAI();
        for (const [param, value] of [
            [0, 7],
            [3, 90],
            [9, 1],
        ])
            stay.receive(ZC.MER_PAR_CHANGE, { param, value });
        vi.advanceTimersByTime(300_000);
        const rows = ['hp', 'sp', 'time'].map((row) => text(MercenaryInformations, row));
        expect(rows).toEqual([`7 / ${POINTS.maxHP}`, `${POINTS.sp} / 90`, '0h 55m']);
        vi.useRealTimers();
    });

    test.each([
        ['mercenary', MercenaryInformations, () => hireMercenary(60, 0)],
        ['pet', PetInformations, bringPet],
    ])(
        'the key shows the window of a %s only while there is one, also after a change of map',
        (_kind, window, bring) => {
            const toggle = () => {
                window.onShortCut?.({ cmd: 'TOGGLE' });
                return window.isShown;
            };
            pet.clear();
            expect(toggle()).toBe(false);
            bring();
            window.remove();
            expect([toggle(), toggle()]).toEqual([true, false]);
        },
    );

    test('the skill list opens beside its homunculus, and comes to the next map only with it', () => {
        const listShown = () => [HomunInformations, SkillListHOM].map(({ isShown }) => isShown);
        bringHomunculus();
        HomunInformations.show();
        HomunInformations.query('.skills').click();
        expect(listShown()).toEqual([true, true]);
        const [info, list] = [HomunInformations, SkillListHOM].map(({ _host }) => _host!.getBoundingClientRect());
        expect(list.left).toBeGreaterThanOrEqual(info.right);
        UIManager.removeComponents();
        mapWindows.append();
        expect(listShown()).toEqual([false, false]);
        bringHomunculus();
        expect(listShown()).toEqual([true, true]);
    });

    test('a finger reaches the buttons on a phone', async () => {
        await setScreen(360, 640);
        bringPet({ szName: 'Burr', nRelationship: 700 });
        bringHomunculus();
        hireMercenary(1500, 12);
        for (const [row, window] of [PetInformations, MercenaryInformations, HomunInformations].entries()) {
            window.show();
            window.ui?.css({ left: 40, top: 10 + row * 200 });
        }
        await takeShot('companions');
        const dismiss = vi.spyOn(MercenaryInformations, 'reqDeleteMercenary').mockReturnValue();
        await input.tap(centerOf(MercenaryInformations.query('.dismiss')));
        await expect.poll(() => dismiss.mock.calls.length).toBe(1);
    });
});

test.each([
    [Entity.VT.OUTOFSIGHT, true],
    [Entity.VT.TELEPORT, true],
    [Entity.VT.DEAD, false],
    [Entity.VT.EXIT, false],
])('companions that leave for reason %i are no longer out, and will be back: %s', (type, isFollowing) => {
    const kinds = { [PET]: Entity.TYPE_PET, [HOMUNCULUS]: Entity.TYPE_HOM, [MERCENARY]: Entity.TYPE_MERC };
    const listOut = () => [Session.petId, Session.homunId, Session.mercId];
    stay.addUnit(MERCENARY, { objecttype: Entity.TYPE_MERC });
    bringPet({ nRelationship: 1000 });
    bringHomunculus();
    hireMercenary(60, 0);
    expect(listOut()).toEqual([PET, HOMUNCULUS, MERCENARY]);
    for (const GID of listOut()) onEntityVanish({ GID, type });
    expect(listOut()).toEqual([0, 0, 0]);
    // A mercenary that is only out of sight or teleports still follows the player.
    MercenaryInformations.hide();
    MercenaryInformations.onShortCut({ cmd: 'TOGGLE' });
    expect(MercenaryInformations.isShown).toBe(isFollowing);

    // Another unit may get a vanished companion's id. A companion that was only out of view is recognised when it
    // returns.
    for (const GID of Object.keys(kinds)) enter(Number(GID), Entity.TYPE_MOB);
    expect(listOut()).toEqual([0, 0, 0]);
    EntityManager.free();
    for (const [GID, objecttype] of Object.entries(kinds)) enter(Number(GID), objecttype);
    expect(listOut()).toEqual([PET, HOMUNCULUS, MERCENARY]);
});

test('a fighter that the player has dismissed is gone, though the server only says that it is out of sight', () => {
    stay.addUnit(MERCENARY, { objecttype: Entity.TYPE_MERC });
    bringHomunculus();
    hireMercenary(60, 0);
    for (const [id, name, ask] of [
        [HOMUNCULUS, 'Mossling', () => homunculusRequests.dismiss()],
        [MERCENARY, 'Bram', () => mercenaryRequests.dismiss(() => {})],
    ] as const) {
        ask();
        const question = document.querySelector('#WinPrompt')?.shadowRoot;
        expect(question?.textContent).toContain(`${name}\n`);
        question?.querySelector<HTMLElement>('.btn')?.click();
        onEntityVanish({ GID: id, type: Entity.VT.OUTOFSIGHT });
    }
    expect([homunculus.unitId, mercenary.unitId]).toEqual([0, 0]);
});

test('companions that come back into view keep their range, and have the points that the server sent meanwhile', () => {
    const kinds = { [PET]: Entity.TYPE_PET, [HOMUNCULUS]: Entity.TYPE_HOM, [MERCENARY]: Entity.TYPE_MERC };
    bringPet();
    bringHomunculus({ ATKRange: 7 });
    hireMercenary(60, 0);
    for (const GID of [PET, HOMUNCULUS, MERCENARY]) onEntityVanish({ GID, type: Entity.VT.OUTOFSIGHT });
    EntityManager.free();
    stay.receive(ZC.CHANGESTATE_PET, { type: 2, GID: PET, data: 65 });
    stay.receive(ZC.HO_PAR_CHANGE, { param: 5, value: 900 });
    stay.receive(ZC.MER_PAR_CHANGE, { param: 0, value: 70 });
    const found = Object.entries(kinds).map(([GID, objecttype]) => enter(Number(GID), objecttype));
    const { maxHP } = POINTS;
    expect(found.map(({ attack_range, life }) => [attack_range, life.hp, life.hp_max])).toEqual([
        [0, 65, 100],
        [7, 900, maxHP],
        [1, 70, maxHP],
    ]);
    expect([pet.record.hungry, homunculus.record.hp]).toEqual([65, 900]);
    HomunInformations.stopAI();
    MercenaryInformations.stopAI();
});

describe('scripts', () => {
    const tick = () => AIDriver.exec(`AI(${HOMUNCULUS})`);
    const evaluate = (lua: string) =>
        new TextDecoder().decode(
            AIDriver.default_HO_AI?.doStringSync(`return table.concat({ ${lua} }, ' ')`) as Uint8Array,
        );

    /**
     * Loads the companion scripts and returns the warnings and errors that were logged. With `ownMain`, the homunculus
     * gets a script of the player's own.
     */
    async function load(ownMain?: string): Promise<string[]> {
        const lines: string[] = [];
        vi.spyOn(console, 'log').mockReturnValue();
        for (const level of ['warn', 'error'] as const) {
            vi.spyOn(console, level).mockImplementation((...parts) => lines.push(`${level} ${parts.join(' ')}`));
        }
        await createLuaVMs();
        const files = ownMain ? { Util: '-- empty', Const: '-- empty', AI: ownMain } : {};
        for (const [name, code] of Object.entries(files)) {
            LuaModuleLoader.mountBuffer(LuaMachines.HOAI_VM!, `AI/USER_AI/${name}.lua`, new TextEncoder().encode(code));
        }
        await AIDriver.initAI();
        return lines;
    }

    beforeAll(async () => {
        WindowLinks.aiDriver = AIDriver;
        await load();
    });

    test.each([
        [`GetV(1, ${HOMUNCULUS})`, '22 20'],
        ['GetV(13, 999)', '-1 -1'],
        [
            `GetV(7, ${HOMUNCULUS}), GetV(12, ${HOMUNCULUS}), GetV(8, ${HOMUNCULUS}), GetV(8, ${MONSTER})`,
            '1 1 12000 -1',
        ],
        [`GetV(0) == 2000001 and 1, GetV(5, ${HOMUNCULUS}), GetV(14, ${MONSTER}), GetV(99, 1)`, '1 -1 1 0'],
        [`IsMonster(${MONSTER}), IsMonster("${MONSTER}"), IsMonster(${HOMUNCULUS}), IsMonster()`, '1 0 0 0'],
        ['GetActors()[0], #GetActors(), TraceValue(1.5), TraceValue()', '0 3 1.5 nil'],
    ])('%s gives %s', (lua, values) => {
        bringHomunculus();
        stay.addUnit(MONSTER);
        stay.addUnit(5).GID = '5_FALCON';
        expect(evaluate(lua)).toBe(values);
    });

    test('two commands wait at most, and each is read once', () => {
        for (const command of ['1,120,85', '3,8', '3,9']) AIDriver.setmsg(5, command);
        const read = (name: string) => evaluate(`unpack(${name}(5))`);
        expect(['GetMsg', 'GetMsg', 'GetResMsg'].map(read)).toEqual(['1 120 85', '0', '3 9']);
    });

    test('skills go out only for the own living fighter, and within range', () => {
        const entity = bringHomunculus();
        stay.addUnit(MONSTER, at(23, 20));
        Object.assign(MouseState.world, { x: 7, y: 8 });
        const cast = (id: number, target: number) =>
            AIDriver.exec(`SkillObject(${id}, 1, 60000, ${target}) SkillGround(${id}, 2, 60000, 5, 6)`);
        cast(MONSTER, MONSTER);
        cast(HOMUNCULUS, MONSTER);
        cast(HOMUNCULUS, Session.AID);
        AIDriver.exec(`SkillObject(${HOMUNCULUS}, 1, ${SKID.SM_BASH}, ${Session.AID})`); // reaches two cells
        entity.action = entity.ACTION.DIE;
        cast(HOMUNCULUS, MONSTER);
        AIDriver.exec(`Move(${HOMUNCULUS}, 0, 0)`);
        expect(stay.requests).toMatchObject([
            { targetID: MONSTER },
            { xPos: 5 },
            { xPos: 5 },
            { targetID: Session.AID },
            { dest: [7, 8] },
        ]);
    });

    test('the default script waits where it is sent, follows, and assists against the nearest until it is gone', () => {
        let now = clock.now();
        vi.spyOn(clock, 'now').mockImplementation(() => now);
        const think = () => {
            now += 1000;
            tick();
            return stay.requests.splice(0);
        };
        const { position } = bringHomunculus();
        for (const [i, x] of [30, 25, 19].entries()) stay.addUnit(MONSTER + i, at(x, 20));
        expect(think()).toEqual([]);
        AIDriver.setmsg(HOMUNCULUS, '1,28,20');
        expect(think()).toMatchObject([{ GID: HOMUNCULUS, dest: [28, 20] }]);
        position[0] = 28;
        expect(think()).toEqual([]);
        stay.player.position[0] = 21;
        expect(think()).toEqual([expect.any(CZ.REQUEST_MOVETOOWNER)]);
        position[0] = 22;
        HomunInformations.toggleAggressive();
        expect([think(), localStorage.HOM_AGGRESSIVE]).toMatchObject([[{ dest: [24, 20] }], '1']);
        HomunInformations.toggleAggressive();
        position[0] = 24;
        expect(think()).toMatchObject([{ targetGID: MONSTER + 1 }]);
        EntityManager.remove(MONSTER + 1);
        expect(think()).toEqual([]);
    });

    test.each([
        [undefined, /^warn .*Custom HO USER_AI files not available/],
        ['function AI(', /^error .*Custom HO USER_AI failed to initialize/],
        ['while true do end', /^error .*Custom HO USER_AI failed to initialize.*too long/s],
    ])('the own script %s gives way to the default, and the player who wants it is told so', async (main, line) => {
        expect(await load(main)).toContainEqual(expect.stringMatching(line));
        expect([AIDriver.ready, AIDriver.HO_AI === AIDriver.default_HO_AI]).toEqual([true, true]);
        for (const _switch of ['on', 'off']) SlashCommands.processCommand('hoai');
        const usual = 'Your own script could not be loaded, so the usual one is used.';
        expect(stay.texts).toEqual([getMessage(1024), usual, getMessage(1023)]);
    });

    test.each(['error("oh")', 'while true do end'])('%s ends the script only for that tick', async (fault) => {
        const lines = await load(`function AI(id) MoveToOwner(id) ${fault} end`);
        vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
        bringHomunculus();
        SlashCommands.processCommand('hoai');
        expect(stay.texts).toEqual([getMessage(1024)]);
        vi.advanceTimersByTime(200);
        expect([stay.requests.length, lines.filter((line) => line.includes('AI Error')).length]).toEqual([2, 2]);
    });
});
