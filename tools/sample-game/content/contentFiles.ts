/*
 * Turns the lists of sample items and skills into the files a client reads: Lua and text tables,
 * window pictures, and sprites for the ground and the pointer. Each item or skill is a tuple that
 * is read by position, with optional extras at its end. Names tie the output together: an item's
 * name yields both its recipe key and its picture's file name, and a skill's key serves as its
 * constant in SKID and as its file name. The crafting files are appended at the end.
 */
import { ITEM_SPRITES, LUA_FOLDER, UNKNOWN_ITEM } from '../archiveFolders';
import { at, layers } from '../skin/painters/arrange';
import { iconButton } from '../skin/painters/controls';
import { icon } from '../skin/painters/icons';
import { label } from '../skin/painters/label';
import type { Painter } from '../skin/painters/Painter';
import { cell, panel, plate } from '../skin/painters/surfaces';
import { paintPicture, type SkinRow, skinFiles } from '../skin/skinFiles';
import { writeAct } from '../writers/writeAct';
import { writeSpr } from '../writers/writeSpr';
import { craftingFiles } from './craftingFiles';
import { type SampleItem, sampleItems } from './sampleItems';
import { type SampleSkill, sampleSkills } from './sampleSkills';

type NamedFile = readonly [name: string, bytes: Uint8Array];

const ICON_SIDE = 24;

const textFile = (name: string, text: string): NamedFile => [name, new TextEncoder().encode(text)];
/**
 * Gives one row per line with a comma after each; Lua accepts the comma after the last.
 */
const luaFile = (name: string, table: string, rows: readonly string[]) =>
    textFile(name, `${table} = {\n${rows.map((row) => `    ${row},\n`).join('')}}\n`);
/**
 * An array in a template string is joined with commas, so two lines become { "first","second" }.
 * JSON.stringify adds the quotes and escapes those inside.
 */
const luaLines = (text: string) => `{ ${text.split('\n').map((line) => JSON.stringify(line))} }`;

/** The key of an item in the recipes. In small letters, it is also the file name of its pictures. */
const toKey = (name: string) => name.replaceAll("'", '').replace(/\W+/g, '_');
/**
 * "Bread Knife" gives bread_knife. Apostrophes go first, so that "Miller's" becomes millers and
 * not miller_s. Two names that end up the same would share their pictures.
 */
const toResource = (name: string) => toKey(name).toLowerCase();

/** An icon for the windows, and a sprite of it that lies on the ground or hangs on the pointer. */
function iconFiles(resource: string, painter: Painter): NamedFile[] {
    // The one picture is in true colour, so no pixel refers to the palette, and a blank one fills
    // its place in the file.
    const trueColour = [paintPicture(ICON_SIDE, ICON_SIDE, painter)];
    const layer = { x: 0, y: -ICON_SIDE / 4, frame: 0, trueColour: true };
    return [
        ...skinFiles([[`item/${resource}.bmp`, ICON_SIDE, ICON_SIDE, painter]]),
        [`${ITEM_SPRITES}\\${resource}.spr`, writeSpr({ indexed: [], trueColour, palette: new Uint8Array(1024) })],
        [`${ITEM_SPRITES}\\${resource}.act`, writeAct({ actions: [{ frames: [{ layers: [layer] }] }] })],
    ];
}

const collectionRow = (resource: string, painter: Painter): SkinRow => [
    `collection/${resource}.bmp`,
    75,
    100,
    layers(cell(), at(6, 18, 63, 63, painter)),
];

/**
 * The description is skipped here, and the default {} covers items without extras.
 */
function filesOfItem([id, name, shape, tint, , { cardPrefix, book } = {}]: SampleItem): NamedFile[] {
    const [resource, painter] = [toResource(name), icon(shape, tint)];
    const pictures = [collectionRow(resource, painter)];
    if (cardPrefix) {
        // Laid out for 300 by 400: the picture of 220 leaves 40 on either side, and the name runs
        // across the full width below it.
        const card = layers(
            panel({ foot: 50 }),
            at(40, 60, 220, 220, painter),
            at(0, 350, 300, 48, label(name, { scale: 2 })),
        );
        pictures.push([`cardbmp/${resource}.bmp`, 300, 400, card]);
    }
    // A card's icon is a small sheet with the picture on it: 18 wide with 3 free on either side,
    // which fills the 24 of ICON_SIDE.
    const small = cardPrefix ? layers(at(3, 0, 18, 24, plate('paper')), at(4, 4, 16, 16, painter)) : painter;
    return [
        ...iconFiles(resource, small),
        ...skinFiles(pictures),
        ...(book ? [textFile(`data\\book\\${id}.txt`, book)] : []),
    ];
}

