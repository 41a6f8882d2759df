import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { useHandlers } from '../../../tools/testing/useHandlers';
import { centerOf, input, takeShot } from '../../../tools/testing/useSampleGame';
import { clock } from '../../core/clock';
import { KeyState } from '../../core/input/KeyState';
import { MouseState } from '../../core/input/MouseState';
import { Session } from '../../core/state/Session';
import { SKID } from '../../db/tables/skills/SKID';
import { SkillInfo } from '../../db/tables/skills/SkillInfo';
import { SkillHandlers } from '../../engine/handlers/skills/SkillHandlers';
import { Entity } from '../../entities/Entity';
import { EntityManager } from '../../entities/EntityManager';
import { PACKET } from '../../network/packets/PACKET';
import { bag } from '../../player/belongings/bag';
import { party } from '../../player/company/party';
import { cooldowns } from '../../player/skills/cooldowns';
import { loadHotkeys, saveHotkeys } from '../../player/skills/hotkeySync';
import { hotkeys } from '../../player/skills/hotkeys';
import { SkillTargets } from '../../player/skills/SkillRecord';
import { findSkill, homunculusSkills, playerSkills } from '../../player/skills/skillBooks';
import { ControlsPreferences } from '../../preferences/ControlsPreferences';
import { ShortCutControls } from '../../preferences/ShortCutControls';
import { ChatBox } from '../chat/ChatBox/ChatBox';
import { KeyShortcuts } from '../chat/KeyShortcuts';
import { ShortCutOption } from '../options/ShortCutOption/ShortCutOption';
import { PartyFriends } from '../social/PartyFriends/PartyFriends';
import { ShortCut } from './ShortCut/ShortCut';
import { formatSkillDescription } from './SkillDescription/formatSkillDescription';
import { SkillDescription } from './SkillDescription/SkillDescription';
import { SkillListHOM } from './SkillList/CompanionSkillLists';
import { SkillList, SkillListV2 } from './SkillList/SkillList';
import { SkillTargetSelection } from './SkillTargetSelection/SkillTargetSelection';

const { CZ, ZC } = PACKET;
const { ENEMY, PLACE, SELF, FRIEND } = SkillTargets;
const { NV_BASIC: BASIC, NV_FIRSTAID: AID, SM_SWORD: SWORD, SM_BASH: BASH } = SKID;
const { MG_FIREBOLT: DART, MG_THUNDERSTORM: STORM } = SKID;
const [APPLE, OTHER] = [512, 77];

const stay = useHandlers([SkillHandlers]);

const skill = (SKID: number, type: number, level: number) => {
    return { SKID, type, level, spcost: 3, attackRange: 9, upgradable: 1 };
};
const hotkey = (ID = 0, count = 0, isSkill = ID > 0 && ID !== APPLE) => ({ isSkill, ID, count });
const fillBar = (...first: ReturnType<typeof hotkey>[]) =>
    hotkeys.setList(Array.from({ length: 38 }, (_, index) => first[index] ?? hotkey()));
const fire = (element: Element, type: string) => element.dispatchEvent(new MouseEvent(type, { bubbles: true }));
const row = (id: number, part = '') => SkillList.query(`tr.id${id} ${part}`);
const cell = (id: number, part = '') => SkillList.query(`.skillCol .id${id} ${part}`);
const slot = (index: number, part = '') => ShortCut.query(`[data-index="${index}"] ${part}`);
const amounts = (...slots: number[]) => slots.map((index) => slot(index, '.amount').textContent);
const listUses = () => stay.sent(CZ.USE_SKILL2).map((use) => [use.SKID, use.selectedLevel, use.targetID]);
const listChanges = () =>
    stay.sent(CZ.SHORTCUT_KEY_CHANGE2).map(({ Index, ShortCutKey }) => [Index, ShortCutKey.ID, ShortCutKey.count]);

function drop(index: number, from: string, data: object): void {
    const dataTransfer = new DataTransfer();
    dataTransfer.setData('Text', JSON.stringify({ type: from === 'Inventory' ? 'item' : 'skill', from, data }));
    slot(index).dispatchEvent(new DragEvent('drop', { bubbles: true, dataTransfer }));
}

beforeEach(() => {
    hotkeys.clear();
    ShortCut.append();
    playerSkills.setSkills([skill(BASIC, 0, 1), skill(AID, SELF, 1), skill(BASH, ENEMY, 4)]);
    playerSkills.setPoints(4);
    Object.assign(SkillList.frame.record, { mini: true, skillInfo: false });
    SkillList.show();
    fillBar();
});

