import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { writeBmp } from '../../../../tools/sample-game/writers/writeBmp';
import { gifFixture } from '../../../../tools/testing/gifFixture';
import { useHandlers } from '../../../../tools/testing/useHandlers';
import { setScreen, takeShot } from '../../../../tools/testing/useSampleGame';
import { ImageLoader } from '../../../core/images/ImageLoader';
import { ConfigStore } from '../../../core/state/ConfigStore';
import { Session } from '../../../core/state/Session';
import { PACKET } from '../../../network/packets/PACKET';
import { guild } from '../../../player/company/guild';
import { ContextMenu } from '../../../ui/boxes/ContextMenu/ContextMenu';
import { UIManager } from '../../../ui/window/UIManager';
import { Figure } from '../../../windows/kit/Figure';
import { Guild } from '../../../windows/social/Guild/Guild';
import { MemberAvatar } from '../../../windows/social/Guild/MemberAvatar';
import { GuildCompanion } from '../../../windows/social/GuildCompanion/GuildCompanion';
import { packEmblem } from './emblemStream';
import { GuildEngine } from './GuildEngine';

const { CZ, ZC } = PACKET;
const stay = useHandlers([GuildEngine], { sprites: true });

const HOSTILE = '<img src=x onerror=a()>';
const LOOK = { HeadType: 1, HeadPalette: 0, Sex: 1, Job: 0, Level: 12, MemberExp: 50, LastLogin: 1e9, Memo: '' };
const TITLES = ['Chief', 'Elder', HOSTILE].map((posName, positionID) => ({ positionID, posName }));
const bitmap = writeBmp({ width: 24, height: 24, data: new Uint8Array(24 * 24 * 4).fill(200) });

const textsOf = (selector: string) => Guild.queryAll(selector).map(({ textContent }) => textContent);
const openTab = (name: string) => Guild.query(`.tabs .${name}`).click();

function listMembers(): void {
    const memberInfo = [
        { ...LOOK, AID: 7, GID: 8, CharName: HOSTILE, CurrentState: 0, GPositionID: 2 },
        { ...LOOK, AID: Session.AID, GID: Session.GID, CharName: 'Rowan', CurrentState: 1, GPositionID: 0 },
    ];
    stay.receive(ZC.MEMBERMGR_INFO3, { memberInfo });
}

function join(isMaster: number): void {
    stay.receive(ZC.UPDATE_GDID2, { GDID: 5, isMaster, right: isMaster * 17, GName: 'Vale' });
    stay.receive(ZC.POSITION_ID_NAME_INFO, { memberList: TITLES });
    listMembers();
    Guild.show();
}

beforeEach(async () => {
    await setScreen(640, 480);
    Object.assign(Session, { hasGuild: false, guildName: '', ServerName: 'One', WebToken: undefined });
});

afterEach(() => {
    vi.unstubAllGlobals();
    ConfigStore.set('guild', undefined);
});

test('a guild is founded by its trimmed name, and disbanded by that name only', async () => {
    Guild.toggle();
    GuildCompanion.query('.btn_create').click();
    await userEvent.keyboard(' Vale ');
    await takeShot('guild-create');
    await userEvent.keyboard('{Enter}');
    expect(stay.requests).toMatchObject([{ GName: 'Vale' }]);
    join(1);
    GuildCompanion.openDisband();
    await userEvent.keyboard('vale{Enter}');
    await userEvent.click(page.getByText('not the name').element().closest('#win_popup')!.querySelector('.btn')!);
    await userEvent.keyboard('Vale{Enter}{Enter}');
    expect(stay.sent(CZ.REQ_DISORGANIZE_GUILD)).toMatchObject([{ key: 'Vale' }]);
    stay.receive(ZC.ACK_DISORGANIZE_GUILD_RESULT);
    expect([Session.hasGuild, Guild.isShown, GuildCompanion.isShown]).toEqual([false, false, false]);
});