/**
 * Writes both states of an item, before and after it is identified. Without unknownAs they show
 * the same name and text. The resource name is the real one in both, so the picture does not
 * change.
 */
function describeItem([id, name, , , text, { slots = 0, view = 0, unknownAs } = {}]: SampleItem): string {
    const describe = (state: string, shownName: string, shownText: string) =>
        `${state}DisplayName = ${JSON.stringify(shownName)}, ${state}ResourceName = "${toResource(name)}", ` +
        `${state}DescriptionName = ${luaLines(shownText)}`;
    const unknown = describe('unidentified', unknownAs ?? name, unknownAs ? 'Nobody has looked at it closely.' : text);
    return `[${id}] = { ${unknown}, ${describe('identified', name, text)}, slotCount = ${slots}, ClassNum = ${view} }`;
}

function itemFiles(): NamedFile[] {
    const cards = sampleItems.filter((item) => item[5]?.cardPrefix);
    // Rows have the form id#value# and end in CR LF: a card 4001 with the value thistle_card would
    // give 4001#thistle_card#.
    const cardTable = (file: string, value: (card: SampleItem) => string | undefined) =>
        textFile(`data\\${file}.txt`, cards.map((card) => `${card[0]}#${value(card)}#\r\n`).join(''));
    // These keys are what the recipes name their items by, so renaming an item breaks the recipes
    // that mention it.
    const keys = sampleItems.map(([id, name]) => `["${toKey(name)}"] = ${id}`);
    const unknown = icon('package', 'sand');
    // The unknown item gets pictures but no row in the tables.
    return [
        luaFile('System\\itemInfo.lua', 'tbl', sampleItems.map(describeItem)),
        luaFile(`${LUA_FOLDER}\\ItemDBNameTbl.lub`, 'ItemDBNameTbl', keys),
        cardTable('num2cardillustnametable', ([, name]) => toResource(name)),
        cardTable('cardprefixnametable', (card) => card[5]?.cardPrefix),
        ...sampleItems.flatMap(filesOfItem),
        ...iconFiles(UNKNOWN_ITEM, unknown),
        ...skinFiles([collectionRow(UNKNOWN_ITEM, unknown)]),
    ];
}

function describeSkill([, key, name, , , , extras = {}]: SampleSkill): string {
    const { maxLevel = 1, sp = 0, range = 1, isByLevel = false, needs = {} } = extras;
    // Repeats one value for each level: 5 with maxLevel 3 gives { 5,5,5 }.
    const byLevel = (value: number) => `{ ${Array(maxLevel).fill(value)} }`;
    // Skills that must be learned first, each with its level. The keys have to exist in SKID, or
    // Lua finds nil there.
    const needed = Object.entries(needs).map(([other, level]) => `{ SKID.${other}, ${level} }`);
    return (
        `[SKID.${key}] = { "${key}"; SkillName = ${JSON.stringify(name)}, MaxLv = ${maxLevel}, ` +
        `SpAmount = ${byLevel(sp)}, bSeperateLv = ${isByLevel}, AttackRange = ${byLevel(range)}, ` +
        `_NeedSkillList = { ${needed} } }`
    );
}

function skillFiles(): NamedFile[] {
    const table = (file: string, name: string, rows: readonly string[]) =>
        luaFile(`${LUA_FOLDER}\\skillinfoz\\${file}.lub`, name, rows);
    const ids = sampleSkills.map(([id, key]) => `${key} = ${id}`);
    // The name becomes the first line of the description.
    const texts = sampleSkills.map(([, key, name, , , text]) => `[SKID.${key}] = ${luaLines(`${name}\n${text}`)}`);
    // Skills without a place are left out of the tree. The test is for undefined, so that place 0
    // still counts.
    const tree = sampleSkills.flatMap(([, key, , , , , { place } = {}]) =>
        place === undefined ? [] : [`[${place}] = SKID.${key}`],
    );
    // The later tables refer to SKID, so the skillid table has to be loaded before them. Skill
    // icons go through iconFiles too and share the item folders, so a skill's key must differ from
    // every item's resource name.
    return [
        table('skillid', 'SKID', ids),
        table('skilldescript', 'SKILL_DESCRIPT', texts),
        table('skillinfolist', 'SKILL_INFO_LIST', sampleSkills.map(describeSkill)),
        table('skilltreeview', 'SKILL_TREEVIEW_FOR_JOB', [`[JOBID.JT_NOVICE] = { ${tree} }`]),
        ...sampleSkills.flatMap(([, key, , shape, tint]) => iconFiles(key, iconButton(shape, tint))),
    ];
}

/** The tables, pictures and sprites of the items and skills. */
export const contentFiles = (): NamedFile[] => [...itemFiles(), ...skillFiles(), ...craftingFiles()];
