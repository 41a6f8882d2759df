import { spans } from '../../core/state/spans';
import { loadInterfacePicture } from '../../ui/elements/interfacePictures';

const ID = 'cutin';
const Z_INDEX = '40';

/** A picture that is larger than the screen is shown smaller. */
const LARGEST = { maxWidth: 'calc(100vw - 32px)', maxHeight: 'calc(100vh - 32px)' };

const centered = { position: 'fixed', top: '50%', left: '50%', transform: 'translate(-50%, -50%)' };

/** The places for the picture, by the type that the server sends. */
const PLACEMENTS: readonly Partial<CSSStyleDeclaration>[] = [
    { position: 'absolute', bottom: '0', left: '0' },
    { position: 'absolute', bottom: '0', left: '50%', transform: 'translateX(-50%)' },
    { position: 'absolute', bottom: '0', right: '0' },
    centered,
    centered,
];

/**
 * The picture that is loading. If it arrives after the conversation, it must not be shown, because nothing would remove
 * it.
 */
let wanted: HTMLImageElement | undefined;

/** The picture that an NPC shows beside its words. */
export const CutIn = {
    /** Shows a picture in place of the last one. An empty name only removes that one. */
    show(name: string, type: number): void {
        CutIn.remove();
        const place = PLACEMENTS[type];
        if (!name || !place) return;
        const image = Object.assign(new Image(), { id: ID, alt: '', decoding: 'async', draggable: false });
        wanted = image;
        image.onload = () => {
            if (wanted !== image) return;
            Object.assign(image.style, LARGEST, place, { zIndex: Z_INDEX, pointerEvents: 'none' });
            document.body.append(image);
        };
        loadInterfacePicture(`illust/${name.includes('.') ? name : `${name}.bmp`}`, (address) => {
            image.src = address;
        });
    },

    remove(): void {
        wanted = undefined;
        document.getElementById(ID)?.remove();
    },
};

spans.map.onEnd(() => CutIn.remove());