test("a member reads the tabs that the server allows, as text, until the member's own departure", async () => {
    ConfigStore.set('guild', {
        showTendency: true,
        showTaxPoint: true,
        showLastLogin: true,
        memberListSort: 'checkbox',
    });
    GuildEngine.requestGuildSkills();
    expect(stay.requests).toEqual([]);
    join(0);
    stay.receive(ZC.GUILD_INFO4, { GDID: 5, guildname: HOSTILE, level: 50, exp: 9, honor: 40 });
    stay.receive(ZC.ADD_RELATED_GUILD, { Info: { GDID: 6, relation: 2, guildname: HOSTILE } });
    stay.receive(ZC.GUILD_NOTICE, { subject: HOSTILE, notice: HOSTILE });
    await takeShot('guild-info', Guild);
    expect(textsOf('[data-value=exp], .hostile_list, .reading .body')).toEqual(['0', HOSTILE, HOSTILE]);
    openTab('members');
    await takeShot('guild-members', Guild);
    expect(textsOf('.member .name .value')).toEqual(['Rowan', HOSTILE]);
    expect(Guild.queryAll('img, select')).toEqual([]);
    Guild.query('.member').dispatchEvent(new MouseEvent('contextmenu'));
    expect(ContextMenu.query('.menu').textContent).toBe('Show detailsLeave the guild');

    openTab('notice');
    stay.receive(ZC.ACK_GUILD_MENUINTERFACE, { guildMemuFlag: 5 });
    openTab('positions');
    expect(Guild.activeTab).toBe('info');
    expect(stay.sent(CZ.REQ_GUILD_MENU).map(({ Type }) => Type)).toEqual([3, 0, 1, 0]);

    stay.receive(ZC.NOTIFY_POSITION_TO_GUILDM, { AID: 7, xPos: 5, yPos: 5 });
    expect([...guild.places.entries.keys()]).toEqual([7]);
    stay.receive(ZC.ACK_BAN_GUILD_DELNAME, { GID: 8 });
    expect([stay.texts.at(-2), Session.hasGuild]).toEqual([`${HOSTILE} was expelled from the guild.`, true]);
    expect([...guild.places.entries.keys()]).toEqual([]);
    stay.receive(ZC.ACK_LEAVE_GUILD_DELNAME, { GID: Session.GID });
    expect([Session.hasGuild, stay.player.GUID, textsOf('.member')]).toEqual([false, 0, []]);
});

test('the mark of a member who leaves is taken off the map, though only the name is known', () => {
    join(0);
    for (const AID of [7, 9]) stay.receive(ZC.NOTIFY_POSITION_TO_GUILDM, { AID, xPos: 5, yPos: 5 });
    guild.clear();
    Session.hasGuild = true;
    for (const AID of [7, 9]) stay.receive(ZC.NOTIFY_POSITION_TO_GUILDM, { AID, xPos: 5, yPos: 5 });
    stay.requests = [];
    stay.receive(ZC.ACK_LEAVE_GUILD, { charName: 'Wren' });
    expect(stay.sent(CZ.REQ_GUILD_MENU)).toMatchObject([{ Type: 1 }]);
    listMembers();
    expect([...guild.places.entries.keys()]).toEqual([7]);
});

test("a member's picture shows the top of the head, also when the body's sprite has loaded", async () => {
    const figure = new Figure();
    figure.setLook({ sex: LOOK.Sex, job: LOOK.Job, head: LOOK.HeadType });
    const { body, head } = figure.entity.files;
    await expect.poll(() => body.spr && head.spr).toBeTruthy();
    const avatar = new MemberAvatar();
    const countTopPixels = () => {
        avatar.paint({ ...LOOK, AID: 7, GID: 8, CharName: 'Hazel', CurrentState: 1, GPositionID: 0 });
        const { data } = avatar.canvas.getContext('2d')!.getImageData(0, 0, 30, 1);
        return data.filter((alpha, at) => at % 4 === 3 && alpha > 0).length;
    };
    await expect.poll(countTopPixels).toBeGreaterThan(0);
    // The top of a head is narrow. If the head were cut off there, its top row would be wide.
    expect(countTopPixels()).toBeLessThan(15);
});

test("the master's grades wait for OK, and edited positions outlast a new list and a warp", async () => {
    join(1);
    openTab('members');
    const getList = () => Guild.query<HTMLSelectElement>('select:enabled');
    await userEvent.selectOptions(getList(), '0');
    expect(getList().value).toBe('2');
    await userEvent.selectOptions(getList(), '1');
    // Members are reordered when one logs in. The open list must not move under the finger.
    const list = getList();
    list.focus();
    for (const status of [1, 0]) stay.receive(ZC.UPDATE_CHARSTAT, { AID: 7, GID: 8, status });
    stay.receive(ZC.UPDATE_CHARSTAT, { AID: Session.AID, GID: Session.GID, status: 0 });
    expect([Guild.getRoot()?.activeElement, list.value]).toEqual([list, '1']);
    await takeShot('guild-grades', Guild);
    const told = stay.texts.length;
    listMembers();
    expect([getList().value, stay.texts.length - told]).toEqual(['2', 1]);
    await userEvent.selectOptions(getList(), '1');
    await userEvent.click(Guild.query('.btn_ok'));
    expect(stay.sent(CZ.REQ_CHANGE_MEMBERPOS)).toMatchObject([{ memberInfo: [{ AID: 7, GID: 8, positionID: 1 }] }]);

    openTab('positions');
    expect(Guild.queryAll('td.tax input'), 'nothing can be entered before the rights are known').toEqual([]);
    const memberInfo = TITLES.map(({ positionID }) => ({ positionID, right: 1, ranking: 0, payRate: 0 }));
    stay.receive(ZC.POSITION_INFO, { memberInfo });
    await userEvent.click(Guild.query('td.punish .checkbox'));
    await userEvent.fill(Guild.query('td.tax input'), '75');
    stay.receive(ZC.POSITION_INFO, { memberInfo });
    UIManager.removeComponents({ isWarp: true });
    await takeShot('guild-positions', Guild);
    await userEvent.click(Guild.query('.btn_ok'));
    const [{ memberList }] = stay.sent(CZ.REG_CHANGE_GUILD_POSITIONINFO);
    expect(memberList).toMatchObject([{ positionID: 0, right: 17, payRate: 75, posName: 'Chief' }]);
    stay.receive(ZC.ACK_CHANGE_GUILD_POSITIONINFO, { memberList: [{ ...memberList[0], payRate: 30 }] });
    expect(stay.texts.at(-1)).toBe('Dues go no higher than 30%.');
});