afterEach(() => {
    vi.unstubAllGlobals();
    for (const entry of Object.values(ShortCutControls.ShortCuts)) entry!.cust = false;
    KeyShortcuts.reload();
    Object.assign(Session, { WebToken: undefined, TouchTargeting: false, hasParty: false });
    KeyState.SHIFT = false;
});

describe('the skill list', () => {
    test('plans a skill with its prerequisites, and sends those first', async () => {
        await takeShot('skills-list');
        SkillList.query('.mini').click();
        fire(cell(STORM, '.icon'), 'pointerover');
        const marked = SkillList.queryAll('.needleSkill').map(
            (each) => each.querySelector('.counterSkill')?.textContent,
        );
        expect(marked).toEqual(['2', '1', undefined]);
        for (let click = 0; click < 3; click++) cell(STORM, '.icon').click();
        expect([SkillList.query('.skpoints_count').textContent, cell(STORM, '.current').textContent]).toEqual([
            '0/4',
            '2',
        ]);
        await takeShot('skills-tree');
        SkillList.query('.apply').click();
        expect(stay.sent(CZ.UPGRADE_SKILLLEVEL).map((request) => request.SKID)).toEqual([BASIC, DART, STORM, STORM]);
        expect(cell(STORM).classList).toContain('disabled');

        stay.receive(ZC.SKILLINFO_UPDATE2, skill(DART, ENEMY, 1));
        expect([cell(DART).classList.contains('active'), row(DART, '.consume').textContent]).toEqual([true, 'Sp : 3']);
        cell(DART, '.icon').click();
        await userEvent.keyboard('{Escape}');
        expect([SkillList.isShown, SkillList.query('.skpoints_count').textContent]).toEqual([false, '4']);
    });

    test('offers to apply a plan that a press on a name has begun, also beside the plain list', async () => {
        const isOffered = () => !SkillList.query('.apply').hidden;
        const before = isOffered();
        row(BASH, '.name').click();
        await takeShot('skills-list-planned');
        expect([before, isOffered()]).toEqual([false, true]);
        SkillList.query('.apply').click();
        expect([stay.sent(CZ.UPGRADE_SKILLLEVEL).at(-1)?.SKID, isOffered()]).toEqual([BASH, false]);
    });

    test('uses a skill by a double click on its name, without planning a level-up', async () => {
        stay.addUnit(OTHER);
        await userEvent.dblClick(row(BASH, '.name'));
        SkillTargetSelection.intersectEntityId(OTHER);
        expect([listUses(), SkillList.query('.skpoints_count').textContent]).toEqual([[[BASH, 4, OTHER]], '4']);
    });

    test('offers level-ups only with points, and uses the level chosen with the arrows', () => {
        for (const level of [5, 6]) {
            for (let press = 0; press < 3; press++) row(BASH, '.levelup').click();
            stay.receive(ZC.SKILLINFO_UPDATE2, skill(BASH, ENEMY, level));
        }
        playerSkills.setPoints(0);
        expect([stay.sent(CZ.UPGRADE_SKILLLEVEL).length, row(BASH, '.levelup').hidden]).toEqual([2, true]);
        stay.addUnit(OTHER);
        for (const arrow of ['Up', 'Down', 'Down']) row(BASH, `.current${arrow}`).click();
        for (const id of [BASIC, SWORD, AID, BASH]) fire(row(id, '.icon'), 'dblclick');
        SkillTargetSelection.intersectEntityId(OTHER);
        expect(listUses()).toEqual([
            [AID, 1, Session.AID],
            [BASH, 4, OTHER],
        ]);
        playerSkills.updateSkill(skill(BASH, ENEMY, 1));
        expect(playerSkills.owned.get(BASH)?.selectedLevel).toBeUndefined();
    });

    test('puts skills outside the tree under "Etc", in as many rows as they need, and leaves out unknown ones', () => {
        const ids = Object.keys(SkillInfo).map(Number).slice(200, 243);
        playerSkills.setSkills([...ids, 65_000].map((id) => skill(id, 0, 1)));
        const etc = SkillList.queryAll('.contentbig .tab-content')[4];
        expect([etc.children.length, etc.querySelectorAll('.skill').length]).toEqual([7, 43]);
        expect(SkillList.queryAll('.tab-label').map(({ hidden }) => hidden)).toEqual([false, true, true, true, false]);
    });

    test('a job without a tree has all its skills under "Etc", and can use them', () => {
        const error = vi.spyOn(console, 'error').mockReturnValue();
        stay.player.job = 3999;
        playerSkills.setSkills([skill(AID, SELF, 1)]);
        const counts = SkillList.queryAll('.skills').map((table) => table.childElementCount);
        expect([counts, error.mock.calls]).toEqual([[0, 0, 0, 0, 1], [['Unimplemented JobId 3999 in SkillTree!']]]);
        fire(row(AID, '.icon'), 'dblclick');
        expect(listUses()).toEqual([[AID, 1, Session.AID]]);
        error.mockRestore();
    });

    test('only calls the picker while there is one', () => {
        const picked: number[] = [];
        SkillListV2.picker = (id) => picked.push(id);
        row(AID, '.levelup').click();
        row(SWORD, '.name').click();
        fire(row(AID, '.icon'), 'dblclick');
        SkillListV2.picker = undefined;
        expect([picked, stay.requests, row(SWORD).classList.contains('disabled')]).toEqual([[AID, SWORD], [], true]);
    });

    test("a companion's skill list updates the hotkey bar, and ignores updates of skills that are not in the list", async () => {
        const id = SKID.HOMUN_BEGIN + 1;
        fillBar(hotkey(id, 2));
        SkillListHOM.show();
        homunculusSkills.setSkills([skill(id, SELF, 3), skill(BASIC, 0, 0)]);
        homunculusSkills.updateSkill(skill(id + 1, SELF, 1));
        expect([amounts(0), findSkill(id + 1)]).toEqual([['2'], undefined]);
        await takeShot('skills-plain', SkillListHOM);
    });

    test('keeps a description inside the screen, and creates no elements from unsafe markup in it', () => {
        const corner = { bubbles: true, clientX: innerWidth - 2, clientY: innerHeight - 2 };
        row(BASH, '.name').dispatchEvent(new MouseEvent('contextmenu', corner));
        const { right, bottom } = SkillDescription.query('.content').getBoundingClientRect();
        expect([SkillDescription.uid, right <= innerWidth, bottom <= innerHeight]).toEqual([BASH, true, true]);
        const box = document.createElement('div');
        box.append(formatSkillDescription(`<img src=x><a>^ff0000<b>^nItemID^${APPLE},</b>\n^000000&lt;i>`, 0));
        expect(box.innerHTML).toBe(
            '<b><span style="color: rgb(255, 0, 0);">Apple</span><span style="color: rgb(255, 0, 0);">,</span></b><br>' +
                '<span style="color: rgb(0, 0, 0);">&lt;i&gt;</span>',
        );
    });
});

