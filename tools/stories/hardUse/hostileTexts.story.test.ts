import { expect } from 'vitest';
import { PACKETVER } from '../../../src/core/state/PACKETVER';
import { packet } from '../../practice-server/PacketWriter';
import { DEFAULT_SETTINGS, PORTS } from '../../practice-server/settings';
import { fighters } from '../../practice-server/subjects/companions/fighters';
import { START_CELL } from '../../practice-server/world/maps';
import type { Stage } from '../helper/Stage';
import { story } from '../helper/story';
import type { Visitor } from '../helper/Visitor';
import { type Chance, createChance } from './createChance';
import {
    ENDS_THE_STAY,
    type Filler,
    forgePacket,
    type Kind,
    MOVES_THE_PLAYER,
    packCells,
    UNIT_FIELD,
} from './forgePacket';
import { IS_LONG, SEED } from './runSize';
import { DUE_COMPLAINTS, Target } from './Target';
import { watchMarkup } from './watchMarkup';

const NAME_BYTES = 24;
const SHORTEST_BYTES = 14;
const SHAPES_TRIED = 40;

const FORGED_WEAPON = 0xff;

/** Texts that the client never shows. They are sent like the others. */
const NEVER_SHOWN = [
    / (imageName|fileName|Bgm)$/, // names of files
    /(GROUP|MAPINFO).* mapName$| skillName$/, // the game's own tables give the name that is shown
    /ADD_MEMBER_TO_GROUP.* groupName$|DELETE_MEMBER_FROM_GROUP|ROLE_CHANGE|FRIENDS_STATE|UPDATE_GDID/, // only kept or compared
    /MAIL_RECEIVE /, // the mailbox asks for its list instead
    /LOGIN3 (lastLoginTime|webAuthToken|serverAddress)|LOGIN_USA|BAN_GUILD account|BOSS_INFO|AGIT_INFO/, // not used
    /SKILL_ENTRY\d msg|STORE_\w+_ITEMLIST\d Name|REQNAMEALL3 Title/, // not used either
];

type Reveal = (visitor: Visitor, unitId: number) => unknown;

const openWindow =
    (name: string): Reveal =>
    (visitor) =>
        visitor.read(({ UIManager }, wanted) => UIManager.getComponent(wanted).show(), name);

/** Actions that show a packet's texts, for packets that don't do so themselves. */
const REVEALS: readonly (readonly [RegExp, Reveal])[] = [
    [/CLANINFO/, openWindow('Clan')],
    [/PROPERTY_PET/, openWindow('PetInformations')], // on a phone it doesn't open by itself
    [/PROPERTY_HOMUN/, openWindow('HomunInformations')],
    [/MER_(INIT|PROPERTY)/, openWindow('MercenaryInformations')],
    [/MAIL_REQ_GET_LIST/, openWindow('Mail')],
    [
        /WODEX_LIST/,
        ({ page }) => page.getByText('Letters', { exact: true }).evaluate((tab: HTMLElement) => tab.click()),
    ],
    [/ITEMLIST_SET/, ({ player }) => player.send(packet(0x00f8, 2), packet(0x00f2, 6).u16(0).u16(1))], // closes and opens the storage
    [/BYGID/, ({ player }, id) => player.give(1201, 1, { cards: [FORGED_WEAPON, 0, id & 0xffff, id >>> 16] })],
    [
        /(NOTIFY_\w+|ASSISTANT_)ENTRY/,
        (visitor, id) =>
            visitor.read(({ EntityManager }, GID) => {
                const unit = EntityManager.get(GID);
                if (!unit) return;
                unit.display.fakename = ''; // removes a name from an earlier answer, which would be shown instead
                unit.display.refresh(unit);
            }, id),
    ],
];

const isNeverShown = (subject: string) => NEVER_SHOWN.some((known) => known.test(subject));

/**
 * The meaning of each text, by its index. The index is also the mark by which the page reports that it has shown the
 * text.
 */
const subjects: string[] = [];
const markAt = (place: number) => `q${place.toString(36).padStart(2, '0')}`;

/**
 * Returns the longest hostile text that fits into a field. The longer ones also break out of an attribute and out of a
 * link.
 */