test('a new guild master can raise skills and edit the notice', async () => {
    join(0);
    const skill = { type: 0, spcost: 0, attackRange: 0, skillName: '', upgradable: 1 };
    const skillList = [10000, 10004].map((SKID, level) => ({ ...skill, SKID, level }));
    stay.receive(ZC.GUILD_SKILLINFO, { skillPoint: 2, skillList });
    stay.receive(ZC.GUILD_NOTICE, { subject: 'Supper', notice: 'At the mill' });
    expect(Guild.queryAll('.levelup:not([hidden])')).toHaveLength(0);
    join(1);
    openTab('skills');
    await userEvent.click(Guild.query('.id10004 .name'));
    await takeShot('guild-skills', Guild);
    expect(Guild.queryAll('.levelup:not([hidden])')).toHaveLength(2);
    openTab('notice');
    await userEvent.type(Guild.query('textarea'), '!');
    await takeShot('guild-notice', Guild);
    await userEvent.click(Guild.query('.btn_ok'));
    expect(stay.sent(CZ.GUILD_NOTICE)).toMatchObject([{ GDID: 5, subject: 'Supper', notice: 'At the mill!' }]);
    stay.receive(ZC.GUILD_NOTICE, { subject: 'Supper', notice: 'At the inn' });
    expect([Guild.query<HTMLTextAreaElement>('textarea').value, Guild.query('.btn_ok').hidden]).toEqual([
        'At the inn',
        true,
    ]);
});

test('a notice that was typed but not sent is offered for sending, and gone after the window was closed', async () => {
    join(1);
    stay.receive(ZC.GUILD_NOTICE, { subject: 'Supper', notice: 'At the mill' });
    openTab('notice');
    await userEvent.type(Guild.query('textarea'), '!');
    openTab('info');
    openTab('notice');
    stay.receive(ZC.GUILD_NOTICE, { subject: 'Supper', notice: 'At the mill' });
    const read = () => [Guild.query<HTMLTextAreaElement>('textarea').value, Guild.query('.btn_ok').hidden];
    expect(read()).toEqual(['At the mill!', false]);
    Guild.hide();
    Guild.show();
    expect(read()).toEqual(['At the mill', true]);
});

test('an emblem is fetched once for each server and version, and again after a failure', async () => {
    const answers: ((answer: Response) => void)[] = [];
    const { fetch } = globalThis;
    vi.stubGlobal('fetch', (address: string, options: RequestInit) =>
        address === '/emblem/download' ? new Promise((answer) => answers.push(answer)) : fetch(address, options),
    );
    const warn = vi.spyOn(console, 'warn').mockReturnValue();
    Session.WebToken = 'token';
    const unit = stay.addUnit(9, { GUID: 40 });
    const notice = (emblemVersion: number) => stay.receive(ZC.CHANGE_GUILD3, { GDID: 40, emblemVersion });
    notice(3);
    notice(3);
    expect(answers).toHaveLength(1);
    answers[0](new Response('no picture'));
    await expect.poll(() => warn.mock.lastCall?.[0]).toBe('Error processing guild emblem:');
    warn.mockRestore();
    notice(3);
    answers[1](new Response(bitmap));
    await expect.poll(() => unit.display.emblem).toBeInstanceOf(Image);

    const callback = vi.fn();
    GuildEngine.requestGuildEmblem(40, 2, callback);
    expect([answers.length, callback.mock.calls.length]).toEqual([2, 1]);
    Session.ServerName = 'Two';
    notice(3);
    expect(answers).toHaveLength(3);
});

