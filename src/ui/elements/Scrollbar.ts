import { errorText } from '../../core/errorText';
import { Client } from '../../core/files/Client';
import { ImageLoader } from '../../core/images/ImageLoader';
import { INTERFACE_PATH } from '../../db/lookups/archiveNames';
import { WindowLinks } from '../window/WindowLinks';
import { createScrollbarStyles, type ScrollbarSkin } from './scrollbarStyles';

interface SkinFiles extends Omit<ScrollbarSkin, 'down' | 'up' | 'mid' | 'thumb'> {
    readonly down: string;
    readonly up: string;
    readonly mid?: string;
    /** The pictures of the scroll bar's handle: top, middle and bottom. */
    readonly thumb: readonly string[];
}

const SKIN_FILES: readonly SkinFiles[] = [
    {
        name: 'default',
        down: 'scroll0down.bmp',
        up: 'scroll0up.bmp',
        mid: 'scroll0mid.bmp',
        thumb: ['scroll0bar_up.bmp', 'scroll0bar_mid.bmp', 'scroll0bar_down.bmp'],
        colors: {},
    },
    {
        name: 'chatbox',
        down: 'basic_interface/dialscr_down.bmp',
        up: 'basic_interface/dialscr_up.bmp',
        thumb: [],
        colors: { track: '#000000', thumb: '#9a9a9a' },
        width: 10,
        btnHeight: 10,
        btnWidth: 10,
        trackWidth: 9,
    },
];

const loadPictures = (names: readonly string[]) =>
    new Promise<(string | undefined)[]>((resolve) => {
        const paths = names.map((name) => INTERFACE_PATH + name);
        Client.loadFiles<string>(paths, (...addresses) => resolve(addresses));
    });

const loadImage = (address: string | undefined) =>
    new Promise<HTMLCanvasElement>((resolve, reject) => {
        ImageLoader.load(address, function () {
            if (this) resolve(this);
            else reject(new Error('Scrollbar::init() - A part of the thumb is missing'));
        });
    });

/** Draws the three pictures of a handle below each other. */
async function composeThumb(addresses: readonly (string | undefined)[]): Promise<string | undefined> {
    if (addresses.length === 0) return undefined;
    const parts = await Promise.all(addresses.map(loadImage));
    const canvas = document.createElement('canvas');
    canvas.width = parts[0].width;
    canvas.height = parts.reduce((height, part) => height + part.height, 0);
    const context = canvas.getContext('2d');
    let top = 0;
    for (const part of parts) {
        context?.drawImage(part, 0, top);
        top += part.height;
    }
    return canvas.toDataURL();
}

async function loadSkin(files: SkinFiles): Promise<ScrollbarSkin> {
    const { down, up, mid, thumb } = files;
    const [downAddress, upAddress, ...others] = await loadPictures([down, up, ...(mid ? [mid] : []), ...thumb]);
    const midAddress = mid ? others.shift() : undefined;
    return { ...files, down: downAddress, up: upAddress, mid: midAddress, thumb: await composeThumb(others) };
}

/** Scrolling in windows: scroll bars with the game's pictures, and on the phone scrolling by dragging. */
export const Scrollbar = {
    /** Whether the pictures are loaded and the style rules are in the page. */
    complete: false,
    skins: new Map<string, ScrollbarSkin>(),
    _cssText: '',

    /** Loads the pictures. If one is missing, all scroll bars keep the browser's look. */
    async init(): Promise<void> {
        if (Scrollbar.complete) return;
        const store = async (files: SkinFiles) => {
            Scrollbar.skins.set(files.name, await loadSkin(files));
        };
        try {
            await Promise.all(SKIN_FILES.map(store));
        } catch (error) {
            console.warn(errorText(error));
            return;
        }
        if (Scrollbar.complete) return;
        Scrollbar.complete = true;
        Scrollbar._cssText = createScrollbarStyles(Scrollbar.skins.values());
        document.querySelector('style')?.append(Scrollbar._cssText);
    },

    /** Makes an element scrollable by dragging, if the phone layer is there. */
    applyDOMScrollbar(element: HTMLElement): void {
        WindowLinks.phoneLayer?.applyTouchScroll(element);
    },
};
