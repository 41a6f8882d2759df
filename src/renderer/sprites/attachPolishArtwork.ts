import { after } from '../../core/after';
import type { CompiledSprite } from '../../Loaders/sprites/SPR';
import { isWhite } from './getTintedFrameCanvas';
import { listPolishPictures } from './listPolishPictures';

/** The groups of polished pictures, by sprite file. The names contain bytes of the Korean code page. */
const FAMILIES: Readonly<Record<string, string>> = {
    'data/sprite/npc/2_m_molgenstein.spr': 'npc',
    'data/sprite/ÀÎ°£Á·/¸öÅë/³²/ÃÊº¸ÀÚ_³².spr': 'novice',
    'data/sprite/ÀÎ°£Á·/¸Ó¸®Åë/³²/2_³².spr': 'head',
};

/**
 * The pause before a failed picture is loaded again. All pictures ship with the app, so only the connection can have
 * failed.
 */
const RETRY_MS = 10_000;
const WALK = 1;
const SIT = 2;

type Shift = readonly [x: number, y: number];
const NO_SHIFT: Shift = [0, 0];
const SITTING_SHIFT: Shift = [0, -1.5];
/** How far to move the polished picture of a head's first frame, which looks straight ahead. */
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

/** Assigns the polished pictures to a sprite's frames, once for each loaded sprite. */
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

/** The polished picture of a frame, once it has loaded. A coloured frame has none. */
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

/** How far to move the picture during an action, in sprite pixels. */
export function polishArtworkShift(frame: object, action: number): Shift {
    const shift = shifts.get(frame);
    if (!shift || action === WALK) return NO_SHIFT;
    return action === SIT ? SITTING_SHIFT : shift;
}

/** A number that grows when a picture has loaded or failed. Pictures that were drawn earlier may then be outdated. */
export const polishArtworkRevision = (): number => revision;
