import {
    DIGITS,
    EFFECT_SPRITES,
    humanHead,
    INTERFACE_PICTURES,
    MONSTER_SPRITES,
    noviceBody,
    type Sex,
    WATER_TEXTURES,
} from './archiveFolders';
import { buildMap, GRASS_TEXTURE, PATH_TEXTURE } from './art/buildMap';
import { buildFence, buildHut, buildTree, buildWindmill, HOMESTEAD_TEXTURE, LEAVES_TEXTURE } from './art/buildModels';
import { composeSounds } from './art/composeSounds';
import { drawCursors } from './art/drawCursors';
import { drawEmotions } from './art/drawEmotions';
import { drawNoviceBody, drawNoviceHead } from './art/drawNovice';
import { drawDigits, drawHitMessages } from './art/drawNumbers';
import { drawThistleback } from './art/drawThistleback';
import { MEADOW } from './art/groundPlans';
import { paintFoliage } from './art/paintFoliage';
import { paintGrass, paintPath, paintWater } from './art/paintGround';
import { paintHomestead } from './art/paintHomestead';
import { paintCellMark, paintMessageBox, paintOkButton, paintShadow } from './art/paintInterface';
import { paintLoadingPicture } from './art/paintLoadingPicture';
import type { SpriteFiles } from './art/SpriteBook';
import { luaTableFiles } from './luaTables';
import { writeAct } from './writeAct';
import { writeBmp } from './writeBmp';
import { writeJpeg } from './writeJpeg';
import { writeRsm } from './writeRsm';
import { writeSpr } from './writeSpr';
import { writeTga } from './writeTga';

type NamedFile = readonly [name: string, bytes: Uint8Array];

const WATER_FRAMES = 32;
const DRAWN_WATER_FRAMES = 16;
/** The hair styles that exist; every other one has no file. */
const HAIR_FILES = [1, 2];

const sprite = (name: string, { spr, act }: SpriteFiles): NamedFile[] => [
    [`${name}.spr`, spr],
    [`${name}.act`, act],
];

function characterFiles(): NamedFile[] {
    const body = drawNoviceBody();
    const heads = (sex: Sex) => {
        const head = drawNoviceHead(sex === 'male' ? 'short' : 'long');
        return HAIR_FILES.flatMap((hair) => sprite(humanHead(sex, hair), head));
    };
    return [
        ...sprite(noviceBody('female'), body),
        ...sprite(noviceBody('male'), body),
        ...heads('female'),
        ...heads('male'),
    ];
}

function spriteFiles(): NamedFile[] {
    const thistleback = drawThistleback();
    const shadow = {
        spr: writeSpr({ indexed: [], trueColour: [paintShadow()], palette: new Uint8Array(1024) }),
        act: writeAct({ actions: [{ frames: [{ layers: [{ x: 0, y: 0, frame: 0, trueColour: true }] }] }] }),
    };
    return [
        ...characterFiles(),
        ...sprite(`${MONSTER_SPRITES}\\radere`, thistleback),
        ...sprite(`${MONSTER_SPRITES}\\scorpion`, thistleback), // shown for monsters without a sprite of their own
        ...sprite('data\\sprite\\shadow', shadow),
        ...sprite('data\\sprite\\cursors', drawCursors()),
        ...sprite(`${EFFECT_SPRITES}\\emotion`, drawEmotions()),
        ...sprite(`${EFFECT_SPRITES}\\${DIGITS}`, drawDigits()),
        [`${EFFECT_SPRITES}\\msg.spr`, drawHitMessages([255, 255, 255], [206, 206, 214])],
        [`${EFFECT_SPRITES}\\bluemsg.spr`, drawHitMessages([176, 226, 255], [102, 160, 222])],
    ];
}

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
    const drawn = Array.from({ length: DRAWN_WATER_FRAMES }, (_, i) => writeJpeg(paintWater(i, DRAWN_WATER_FRAMES)));
    return Array.from({ length: WATER_FRAMES }, (_, i) => [
        `${WATER_TEXTURES}\\water0${String(i).padStart(2, '0')}.jpg`,
        drawn[i % DRAWN_WATER_FRAMES],
    ]);
}

/** The game draws one of ten by lot; here they are all the same. */
function loadingPictures(): NamedFile[] {
    const picture = writeJpeg(paintLoadingPicture());
    return Array.from({ length: 10 }, (_, i) => [
        `${INTERFACE_PICTURES}\\loading${String(i + 1).padStart(2, '0')}.jpg`,
        picture,
    ]);
}

function interfaceFiles(): NamedFile[] {
    return [
        ...loadingPictures(),
        [`${INTERFACE_PICTURES}\\win_msgbox.bmp`, writeBmp(paintMessageBox())],
        [`${INTERFACE_PICTURES}\\btn_ok.bmp`, writeBmp(paintOkButton('normal'))],
        [`${INTERFACE_PICTURES}\\btn_ok_a.bmp`, writeBmp(paintOkButton('hover'))],
        [`${INTERFACE_PICTURES}\\btn_ok_b.bmp`, writeBmp(paintOkButton('pressed'))],
        ['data\\texture\\grid.tga', writeTga(paintCellMark())],
    ];
}

/** Text tables: every field ends with "#". */
const TABLES: Readonly<Record<string, readonly string[]>> = {
    'resnametable.txt': ['new_1-1.rsw#new_zone01.rsw#', 'new_1-1.gnd#new_zone01.gnd#', 'new_1-1.gat#new_zone01.gat#'],
    'mapnametable.txt': ['new_1-1.rsw#Hearth Meadow#', 'new_zone01.rsw#Hearth Meadow#', 'new_zone02.rsw#Quiet Glade#'],
    'mp3nametable.txt': ['new_1-1.rsw#bgm\\01.mp3#', 'new_zone01.rsw#bgm\\01.mp3#', 'new_zone02.rsw#bgm\\01.mp3#'],
    'msgstringtable.txt': ['Welcome to the meadow!#'],
};

const tableFiles = (): NamedFile[] =>
    Object.entries(TABLES).map(([name, lines]) => [
        `data\\${name}`,
        new TextEncoder().encode(lines.map((line) => `${line}\r\n`).join('')),
    ]);

/** The files of the sample game that ship with the app, by their names in the game's data tree. */
export function sampleGameFiles(): Map<string, Uint8Array> {
    return new Map([
        ...tableFiles(),
        ...luaTableFiles(),
        ...buildMap(MEADOW),
        ...sceneryFiles(),
        ...waterFiles(),
        ...spriteFiles(),
        ...interfaceFiles(),
        ...composeSounds().map(([name, bytes]): NamedFile => [`data\\wav\\${name}`, bytes]),
    ]);
}