describe('aiming', () => {
    const { TYPE_MOB, TYPE_PC, TYPE_NPC } = Entity;

    test.each([
        { name: 'an attack at a monster', flags: ENEMY, kind: TYPE_MOB, isUsed: true },
        { name: 'help for a monster', flags: FRIEND, kind: TYPE_MOB },
        { name: 'help for a monster, with Shift', flags: FRIEND, kind: TYPE_MOB, shift: true, isUsed: true },
        { name: 'an attack at a villager', flags: ENEMY, kind: TYPE_NPC, shift: true },
        { name: 'an attack at a player', flags: ENEMY, kind: TYPE_PC },
        { name: 'in the arena, at a player', flags: ENEMY, kind: TYPE_PC, map: { isPVP: true }, isUsed: true },
        { name: 'in the arena, at a party member', flags: ENEMY, kind: TYPE_PC, map: { isPVP: true }, hasParty: true },
        { name: 'at war, at a guildless player', flags: ENEMY, kind: TYPE_PC, map: { isGVG: true }, isUsed: true },
        { name: 'at war, by a player without a guild', flags: ENEMY, kind: TYPE_PC, map: { isGVG: true }, GUID: 5 },
        { name: 'an attack at oneself', flags: ENEMY, shift: true },
    ])(
        'whether a skill can be aimed: $name',
        ({ flags, kind, shift = false, map, hasParty = false, GUID = 0, isUsed = false }) => {
            Object.assign(Session.mapState, map);
            KeyState.SHIFT = shift;
            MouseState.intersect = true;
            const target = kind === undefined ? stay.player : stay.addUnit(OTHER, { objecttype: kind, GUID });
            target.display.name = 'Hazel';
            if (hasParty) party.addPartyMember({ AID: OTHER, characterName: 'Hazel', mapName: '', role: 1, state: 0 });
            EntityManager.setOverEntity(target);
            playerSkills.useSkill(skill(BASH, flags, 1));
            expect([SkillTargetSelection.onMapMouseDown(), listUses().length]).toEqual([true, Number(isUsed)]);
            expect(MouseState.state).toBe(MouseState.MOUSE_STATE.NORMAL);
            party.clear();
        },
    );

    test('windows over the player step aside until the target is chosen, but not the party list', () => {
        PartyFriends.show();
        onTestFinished(() => PartyFriends.hide());
        const { left, top } = SkillList._host!.getBoundingClientRect();
        const listVisible = () =>
            [SkillList, PartyFriends].map(({ _host }) => _host?.checkVisibility({ visibilityProperty: true }));
        for (const [x, isVisible] of [
            [left - 60, true],
            [left + 60, false],
        ] as const) {
            Object.assign(stay.player.boundingRect, { x1: x - 30, x2: x + 30, y1: top + 60, y2: top + 120 });
            playerSkills.useSkillID(BASH);
            expect([listVisible(), SkillList.isShown]).toEqual([[isVisible, true], true]);
            SkillTargetSelection.onMapMouseDown();
            expect(listVisible()).toEqual([true, true]);
        }
        playerSkills.useSkillID(BASH);
        SkillList.toggle();
        expect([listVisible(), SkillList.isShown]).toEqual([[true, true], true]);
        SkillTargetSelection.hide();
    });

    test("a finger's target is used at once, but a ground skill waits for its cell", () => {
        Session.TouchTargeting = MouseState.intersect = true;
        EntityManager.setFocusEntity(stay.addUnit(OTHER));
        playerSkills.useSkillID(BASH);
        expect([listUses(), SkillTargetSelection.isShown]).toEqual([[[BASH, 4, OTHER]], false]);
        playerSkills.useSkill(skill(STORM, PLACE, 2));
        expect(SkillTargetSelection.onMapMouseDown(new MouseEvent('mousedown', { button: 2 }))).toBe(false);
        playerSkills.useSkill(skill(STORM, PLACE, 2));
        for (const step of [1, 1, -1]) SkillTargetSelection.setSkillLevelDelta(step);
        Object.assign(MouseState.world, { x: 22, y: 23 });
        SkillTargetSelection.onMapMouseDown();
        expect(stay.sent(CZ.USE_SKILL_TOGROUND3)).toMatchObject([{ selectedLevel: 1, xPos: 22, yPos: 23 }]);
    });
});