function hostileText(subject: string, bytes = NAME_BYTES): string {
    if (!subjects.includes(subject)) subjects.push(subject);
    const mark = markAt(subjects.indexOf(subject));
    const image = `<img src=x onerror=${mark}>`;
    const forms = [`"'>${image} <ITEM>${image}<INFO>501</INFO></ITEM>`, `"'>${image}`, image];
    return forms.find(({ length }) => length < bytes) ?? `<img src=${mark}>`;
}

/**
 * Creates packets of several shapes and takes the first with the most kinds of text. All other fields get the same
 * number.
 */
function forgeTexts(
    kind: Kind,
    chance: Chance,
    number: number,
    unitId: number,
    isShort = false,
): Uint8Array | undefined {
    let best: { bytes?: Uint8Array; texts: number } = { texts: 0 };
    for (let tried = 0; tried < SHAPES_TRIED; tried++) {
        const texts = new Set<string>();
        const fill: Filler = ({ type, name, size }) => {
            if (type === 'cell') return packCells(START_CELL);
            if (type === 'move') return packCells(START_CELL, START_CELL);
            if (type === 'text') {
                if (size < SHORTEST_BYTES) return '';
                texts.add(name).add(`${name} ${size >= NAME_BYTES}`);
                return hostileText(`${kind.name} ${name}`, isShort ? SHORTEST_BYTES : size);
            }
            if (!name || /count|len/i.test(name)) return undefined;
            if (/ITID|item_?id/i.test(name)) return 501;
            return UNIT_FIELD.test(name) ? unitId : number;
        };
        const bytes = forgePacket(kind, chance, fill);
        if (bytes && texts.size > best.texts) best = { bytes, texts: texts.size };
    }
    return best.bytes;
}

const look = (visitor: Visitor) => visitor.page.evaluate(() => lookAround());

async function listUnseen(visitor: Visitor): Promise<string[]> {
    const seen = await look(visitor);
    return subjects.filter((subject, place) => !seen.includes(markAt(place)) && !isNeverShown(subject));
}

/** Makes the account server send each of its answers that contains a text. */
async function tryLogins(visitor: Visitor, answers: Buffer[], chance: Chance): Promise<void> {
    const { page } = visitor;
    for (const kind of await new Target(visitor).watchHandlers()) {
        const answer = kind.name.startsWith('AC.') && forgeTexts(kind, chance, /TAREN/.test(kind.name) ? 101 : 6, 1);
        if (!answer) continue;
        answers.push(Buffer.from(answer));
        await visitor.logIn('player', 'meadow');
        const wayBack = page.locator('#WinMSG .btn, #WinList .cancel').filter({ visible: true });
        await wayBack.waitFor();
        await look(visitor);
        await visitor.press(wayBack);
    }
}

/** The item shop takes the names of its goods from the web site. */
async function tryCatalogue(visitor: Visitor): Promise<void> {
    const { page } = visitor;
    const name = hostileText('the catalogue', Infinity);
    await page.route('**/mobile-catalog', (route) => route.fulfill({ json: { products: [{ item_id: 501, name }] } }));
    await visitor.press('#hvl-menu-toggle');
    await visitor.press(page.getByRole('button', { name: 'Item Shop', exact: true }));
    await visitor.press(page.locator('.hvl-shop-card', { hasText: name }).locator('button'));
    await look(visitor);
    await visitor.press('.hvl-item-shop .touch-close');
}

