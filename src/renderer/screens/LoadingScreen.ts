import { Client } from '../../core/files/Client';
import { ConfigStore } from '../../core/state/ConfigStore';
import { PACKETVER } from '../../core/state/PACKETVER';
import { INTERFACE_PATH } from '../../db/lookups/archiveNames';
import { drawProgressBar, PROGRESS_BAR } from './drawProgressBar';
import { type StyleAnimation, tweenStyle } from './tweenStyle';

const DEFAULT_FADE_MS = 500;
/** An overlay that is at least this dark counts as black and needs no fade. */
const BLACK = 0.99;
const CLEAR = 0.01;

const OVERLAY_HEIGHT = 1010;
/** The screen's z-indexes while it fades away: above the game's windows. */
const LEAVING_HEIGHTS = { background: 1008, canvas: 1009 };
const MAP_BAR_HEIGHT = 999;
/** The canvas's z-index without a bar: below all windows, so that it doesn't cover them. */
const RESTING_CANVAS_HEIGHT = 1;

const BAR_TEXT_BASELINE = 11;
const BAR_TOP = 0.75;

const LOADING_PICTURES = Array.from({ length: 10 }, (_, i) => `loading${String(i + 1).padStart(2, '0')}.jpg`);

const TILE_COLUMNS = 4;
const TILE_ROWS = 3;
/** The parts of the login picture, four columns and three rows. The name contains bytes of the Korean code page. */
const LOGIN_TILES = Array.from(
    { length: TILE_COLUMNS * TILE_ROWS },
    (_, i) => `t_¹è°æ${Math.floor(i / TILE_COLUMNS) + 1}-${(i % TILE_COLUMNS) + 1}.bmp`,
);
const LOGIN_TILES_DATE = 20_181_114;
const LOGIN_PICTURE_DATE = 20_221_207;

interface PageElements {
    readonly overlay: HTMLElement;
    readonly background: HTMLElement;
    readonly canvas: HTMLCanvasElement;
    readonly context: CanvasRenderingContext2D;
}

let elements: PageElements | undefined;
let isBarDrawn = false;

function createBlock(height: number): HTMLElement {
    const block = document.createElement('div');
    Object.assign(block.style, {
        position: 'absolute',
        left: '0',
        top: '0',
        width: '100%',
        height: '100%',
        zIndex: String(height),
        backgroundColor: 'black',
    });
    return block;
}

function getElements(): PageElements {
    if (!elements) {
        const overlay = createBlock(OVERLAY_HEIGHT);
        // While the overlay becomes clear, the player can already press what is below it. With a layer of its own, its
        // fading doesn't paint the page anew in each frame.
        Object.assign(overlay.style, { opacity: '0', pointerEvents: 'none', willChange: 'opacity' });
        // The canvas is only as large as the bar, because each change copies the whole canvas to the screen.
        const canvas = Object.assign(document.createElement('canvas'), PROGRESS_BAR);
        Object.assign(canvas.style, { position: 'absolute', left: '0', top: '0', zIndex: '2' });
        // For such a small canvas, drawing on the GPU would take longer.
        const context = canvas.getContext('2d', { willReadFrequently: true })!;
        elements = { overlay, background: createBlock(1), canvas, context };
    }
    return elements;
}

function loadPicture(name: string, onEnd: (address?: string) => void): void {
    // The picture has no transparent parts. Searching it for magenta, which stands for transparent, would take longer
    // than all the rest of the first screen.
    Client.loadFile<string>(INTERFACE_PATH + name, onEnd, () => onEnd(), { keyOut: false });
}

function showPicture(element: HTMLElement, address: string): void {
    element.style.backgroundImage = `url("${address}")`;
    element.style.backgroundSize = '100% 100%';
}

function createTile(): HTMLElement {
    const tile = document.createElement('div');
    Object.assign(tile.style, { float: 'left', width: `${100 / TILE_COLUMNS}%`, height: '33.333%' });
    return tile;
}

/** Shows each picture in its place. Calls back when the last one has loaded or failed. */
function loadTiles(background: HTMLElement, names: readonly string[], onEnd: () => void): void {
    let waiting = names.length;
    for (const name of names) {
        const tile = createTile();
        background.append(tile);
        loadPicture(name, (address) => {
            if (address) showPicture(tile, address);
            if (--waiting === 0) onEnd();
        });
    }
}

function clearPicture(): void {
    const { background } = getElements();
    background.replaceChildren();
    background.style.backgroundImage = '';
}

function clearCanvas(): void {
    if (!isBarDrawn) return;
    isBarDrawn = false;
    const { canvas, context } = getElements();
    context.clearRect(0, 0, canvas.width, canvas.height);
}