describe('the hotkey bar', () => {
    test('takes skills by mouse and by finger', async () => {
        await userEvent.dragAndDrop(row(BASH, '.icon'), slot(0));
        await input.touch('touchStart', centerOf(row(AID, '.icon')));
        await expect.poll(() => window._OBJ_DRAG_).toBeDefined();
        await input.touch('touchMove', centerOf(slot(1)));
        await input.touch('touchEnd');
        await expect.poll(() => amounts(0, 1)).toEqual(['4', '1']);
        KeyShortcuts.process(KeyState.F2);
        expect(listUses()).toEqual([[AID, 1, Session.AID]]);
    });

    test('moves within a row, copies between rows, and refuses other sources and rubbish', () => {
        fillBar(hotkey(BASH, 3), hotkey(BASH, 1));
        drop(2, 'SkillList', { SKID: BASH, level: 4, selectedLevel: 3 });
        drop(9, 'ShortCut', hotkey(BASH, 3));
        drop(3, 'Storage', { ITID: APPLE });
        drop(3, 'SkillList', { SKID: 'x', level: 1 });
        expect(listChanges()).toEqual([
            [0, 0, 0],
            [2, BASH, 3],
            [9, BASH, 3],
        ]);
        stay.addUnit(OTHER);
        KeyShortcuts.process(KeyState.F3);
        SkillTargetSelection.intersectEntityId(OTHER);
        expect(listUses()).toEqual([[BASH, 3, OTHER]]);
    });

    test('follows levels and amounts, and keeps the slot of a lost skill or item', () => {
        bag.setItems([{ index: 2, ITID: APPLE, type: 0, count: 7, IsIdentified: 1 }]);
        fillBar(hotkey(BASH, 3), hotkey(APPLE), hotkey(DART, 1), hotkey(65_000, 1));
        expect(amounts(0, 1, 2, 3)).toEqual(['3', '7', '', '']);
        bag.updateItem(2, 0);
        playerSkills.setSkills([skill(BASH, ENEMY, 5), skill(DART, ENEMY, 2)]);
        expect(amounts(0, 1, 2)).toEqual(['3', '', '1']);
        playerSkills.updateSkill(skill(BASH, ENEMY, 2));
        bag.setItems([{ index: 3, ITID: APPLE, type: 0, count: 1, IsIdentified: 1 }]);
        fire(slot(0), 'pointerenter');
        expect([amounts(0, 1), ShortCut.query('.shortcut-tooltip').textContent]).toEqual([['2', '1'], '[ F1 ] Bash']);
    });

    test('a cooldown stays after a redraw and a change of map, but leaves the slot together with its skill', async () => {
        const angle = () => !slot(0, '.cooldown-overlay').hidden && slot(0, '.cooldown-overlay').style.backgroundImage;
        const now = vi.spyOn(clock, 'now').mockReturnValue(1000);
        fillBar(hotkey(BASH, 3));
        stay.receive(ZC.SKILL_POSTDELAY, { SKID: BASH, DelayTM: 4000 });
        cooldowns.start(2000);
        playerSkills.updateSkill(skill(BASH, ENEMY, 2));
        ShortCut.remove();
        ShortCut.append();
        now.mockReturnValue(2000);
        await expect.poll(angle).toContain('90deg');
        fire(slot(0), 'pointerenter');
        await takeShot('skills-bar');
        drop(0, 'SkillList', { SKID: AID, level: 1 });
        expect(angle()).toContain('180deg');
        now.mockReturnValue(3000);
        await expect.poll(angle).toBe(false);
        now.mockRestore();
    });

    test('shows as many rows as the list fills, in turn', () => {
        hotkeys.setList(Array.from({ length: 27 }, () => hotkey()));
        const heights = [1, 2, 3, 4].map(() => KeyShortcuts.process(KeyState.F12) && ShortCut.ui?.height());
        expect(heights).toEqual([68, 102, 0, 34]);
    });
});

