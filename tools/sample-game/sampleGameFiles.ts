/*
 * Builds the files of the sample game in memory and gathers them in one Map, from path to bytes.
 * The helpers here and in the imported modules return pairs of name and bytes, which
 * sampleGameFiles spreads into that Map. Art is painted or modelled first and then passed to a
 * writer for its format. The scenery is exported as well, because the test archive puts it beside
 * a different map. Paths use backslashes and must match the names inside maps, models and sprites
 * letter by letter.
 */
import { DIGITS, EFFECT_SPRITES, INTERFACE_PICTURES, MONSTER_SPRITES, WATER_TEXTURES } from './archiveFolders';
import { composeSounds } from './art/composeSounds';
import { drawBookIcon } from './art/drawBookIcon';
import { drawCursors } from './art/drawCursors';
import { drawEmotions } from './art/drawEmotions';
import { drawDigits, drawHitMessages } from './art/drawNumbers';
import { drawThistleback } from './art/figures/drawThistleback';
import type { SpriteFiles } from './art/figures/SpriteBook';
import { buildMap, GRASS_TEXTURE, PATH_TEXTURE } from './art/land/buildMap';
import {
    buildFence,
    buildHut,
    buildTree,
    buildWindmill,
    HOMESTEAD_TEXTURE,
    LEAVES_TEXTURE,
} from './art/land/buildModels';
import { MEADOW, ORCHARD } from './art/land/groundPlans';
import { paintFoliage } from './art/land/paintFoliage';
import { paintGrass, paintPath, paintWater } from './art/land/paintGround';
import { paintHomestead } from './art/land/paintHomestead';
import { paintCellMark, paintShadow } from './art/paintInterface';
import { paintLoadingPicture } from './art/paintLoadingPicture';
import { characterFiles } from './content/characterFiles';
import { companionFiles } from './content/companionFiles';
import { contentFiles } from './content/contentFiles';
import { eventFiles } from './content/eventFiles';
import { npcFiles } from './content/npcFiles';
import { questFiles } from './content/questFiles';
import { effectFiles } from './effects/effectFiles';
import { gr2Files } from './gr2/gr2Files';
import { luaTableFiles } from './luaTables';
import { sampleMessages } from './messages/sampleMessages';
import { writeMessages } from './messages/writeMessages';
import { sampleSkin } from './skin/sampleSkin';
import { skinFiles } from './skin/skinFiles';
import { writeAct } from './writers/writeAct';
import { writeJpeg } from './writers/writeJpeg';
import { writeRsm } from './writers/writeRsm';
import { writeSpr } from './writers/writeSpr';
import { writeTga } from './writers/writeTga';

type NamedFile = readonly [name: string, bytes: Uint8Array];

/**
 * The number of files, from water000.jpg to water031.jpg.
 */
const WATER_FRAMES = 32;
/**
 * The number of different pictures among them. It should divide WATER_FRAMES, so that the run of
 * files ends on the last picture and starts again with the first.
 */
const DRAWN_WATER_FRAMES = 16;

/**
 * Gives both halves of a sprite the same name, since the action file refers to pictures in the
 * sprite file by their index.
 */
const sprite = (name: string, { spr, act }: SpriteFiles): NamedFile[] => [
    [`${name}.spr`, spr],
    [`${name}.act`, act],
];

/**
 * Gathers the sprites of characters, NPCs, companions and monsters, and those of the cursor, the
 * emotions and the numbers. The thistleback is drawn once, and its bytes serve the companions and
 * both monster names.
 */
function spriteFiles(): NamedFile[] {
    const thistleback = drawThistleback();
    // The shadow is one still picture in true colour. Its palette is there for the format, 256
    // colours of four bytes each, but no layer uses it.
    const shadow = {
        spr: writeSpr({ indexed: [], trueColour: [paintShadow()], palette: new Uint8Array(1024) }),
        act: writeAct({ actions: [{ frames: [{ layers: [{ x: 0, y: 0, frame: 0, trueColour: true }] }] }] }),
    };
    // The two message sprites at the end are added directly, because drawHitMessages gives no
    // action file. They differ in their two colours.
    return [
        ...characterFiles(),
        ...npcFiles(),
        ...companionFiles(thistleback),
        ...sprite(`${MONSTER_SPRITES}\\radere`, thistleback),
        ...sprite(`${MONSTER_SPRITES}\\scorpion`, thistleback), // shown for monsters without a sprite of their own
        ...sprite('data\\sprite\\shadow', shadow),
        ...sprite('data\\sprite\\book\\\xC3\xA5\xC0\xD0\xB1\xE2', drawBookIcon()), // 책읽기
        ...sprite('data\\sprite\\cursors', drawCursors()),
        ...sprite(`${EFFECT_SPRITES}\\emotion`, drawEmotions()),
        ...sprite(`${EFFECT_SPRITES}\\${DIGITS}`, drawDigits()),
        [`${EFFECT_SPRITES}\\msg.spr`, drawHitMessages([255, 255, 255], [206, 206, 214])],
        [`${EFFECT_SPRITES}\\bluemsg.spr`, drawHitMessages([176, 226, 255], [102, 160, 222])],
    ];
}

