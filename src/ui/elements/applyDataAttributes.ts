/*
 * Turns the `data-*` attributes of markup into texts and background pictures.
 * `applyAllDataAttributes` walks a root and hands each matching element to `applyDataAttributes`,
 * for pictures possibly later through `WhenDrawn`. An `ElementPictures` then requests the named
 * files and listens for pointer, mouse and class changes; its handlers set flags, and `repaint`
 * picks the background from these and the addresses loaded so far. `loadActive` stores a restart
 * function in `activeWatches`, which `resumeActiveWatches` calls.
 */
import { Client } from '../../core/files/Client';
import { INTERFACE_PATH } from '../../db/lookups/archiveNames';
import { getMessage } from '../../db/lookups/messages';
import { loadInterfacePicture, requestFiles, toBackground } from './interfacePictures';
import { WhenDrawn } from './WhenDrawn';

const PICTURE_ATTRIBUTES = ['data-background', 'data-hover', 'data-down', 'data-active', 'data-preload'];
const PICTURE_SELECTOR = PICTURE_ATTRIBUTES.map((name) => `[${name}]`).join();
const ACTIVE = 'active';

interface DataAttributeOptions {
    /** Whether to apply `data-text`; true by default. */
    readonly text?: boolean;
    /** Whether to apply the attributes for pictures; true by default. */
    readonly images?: boolean;
    /** The inline background when loading was postponed. If it has changed since then, it isn't replaced. */
    readonly deferredFrom?: string;
}

/** For each element whose class `active` is watched, a function that starts watching it again. */
const activeWatches = new WeakMap<Element, () => void>();

/** The pictures of an element for its different states. */
class ElementPictures {
    private isHovered = false;
    private isDown = false;
    private isActive = false;
    /**
     * Each address stays undefined until its file has loaded, so `repaint` passes over a state
     * that has no picture yet.
     */
    private normal: string | undefined;
    private hover: string | undefined;
    private down: string | undefined;
    private active: string | undefined;
    private readonly element: HTMLElement;

    constructor(element: HTMLElement) {
        this.element = element;
    }

    loadNormal(name: string, deferredFrom: string | undefined): void {
        loadInterfacePicture(name, (address) => {
            this.normal = address;
            this.element.dataset.pictured = '';
            // After a postponed load, a background that other code has set in the meantime stays.
            // The address is stored all the same, and the next change of state can paint it.
            if (deferredFrom === undefined || this.element.style.backgroundImage === deferredFrom) this.repaint();
        });
    }

    loadActive(name: string): void {
        const { element } = this;
        const readClass = () => {
            this.isActive = element.classList.contains(ACTIVE);
            this.repaint();
        };
        loadInterfacePicture(name, (address) => {
            this.active = address;
            // The observer reports only later changes, so a class that is already set must be read
            // here.
            if (element.classList.contains(ACTIVE)) readClass();
        });
        const watch = new MutationObserver(readClass);
        // The filter keeps `repaint` from triggering the observer again, because it writes the
        // `style` attribute.
        const observe = () => watch.observe(element, { attributes: true, attributeFilter: ['class'] });
        observe();
        element.addEventListener('x_remove', () => watch.disconnect());
        activeWatches.set(element, () => {
            observe();
            // Changes made while the watch was disconnected are not reported, so the stored flag
            // is compared with the class. If the watch is still running, `observe` adds no second
            // report.
            if (this.isActive !== element.classList.contains(ACTIVE)) readClass();
        });
    }

    loadHover(name: string): void {
        loadInterfacePicture(name, (address) => {
            this.hover = address;
        });
        this.element.addEventListener('pointerover', () => {
            this.isHovered = true;
            this.repaint();
        });
        this.element.addEventListener('pointerout', () => {
            this.isHovered = false;
            this.repaint();
        });
    }

    loadDown(name: string): void {
        loadInterfacePicture(name, (address) => {
            this.down = address;
        });
        const setDown = (isDown: boolean) => {
            this.isDown = isDown;
            this.repaint();
        };
        this.element.addEventListener('mousedown', () => setDown(true));
        this.element.addEventListener('mouseup', () => setDown(false));
        // A release outside the element sends it no `mouseup`, so leaving it ends the pressed
        // state here.
        if (!this.element.dataset.hover) this.element.addEventListener('mouseout', () => setDown(false));
    }

    private repaint(): void {
        // Pressed beats active, and active beats hovered. With `isDown` and `isHovered` true but
        // no `down` address, an inactive element shows `hover`. Without any usable address, the
        // inline background is cleared.
        const picture =
            (this.isDown && this.down) ||
            (this.isActive && this.active) ||
            (this.isHovered && this.hover) ||
            this.normal ||
            undefined;
        this.element.style.backgroundImage = toBackground(picture);
    }
}

function applyPictures(element: HTMLElement, deferredFrom: string | undefined): void {
    const { background, active, hover, down, preload } = element.dataset;
    const pictures = new ElementPictures(element);
    if (background) pictures.loadNormal(background, deferredFrom);
    if (active) pictures.loadActive(active);
    if (hover) pictures.loadHover(hover);
    if (down) pictures.loadDown(down);
    if (preload) {
        // "a.tga; b.tga;" splits into three names; the last is empty and dropped, which leaves two
        // paths.
        const names = preload.split(';').map((name) => name.trim());
        const paths = names.filter(Boolean).map((name) => INTERFACE_PATH + name);
        requestFiles(() => Client.loadFiles(paths, () => {}));
    }
}

/** Applies an element's data attributes for texts and pictures. */
export function applyDataAttributes(element: HTMLElement, options: DataAttributeOptions = {}): void {
    const { text = true, images = true, deferredFrom } = options;
    if (text && element.dataset.text) {
        const message = getMessage(Number(element.dataset.text), '');
        // An empty message keeps the text from the markup.
        if (message) element.textContent = message;
    }
    if (images) applyPictures(element, deferredFrom);
}

/**
 * Applies the data attributes of all elements inside a root. With `deferImages`, each loads its pictures when it first
 * becomes visible.
 */
export function applyAllDataAttributes(root: ParentNode, deferImages: boolean): void {
    for (const element of root.querySelectorAll<HTMLElement>(`${PICTURE_SELECTOR},[data-text]`)) {
        if (!deferImages) {
            applyDataAttributes(element);
            continue;
        }
        applyDataAttributes(element, { images: false });
        if (!element.matches(PICTURE_SELECTOR)) continue;
        const deferredFrom = element.style.backgroundImage;
        // `text: false` keeps this later call from overwriting a text that has changed since the
        // first one.
        WhenDrawn(element, () => applyDataAttributes(element, { text: false, deferredFrom }));
    }
}

/** Starts watching the class `active` again in a window that was hidden, and applies changes from that time. */
export function resumeActiveWatches(root: ParentNode): void {
    // An element whose pictures are still postponed has no entry yet and is skipped.
    for (const element of root.querySelectorAll('[data-active]')) activeWatches.get(element)?.();
}
