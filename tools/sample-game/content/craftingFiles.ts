/*
 * Supplies the crafting recipes as ready Lua text, and the book reader's buttons as sprites
 * painted on the spot. The recipes repeat item keys and ids that the item tables define, so both
 * must be changed together.
 */
import { LUA_FOLDER } from '../archiveFolders';
import { icon } from '../skin/painters/icons';
import { paintPicture } from '../skin/skinFiles';
import { writeSpr } from '../writers/writeSpr';

type NamedFile = readonly [name: string, bytes: Uint8Array];

/**
 * The reform turns a Bread_Knife into a Carving_Knife and raises its refine level by one, so +3
 * becomes +4; ReformItemList points to it by its index 1. A source item is listed as key, count
 * and id: { "apple", 2, 512 } asks for two apples. The strings for the player state the same
 * counts and limits again, and nothing keeps them in step with the numbers.
 */
const RECIPES: Readonly<Record<string, string>> = {
    'ItemReform\\ItemReformSystem.lub': `
ReformInfo = {
    [1] = {
        BaseItem = "Bread_Knife", ResultItem = "Carving_Knife", Material = { Thistle_Down = 2, Apple = 1 },
        NeedRefineMin = 0, NeedRefineMax = 10, NeedOptionNumMin = 0, IsEmptySocket = false, ChangeRefineValue = 1,
        PreserveSocketItem = false, PreserveGrade = true,
        InformationString = { "^0000ffGround to a finer edge^000000", "Gains one refine level.", "Cards are lost." },
    },
}
ReformItemList = { Whetstone = { 1 } }`,
    'datainfo\\lapineddukddakbox.lub': `
tblLapineDdukddakBox = { sources = { Berry_Press = {
    ItemID = 23102, NeedCount = 2, NeedRefineMin = 0, NeedRefineMax = 0,
    SourceItems = { { "apple", 2, 512 }, { "thistle_down", 3, 909 } },
    NeedSource_String = "2 Apples and 3 Thistle Down",
} } }`,
    'datainfo\\lapineupgradebox.lub': `
tblLapineUpgradeBox = { targets = { Polishing_Kit = {
    ItemID = 23103, NeedCount = 1, NeedRefineMin = 0, NeedRefineMax = 9, NeedOptionNumMin = 0,
    NotSocketEnchantItem = true, TargetItems = { { "Bread_Knife", 1201 }, { "Carving_Knife", 1204 } },
    NeedSource_String = "A knife of +9 or less",
} } }`,
};

/**
 * Each escape stands for one byte of the file name, held in one character. Typing the Korean
 * letters instead would make a different name.
 */
const READER_ICONS = [
    ['\xC3\xA5\xB4\xDD\xB1\xE2', 'book-x', 'wood'], // 책닫기
    ['\xC3\xA5\xB0\xA5\xC7\xC7', 'bookmark', 'red'], // 책갈피
    ['\xC3\xA5\xBF\xDE\xC2\xCA', 'arrow-big-left', 'teal'], // 책왼쪽
    ['\xC3\xA5\xBF\xC0\xB8\xA5\xC2\xCA', 'arrow-big-right', 'teal'], // 책오른쪽
] as const;

/** A reform, a synthesis and an upgrade, and the icons of the book reader. */
export const craftingFiles = (): NamedFile[] => [
    ...Object.entries(RECIPES).map(
        ([name, text]): NamedFile => [`${LUA_FOLDER}\\${name}`, new TextEncoder().encode(text)],
    ),
    ...READER_ICONS.map(([name, shape, tint]): NamedFile => {
        // Each button is a single picture of 28 by 28, written without an .act file.
        const trueColour = [paintPicture(28, 28, icon(shape, tint))];
        return [
            `data\\sprite\\book\\${name}.spr`,
            writeSpr({ indexed: [], trueColour, palette: new Uint8Array(1024) }),
        ];
    }),
];