async function tryMapPackets(stage: Stage, visitor: Visitor, chance: Chance): Promise<void> {
    const { player } = visitor;
    const target = new Target(visitor);
    const other = stage.world.spawn({ name: 'Stranger', cell: [45, 45] });
    const kinds = (await target.watchHandlers()).filter(
        ({ name, length }) => length !== 0 && !ENDS_THE_STAY.test(name) && !MOVES_THE_PLAYER.test(name),
    );
    const withTexts = kinds.filter((kind) => forgeTexts(kind, chance, 0, 0));
    const byName = (name: string) => withTexts.find((kind) => kind.name === name) ?? expect.unreachable(name);

    stage.world.use(fighters).callHomunculus(player);
    // The guild and the party are only shown to members.
    await target.feed(
        ['ZC.UPDATE_GDID', 'ZC.GROUP_LIST3'].flatMap((name) => forgeTexts(byName(name), chance, 1, player.id) ?? []),
    );
    await visitor.read(({ BasicInfo }) => {
        for (const key of ['guild', 'party', 'quest', 'mail'] as const) BasicInfo.getUI()?.openMenuTarget(key);
    });
    await visitor.read(({ openMobileChat }) => openMobileChat(true));
    // Results, types and flags decide whether a text is used, so other values follow until it has been seen.
    const variants = [
        { number: 0, id: other.id },
        { number: 1, id: other.id },
        { number: 0, id: other.id, isShort: true }, // short texts, for lists that cut long ones
        { number: 0, id: player.id },
        { number: 1, id: player.id },
        { number: 2, id: other.id },
        { number: 3, id: other.id },
    ];
    let waiting = withTexts;
    for (const { number, id, isShort } of variants) {
        for (const kind of waiting) {
            const bytes = forgeTexts(kind, chance, number, id, isShort) ?? expect.unreachable(kind.name);
            target.send([bytes]);
            const reveal = REVEALS.find(([names]) => names.test(kind.name))?.[1];
            if (!reveal) continue;
            await target.feed([]);
            await reveal(visitor, id);
            target.send([bytes]); // sent twice, because a window may empty itself when it opens
        }
        await target.feed([]);
        await target.untilDrawn();
        const unseen = await listUnseen(visitor);
        if (!IS_LONG) waiting = waiting.filter(({ name }) => unseen.some((subject) => subject.startsWith(`${name} `)));
    }
    for (const reply of ['[Redeem]', 'Semi-Auto target:', 'Auto-Battle target:', 'HVLShop|']) {
        player.tell(`${reply} ${hostileText(reply)}`);
    }
    await target.feed([]);
    await visitor.read(({ openMobileChat }) => openMobileChat(true));
    await target.untilDrawn();
}

const [account] = DEFAULT_SETTINGS.accounts;
const OWN_NAME = hostileText('the own name');

for (const screen of IS_LONG ? (['desktop', 'tallPhone'] as const) : (['desktop'] as const)) {
    story(
        `no text of a server or a player becomes markup (${screen})`,
        async (stage) => {
            PACKETVER.value = DEFAULT_SETTINGS.clientDate;
            const chance = createChance(SEED);
            const visitor = await stage.visit({ screen, config: { skipServerList: false } });
            const { page } = visitor;
            const answers: Buffer[] = [];
            stage.tolerate(...DUE_COMPLAINTS);
            await page.addInitScript(watchMarkup);
            await page.routeWebSocket(new RegExp(`:${PORTS.account}$`), (socket) => {
                const answer = answers.pop();
                if (answer) socket.onMessage(() => socket.send(answer));
                else socket.connectToServer();
            });
            // An element that is never put into the page asks for its picture all the same.
            const asked: string[] = [];
            page.on('request', (request) => /\/(x|q\w\w)$/.test(request.url()) && asked.push(request.url()));
            await page.reload();

            await Promise.all([visitor.pressPlay(), visitor.press('#WinList .ok')]); // the list of servers opens first
            await tryLogins(visitor, answers, chance);
            await visitor.logIn(account.user, account.password);
            await visitor.press('#WinList .ok');
            await page.locator('.wo-character-row', { hasText: OWN_NAME }).waitFor();
            await look(visitor);
            await visitor.enterAs(stage.world.player(OWN_NAME));
            await tryCatalogue(visitor);
            await tryMapPackets(stage, visitor, chance);

            await visitor.shoot(`hostile-texts-${screen}`);
            expect(await listUnseen(visitor), 'texts that did not show as text').toEqual([]);
            expect(asked).toEqual([]);
            if (IS_LONG) console.log(`${(await look(visitor)).length} of ${subjects.length} texts were seen`);
        },
        { accounts: [{ ...account, characters: [{ name: OWN_NAME }] }], report: () => {} },
    );
}