/** Darkens the page, calls back when it is black, and makes it clear again. A new fade replaces a running one. */
function runFadeTransition(onBlack: () => void): void {
    const { overlay } = getElements();
    const fadeMs = ConfigStore.get('transitionDuration', 0) || DEFAULT_FADE_MS;
    LoadingScreen._overlayAnim?.stop();
    const isBlack = overlay.isConnected && Number(overlay.style.opacity) >= BLACK;
    if (!overlay.isConnected) {
        overlay.style.opacity = String(CLEAR);
        document.body.append(overlay);
    }
    const fadeIn = tweenStyle(overlay, { opacity: 1 }, isBlack ? 1 : fadeMs, () => {
        try {
            onBlack();
        } finally {
            if (LoadingScreen._overlayAnim === fadeIn) {
                LoadingScreen._overlayAnim = tweenStyle(overlay, { opacity: CLEAR }, fadeMs, () => overlay.remove());
            }
        }
    });
    LoadingScreen._overlayAnim = fadeIn;
}

/** The picture that covers the page while there is no scene, with or without a progress bar. */
class LoadingLayer {
    /** The progress in whole percent; -1 while there is no bar. */
    _progress = -1;
    _overlayAnim: StyleAnimation | undefined;
    _loading: readonly string[] = [];
    /** Identifies the running call of `remove`. A new picture clears this, so that the screen stays. */
    _removal: object | undefined;
    /** Restores the z-indexes that `remove` has changed. */
    private putBack = () => {};
    private lastRequest = 0;

    init(pictures: readonly string[] = LOADING_PICTURES): void {
        this._progress = 0;
        getElements().canvas.style.zIndex = String(RESTING_CANVAS_HEIGHT);
        clearCanvas();
        this._loading = pictures;
    }

    resize(width: number, height: number): void {
        const { overlay, background, canvas } = getElements();
        canvas.style.left = `${Math.floor((width - PROGRESS_BAR.width) / 2)}px`;
        canvas.style.top = `${Math.floor(height * BAR_TOP)}px`;
        for (const { style } of [overlay, background]) {
            style.width = `${width}px`;
            style.height = `${height}px`;
        }
    }

    /** Makes the page black if there is no picture yet. The next picture then needs no fade to black. */
    startBlack(): void {
        const { overlay, background } = getElements();
        if (background.isConnected) return;
        overlay.style.opacity = '1';
        document.body.append(overlay);
    }

    /**
     * Shows a picture. The first one fades in, and `done` is called while the page is black. For later ones, it is
     * called when they have loaded.
     */
    setImage(names: string | readonly string[], done?: () => void): void {
        const { background, canvas } = getElements();
        const isAttached = background.isConnected;
        const request = ++this.lastRequest;
        this._progress = -1;
        this._removal = undefined;
        this.putBack();
        canvas.style.zIndex = String(RESTING_CANVAS_HEIGHT);
        clearPicture();
        clearCanvas();

        const onEnd = () => {
            if (isAttached) done?.();
        };
        if (typeof names === 'string') {
            loadPicture(names, (address) => {
                if (address && request === this.lastRequest) showPicture(background, address);
                onEnd();
            });
        } else {
            loadTiles(background, names, onEnd);
        }
        if (!isAttached) {
            runFadeTransition(() => {
                document.body.append(background, canvas);
                done?.();
            });
        }
    }

    getLoginBackgroundName(): string | readonly string[] {
        if (PACKETVER.value >= LOGIN_PICTURE_DATE) return 't_login.jpg';
        return PACKETVER.value >= LOGIN_TILES_DATE ? LOGIN_TILES : 'bgi_temp.bmp';
    }

    setLoginBackground(done?: () => void): void {
        this.setImage(this.getLoginBackgroundName(), done);
    }

    /** Shows a random loading picture with the progress bar. */
    setLoading(done?: () => void): void {
        const name = this._loading[Math.floor(Math.random() * this._loading.length)];
        const request = this.lastRequest + 1;
        this.setImage(name ?? LOADING_PICTURES[0], () => {
            // Another picture was chosen meanwhile, and it has no bar.
            if (request !== this.lastRequest) return;
            getElements().canvas.style.zIndex = String(MAP_BAR_HEIGHT);
            this.setPercent(Math.max(this._progress, 0));
            done?.();
        });
    }

    /** Fades the screen out. If another picture is set before the page is black, the screen stays. */
    remove(done?: () => void): void {
        const { background, canvas } = getElements();
        const removal = {};
        this._removal = removal;
        this.putBack();
        const resting = { background: background.style.zIndex, canvas: canvas.style.zIndex };
        this.putBack = () => {
            this.putBack = () => {};
            this.setHeights(resting.background, resting.canvas);
        };
        this.setHeights(LEAVING_HEIGHTS.background, LEAVING_HEIGHTS.canvas);
        runFadeTransition(() => {
            if (this._removal === removal) {
                this._removal = undefined;
                this.putBack = () => {};
                this.setHeights(0, 0);
                background.remove();
                canvas.remove();
                clearPicture();
            }
            done?.();
        });
    }

    setPercent(percent: number): void {
        this._progress = Math.min(Math.floor(percent), 100);
        drawProgressBar(getElements().context, percent, BAR_TEXT_BASELINE);
        isBarDrawn = true;
    }

    private setHeights(background: string | number, canvas: string | number): void {
        getElements().background.style.zIndex = String(background);
        getElements().canvas.style.zIndex = String(canvas);
    }
}

export const LoadingScreen = new LoadingLayer();