/**
 * Returns the textures and models that the maps share. The models name their textures inside their
 * own files, so a texture that is renamed or left out here would fail the test that looks for
 * every named file.
 */
export function sceneryFiles(): NamedFile[] {
    return [
        [`data\\texture\\${GRASS_TEXTURE}`, writeJpeg(paintGrass())],
        [`data\\texture\\${PATH_TEXTURE}`, writeJpeg(paintPath())],
        [`data\\texture\\${HOMESTEAD_TEXTURE}`, writeJpeg(paintHomestead())],
        [`data\\texture\\${LEAVES_TEXTURE}`, writeTga(paintFoliage())],
        ['data\\model\\hearthvale\\hut.rsm', writeRsm(buildHut())],
        ['data\\model\\hearthvale\\tree.rsm', writeRsm(buildTree())],
        ['data\\model\\hearthvale\\fence.rsm', writeRsm(buildFence())],
        ['data\\model\\hearthvale\\windmill.rsm', writeRsm(buildWindmill())],
    ];
}

function waterFiles(): NamedFile[] {
    // Each picture is told its place in the cycle and the length of the cycle. Passing
    // WATER_FRAMES as the length would not fit, as the pictures repeat after DRAWN_WATER_FRAMES.
    const drawn = Array.from({ length: DRAWN_WATER_FRAMES }, (_, i) => writeJpeg(paintWater(i, DRAWN_WATER_FRAMES)));
    // File 16 gets picture 0 again, and file 31 gets picture 15. Both files of a pair share the
    // same byte array, so changing one in place would change the other.
    return Array.from({ length: WATER_FRAMES }, (_, i) => [
        `${WATER_TEXTURES}\\water0${String(i).padStart(2, '0')}.jpg`,
        drawn[i % DRAWN_WATER_FRAMES],
    ]);
}

/** The game shows one of ten loading pictures by chance; here all ten are the same. */
function loadingPictures(): NamedFile[] {
    const picture = writeJpeg(paintLoadingPicture());
    // The names count from 01 to 10, not from zero. All ten entries hold the same byte array, so
    // the picture is painted and encoded once.
    return Array.from({ length: 10 }, (_, i) => [
        `${INTERFACE_PICTURES}\\loading${String(i + 1).padStart(2, '0')}.jpg`,
        picture,
    ]);
}

/**
 * flat() opens one level, from the tables to their rows. The rows are arrays too and have to stay
 * whole for skinFiles.
 */
function interfaceFiles(): NamedFile[] {
    return [
        ...loadingPictures(),
        ...skinFiles(Object.values(sampleSkin).flat()),
        ['data\\texture\\grid.tga', writeTga(paintCellMark())],
    ];
}

/** Text tables: every field ends with "#". */
const TABLES: Readonly<Record<string, readonly string[]>> = {
    'resnametable.txt': ['new_1-1.rsw#new_zone01.rsw#', 'new_1-1.gnd#new_zone01.gnd#', 'new_1-1.gat#new_zone01.gat#'],
    'buyingstoreitemlist.txt': ['501#', '505#', '512#', '909#'],
    'mapnametable.txt': [
        'new_1-1.rsw#Hearth Meadow#',
        'new_zone01.rsw#Hearth Meadow#',
        'new_zone02.rsw#Quiet Glade#',
        'new_zone03.rsw#Old Orchard#',
    ],
    'mp3nametable.txt': [
        'new_1-1.rsw#bgm\\01.mp3#',
        'new_zone01.rsw#bgm\\01.mp3#',
        'new_zone02.rsw#bgm\\01.mp3#',
        'new_zone03.rsw#bgm\\01.mp3#',
    ],
};

/**
 * Ends each line with a carriage return and a line feed, so "501#" is written as "501#\r\n". The
 * text becomes UTF-8, in which a letter beyond ASCII takes several bytes, while writeMessages
 * writes one byte for each letter.
 */
const tableFiles = (): NamedFile[] =>
    Object.entries(TABLES).map(([name, lines]) => [
        `data\\${name}`,
        new TextEncoder().encode(lines.map((line) => `${line}\r\n`).join('')),
    ]);

/** The files of the sample game that ship with the app, by their names in the game's data tree. */
export function sampleGameFiles(): Map<string, Uint8Array> {
    // Of two entries with the same name, the Map keeps the later one without a warning. The
    // messages are passed in the order of sampleMessages, which decides whose text counts if two
    // subjects share an id. The sounds come with bare names and get their folder here.
    return new Map([
        ...tableFiles(),
        ['data\\msgstringtable.txt', writeMessages(Object.values(sampleMessages))],
        ...luaTableFiles(),
        ...contentFiles(),
        ...questFiles(),
        ...eventFiles(),
        ...buildMap(MEADOW),
        ...buildMap(ORCHARD),
        ...sceneryFiles(),
        ...gr2Files(),
        ...waterFiles(),
        ...spriteFiles(),
        ...effectFiles(),
        ...interfaceFiles(),
        ...composeSounds().map(([name, bytes]): NamedFile => [`data\\wav\\${name}`, bytes]),
    ]);
}