describe('the key editor', () => {
    const keyCell = (name: string) => ShortCutOption.query(`[data-button="${name}"]`);
    const keys = (...names: string[]) => names.map((name) => keyCell(name).textContent);

    test('swaps a key that is taken, triggers nothing meanwhile, and changes nothing before OK', async () => {
        fillBar(hotkey(AID, 1));
        ChatBox.append();
        ShortCutOption.append();
        for (const [name, pressed] of Object.entries({ F3_3: '{Alt>}e{/Alt}', F1_2: '{F1}', F1_3: '{Escape}' })) {
            keyCell(name).click();
            await userEvent.keyboard(pressed);
        }
        expect(keys('F3_3', 'Inventory', 'F1_1', 'F1_2', 'F1_3')).toEqual(['ALT + E', 'E', 'F2', 'F1', 'N/A']);
        const before = [stay.requests, SkillList.isShown, KeyShortcuts.match(KeyState.F1)?.cmd];
        expect(before).toEqual([[], true, 'EXECUTE0']);
        await takeShot('skills-keys', ShortCutOption);
        keyCell('F1_4').click();
        ShortCutOption.remove();
        expect(KeyShortcuts.process(KeyState.F4)).toBe(true);
        ShortCutOption.query('.ok').click();
        expect([KeyState.F1, KeyState.F3].map((key) => KeyShortcuts.match(key)?.cmd)).toEqual(['EXECUTE1', undefined]);
        ShortCutOption.query('.reset').click();
        expect([keys('F1_1'), ShortCutOption.queryAll('.changed').length]).toEqual([['F1'], 5]);
        ShortCutOption.query('.cancel').click();
        expect(keys('F1_1')).toEqual(['F2']);
    });

    test('shows the stored gamepad options, and stores a change at once', async () => {
        ControlsPreferences.joyQuick = 2;
        ShortCutOption.append();
        ShortCutOption.queryAll('.tabs button')[3].click();
        const slider = ShortCutOption.query<HTMLInputElement>('[name=joyDeadline]');
        slider.value = '0.3';
        fire(slider, 'change');
        expect(ShortCutOption.query<HTMLSelectElement>('[name=joyQuick]').value).toBe('2');
        expect(JSON.parse(localStorage.Controls).joyDeadline).toBe(0.3);
        await takeShot('skills-gamepad', ShortCutOption);
    });
});