test('an emblem that was lost on its way is fetched again, once for all who wait, and a refused one is not', async () => {
    const warn = vi.spyOn(console, 'warn').mockReturnValue();
    const answers = [
        () => Promise.reject(new TypeError('Failed to fetch')),
        () => Promise.resolve(new Response(bitmap)),
        () => Promise.resolve(new Response('', { status: 404 })),
    ];
    const fetch = vi.fn(() => answers.shift()!());
    vi.stubGlobal('fetch', fetch);
    Session.WebToken = 'token';
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const heard: string[] = [];
    for (const name of ['one', 'other']) GuildEngine.requestGuildEmblem(42, 1, () => heard.push(name));
    await vi.waitFor(() => expect(warn).toHaveBeenCalledTimes(1));
    vi.advanceTimersByTime(3000);
    vi.useRealTimers();
    await expect.poll(() => heard).toEqual(['one', 'other']);

    GuildEngine.requestGuildEmblem(43, 1, () => heard.push('refused'));
    await expect.poll(() => warn.mock.calls.length).toBe(2);
    expect([fetch.mock.calls.length, heard.length]).toEqual([3, 2]);
    warn.mockRestore();
});

test("the map server's emblem is shown, and a damaged one changes nothing", async () => {
    join(0);
    stay.receive(ZC.GUILD_EMBLEM_IMG, { GDID: 5, emblemVersion: 1, img: packEmblem(bitmap) });
    stay.receive(ZC.GUILD_EMBLEM_IMG, { GDID: 5, emblemVersion: 2, img: bitmap });
    await expect.poll(() => Guild.query('.emblem_container').style.backgroundImage).toContain('data:image/png');
    expect(stay.player.display.emblem).toBeInstanceOf(Image);
});

test('a few bytes that claim a huge picture are no emblem', async () => {
    const warn = vi.spyOn(console, 'warn').mockReturnValue();
    const load = vi.spyOn(ImageLoader, 'load');
    const claim = bitmap.slice(0, 64);
    for (const at of [18, 22]) new DataView(claim.buffer).setInt32(at, 4096, true);
    stay.receive(ZC.GUILD_EMBLEM_IMG, { GDID: 6, emblemVersion: 1, img: packEmblem(claim) });
    await expect.poll(() => warn.mock.lastCall?.[0]).toContain('The emblem of guild 6 is damaged');
    expect(load).not.toHaveBeenCalled();
    for (const spy of [warn, load]) spy.mockRestore();
});

test('an emblem service that does not answer is only logged, and an animated emblem comes with its frames', async () => {
    const timeUp = new AbortController();
    const timeout = vi.spyOn(AbortSignal, 'timeout').mockReturnValueOnce(timeUp.signal);
    const warn = vi.spyOn(console, 'warn').mockReturnValue();
    vi.stubGlobal(
        'fetch',
        (_address: string, { signal }: RequestInit) =>
            new Promise((_, fail) => signal?.addEventListener('abort', fail)),
    );
    Session.WebToken = 'token';
    const fetchEmblem = () =>
        new Promise((done) =>
            GuildEngine.requestGuildEmblem(
                41,
                1,
                (_, sheet) => done(sheet),
                () => done('failed'),
            ),
        );
    const waiting = fetchEmblem();
    timeUp.abort();
    expect([await waiting, warn.mock.calls, stay.texts]).toEqual(['failed', [['Emblem download timed out']], []]);
    for (const spy of [timeout, warn]) spy.mockRestore();

    const headers = { 'Content-Type': 'image/gif' };
    vi.stubGlobal('fetch', async () => new Response(gifFixture(24, 24, [{}, {}]), { headers }));
    expect(await fetchEmblem()).toMatchObject({ frameCount: 2 });
});

test('an alliance is offered, made and ended', () => {
    join(1);
    stay.receive(ZC.REQ_ALLY_GUILD, { otherAID: 7, guildName: HOSTILE });
    const prompt = document.querySelector('#WinPrompt')!.shadowRoot!;
    expect(prompt.querySelector('img')).toBeNull();
    prompt.querySelector<HTMLElement>('.btn')!.click();
    expect(stay.sent(CZ.ALLY_GUILD)).toMatchObject([{ otherAID: 7, answer: 1 }]);
    stay.receive(ZC.MYGUILD_BASIC_INFO, { relatedGuildList: [{ GDID: 6, relation: 0, guildName: HOSTILE }] });
    expect(textsOf('.ally_list .relation')).toEqual([HOSTILE]);
    Guild.query('.relation').dispatchEvent(new MouseEvent('contextmenu'));
    ContextMenu.query('.menu > *').dispatchEvent(new MouseEvent('click', { bubbles: true }));
    expect(stay.sent(CZ.REQ_DELETE_RELATED_GUILD)).toMatchObject([{ OpponentGDID: 6, Relation: 0 }]);
    stay.receive(ZC.DELETE_RELATED_GUILD, { OpponentGDID: 6, Relation: 0 });
    expect(textsOf('.relation')).toEqual([]);
});
