import { after } from '../../core/after';
import type { CompiledSprite } from '../../Loaders/sprites/SPR';
import { isWhite } from './getTintedFrameCanvas';
import { listPolishPictures } from './listPolishPictures';

/** The families of pictures by sprite file; the names hold bytes of the Korean code page. */
const FAMILIES: Readonly<Record<string, string>> = {
    'data/sprite/npc/2_m_molgenstein.spr': 'npc',
    'data/sprite/ÀÎ°£Á·/¸öÅë/³²/ÃÊº¸ÀÚ_³².spr': 'novice',
    'data/sprite/ÀÎ°£Á·/¸Ó¸®Åë/³²/2_³².spr': 'head',
};

/** All pictures ship with the app, so one that fails was lost on its way. */
const RETRY_MS = 10_000;
const WALK = 1;
const SIT = 2;

type Shift = readonly [x: number, y: number];
const NO_SHIFT: Shift = [0, 0];
const SITTING_SHIFT: Shift = [0, -1.5];
/** Of the head that looks straight ahead. */
const HEAD_SHIFT: Shift = [-2.5, 1.5];

interface Picture {
    readonly image: HTMLImageElement;
    isReady: boolean;
}

const linkedSprites = new WeakSet<object>();
const addresses = new WeakMap<object, string>();
const shifts = new WeakMap<object, Shift>();
const pictures = new Map<string, Picture>();
let revision = 0;

function loadPicture(address: string): Picture {
    const picture: Picture = { image: new Image(), isReady: false };
    picture.image.onload = () => {
        picture.isReady = true;
        revision++;
    };
    picture.image.onerror = () => {
        revision++;
        after(RETRY_MS, () => pictures.delete(address));
    };
    picture.image.src = address;
    return picture;
}

/** Links the sprite's frames to their polished pictures, once for each loaded sprite. */
export function attachPolishArtwork(sprite: CompiledSprite, path: string): void {
    const family = FAMILIES[path];
    if (!family || linkedSprites.has(sprite)) return;
    linkedSprites.add(sprite);
    const shipped = listPolishPictures();
    sprite.frames.forEach((frame, index) => {
        const address = shipped[`./Artwork/${family}-${index}.png`];
        if (address) addresses.set(frame, address);
    });
    if (family === 'head' && sprite.frames[0]) shifts.set(sprite.frames[0], HEAD_SHIFT);
}

/** The frame's picture once it has loaded. There is none for a tinted frame. */
export function polishArtworkFor(frame: object, color: ArrayLike<number>): HTMLImageElement | undefined {
    const address = addresses.get(frame);
    if (!address || !isWhite(color)) return undefined;
    let picture = pictures.get(address);
    if (!picture) {
        picture = loadPicture(address);
        pictures.set(address, picture);
    }
    return picture.isReady ? picture.image : undefined;
}

/** By how many sprite pixels the picture is moved while its entity does this. */
export function polishArtworkShift(frame: object, action: number): Shift {
    const shift = shifts.get(frame);
    if (!shift || action === WALK) return NO_SHIFT;
    return action === SIT ? SITTING_SHIFT : shift;
}

/** Rises with every picture that has loaded or failed: what was drawn before may look different now. */
export const polishArtworkRevision = (): number => revision;