describe("the web service's copy of the keys", () => {
    const load = async () => loadHotkeys();
    function serve(answer: () => Response) {
        Session.WebToken = 'token';
        const forms: FormData[] = [];
        vi.stubGlobal('fetch', async (_: string, { body }: { body: FormData }) => forms.push(body) && answer());
        return forms;
    }

    test('works at once, leaves a macro its key, and is not sent back unchanged', async () => {
        const SkillBar_1Tab = [null, { index: 0, key1: KeyState.P }, { index: 1, key1: 0 }, { index: 40, key1: 9 }];
        let stored = JSON.stringify({ data: { EmotionHotkey: [null, 0, 5], UserHotkey_V2: { SkillBar_1Tab } } });
        const forms = serve(() => new Response(stored));
        await load();
        expect([KeyState.P, KeyState.F2].map((key) => KeyShortcuts.match(key)?.cmd)).toEqual(['EXECUTE0', 'EXECUTE1']);
        expect(ShortCutControls.ShortCuts.Macro3?.cust).toMatchObject({ key: KeyState[3], alt: true, emotion: 5 });
        await saveHotkeys();
        expect([...forms[1].keys()]).toEqual(['AID', 'WorldName', 'AuthToken', 'data']);
        stored = String(forms[1].get('data'));
        expect(JSON.parse(stored).data.EmotionHotkey).toEqual([null, null, 5]);
        await load();
        void saveHotkeys();
        expect(forms).toHaveLength(3);
    });

    test('gets every change that the editor stores, also one back to the keys that were loaded', async () => {
        const stored = {
            data: { EmotionHotkey: [], UserHotkey_V2: { SkillBar_1Tab: [{ index: 0, key1: KeyState.P }] } },
        };
        const forms = serve(() => Response.json(stored));
        await load();
        await saveHotkeys(); // the service now has all keys
        ShortCutOption.append();
        for (const key of ['x', 'p']) {
            ShortCutOption.query('[data-button="F1_1"]').click();
            await userEvent.keyboard(key);
            ShortCutOption.query('.ok').click();
        }
        const sentKeys = () =>
            forms.slice(2).map((form) => JSON.parse(String(form.get('data'))).data.UserHotkey_V2.SkillBar_1Tab[0].key1);
        await expect.poll(sentKeys).toEqual([KeyState.X, KeyState.P]);
    });

    test('also gets a key that is changed while the last change is on its way', async () => {
        const answers: ((answer: Response) => void)[] = [];
        const forms = serve(() => new Promise<Response>((resolve) => answers.push(resolve)) as never);
        for (const key of [KeyState.X, KeyState.P]) {
            ShortCutControls.ShortCuts.F1_1!.cust = { key };
            void saveHotkeys();
        }
        answers[0](new Response(''));
        await expect
            .poll(() => forms.map((form) => /"key1":(\d+)/.exec(String(form.get('data')))?.[1]))
            .toEqual([String(KeyState.X), String(KeyState.P)]);
        answers[1](new Response(''));
    });

    test('gets at the next login what it could not be sent, instead of bringing back the older keys', async () => {
        const warn = vi.spyOn(console, 'warn').mockReturnValue();
        const older = () =>
            Response.json({ data: { UserHotkey_V2: { SkillBar_1Tab: [{ index: 0, key1: KeyState.P }] } } });
        serve(older);
        await load();
        serve(() => new Response('', { status: 503 }));
        ShortCutControls.ShortCuts.F1_1!.cust = { key: KeyState.X };
        await saveHotkeys();
        // Another account plays on this device meanwhile.
        const account = Session.AID;
        Session.AID = account + 4;
        serve(older);
        await load();
        Session.AID = account;
        const forms = serve(older);
        await load();
        expect(forms.map((form) => String(form.get('data')).includes(`"key1":${KeyState.X}`))).toEqual([true]);
        expect(KeyShortcuts.match(KeyState.X)?.cmd).toBe('EXECUTE0');
        expect(JSON.parse(localStorage.UnsentKeys).byAccount).not.toHaveProperty(`${account}@${Session.ServerName}`);
        warn.mockRestore();
    });

    test('brings nothing of one account to the next, however late it answers', async () => {
        const account = Session.AID;
        const keysOf = (key1: number) =>
            Response.json({ data: { UserHotkey_V2: { SkillBar_1Tab: [{ index: 0, key1 }] } } });
        const binding = () => ShortCutControls.ShortCuts.F1_1?.cust;
        serve(() => keysOf(KeyState.F1));
        await load();
        ShortCutControls.ShortCuts.F1_1!.cust = { key: KeyState.F5, alt: true };
        await load();
        expect(binding()).toEqual({ key: KeyState.F1, alt: true });

        let answerLate = (_: Response) => {};
        vi.stubGlobal('fetch', () => new Promise<Response>((resolve) => (answerLate = resolve)));
        const late = load();
        Session.AID = account + 1;
        serve(() => keysOf(KeyState.F1));
        await load();
        answerLate(keysOf(KeyState.F9));
        await late;
        expect(binding()).toEqual({ key: KeyState.F1 });

        Session.AID = account + 3;
        serve(() => Response.json({ Type: 1, data: {} }));
        await load();
        expect(binding()).toBe(false);
        Session.AID = account;
    });

    test('is not overwritten by a player who leaves before it has come', async () => {
        let answerLate = (_: Response) => {};
        Session.WebToken = 'token';
        const fetch = vi.fn(() => new Promise<Response>((resolve) => (answerLate = resolve)));
        vi.stubGlobal('fetch', fetch);
        const loading = load();
        void saveHotkeys();
        answerLate(Response.json({ data: { UserHotkey_V2: { SkillBar_1Tab: [{ index: 0, key1: KeyState.P }] } } }));
        await loading;
        expect(fetch).toHaveBeenCalledTimes(1);
        expect(KeyShortcuts.match(KeyState.P)?.cmd).toBe('EXECUTE0');
    });

    test('is not overwritten after it could not be loaded, until the player changes a key', async () => {
        const account = Session.AID;
        const warn = vi.spyOn(console, 'warn').mockReturnValue();
        Session.AID = account + 2;
        const forms = serve(() => new Response('', { status: 500 }));
        await load();
        void saveHotkeys();
        expect(forms).toHaveLength(1);
        ShortCutControls.ShortCuts.F1_1!.cust = { key: KeyState.F5, alt: true };
        void saveHotkeys();
        expect(forms).toHaveLength(2);

        Session.AID = account;
        serve(() => Response.json({ data: { UserHotkey_V2: { SkillBar_1Tab: [{ index: 0, key1: KeyState.F1 }] } } }));
        await load();
        expect(ShortCutControls.ShortCuts.F1_1?.cust).toEqual({ key: KeyState.F1 });
        warn.mockRestore();
    });

    test.each([
        ['no JSON', () => new Response('<html>')],
        [
            'keys that are none',
            () => Response.json({ data: { UserHotkey_V2: { SkillBar_1Tab: [{ index: 0, key1: {} }] } } }),
        ],
        ['a refusal', () => new Response('', { status: 500 })],
        ['no connection', () => Promise.reject(new TypeError('Failed to fetch')) as never],
    ])('changes nothing with %s', async (_, answer) => {
        const muted = (['warn', 'error'] as const).map((level) => vi.spyOn(console, level).mockReturnValue());
        const before = JSON.stringify(ShortCutControls.ShortCuts);
        serve(answer);
        await load();
        expect(JSON.stringify(ShortCutControls.ShortCuts)).toBe(before);
        for (const spy of muted) spy.mockRestore();
    });

    test('is no longer waited for after a time-out', async () => {
        const warn = vi.spyOn(console, 'warn').mockReturnValue();
        const limit = new AbortController();
        const timeout = vi.spyOn(AbortSignal, 'timeout').mockReturnValue(limit.signal);
        Session.WebToken = 'token';
        vi.stubGlobal('fetch', (_: string, { signal }: RequestInit) => {
            return new Promise((_, reject) => signal?.addEventListener('abort', reject));
        });
        const loading = load();
        limit.abort();
        await loading;
        expect([warn.mock.calls, KeyShortcuts.match(KeyState.F1)?.cmd]).toEqual([
            [['Hotkey load timed out']],
            'EXECUTE0',
        ]);
        for (const spy of [warn, timeout]) spy.mockRestore();
    });
});
