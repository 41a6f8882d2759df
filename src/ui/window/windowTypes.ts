import type { GUIComponent } from './GUIComponent';

/** Whether the pointer still reaches the map under a window. */
export const MouseMode = Object.freeze({
    /** The window takes no part in pointer routing. */
    CROSS: 0,
    /** The map picks nothing while the pointer is over the window. */
    STOP: 1,
    /** The map takes no input at all while the window is shown. */
    FREEZE: 2,
} as const);

export type MouseMode = (typeof MouseMode)[keyof typeof MouseMode];

/** The screen edges that a window sticks to. */
export interface MagnetFlags {
    TOP: boolean;
    BOTTOM: boolean;
    LEFT: boolean;
    RIGHT: boolean;
}

/** The grid that a dragged window settles on, in pixels. */
export interface GridSnap {
    readonly width: number;
    readonly height: number;
    readonly padX?: number;
    readonly padY?: number;
}

/** An entry of the key-binding table, as it reaches the window that it names. */
export interface ShortCutCommand {
    readonly component?: string;
    readonly cmd: string;
}

/**
 * How a window looks on a phone. One that says nothing keeps its form, and its title bar, buttons and fields grow until a
 * thumb hits them.
 */
export interface PhoneLook {
    /**
     * "list": as any window, but it takes a part of the screen only and keeps clear of the edges.
     * "panel": nearly fills the screen.
     * "screen": covers it.
     * "own": is left alone, and its sheet or a piece of the phone layer lays it out.
     * "hud": the same, for what stands on the screen while the player plays.
     */
    readonly form?: 'list' | 'panel' | 'screen' | 'own' | 'hud';
    /** Rules for the phone only. They hold over the window's other rules. */
    readonly sheet?: string;
    /** The drawing in a panel's title bar, as SVG text. */
    readonly badge?: string;
    /** A panel in dark colours. */
    readonly isNavy?: boolean;
    /** Items are dragged into the window out of the inventory, so that both have to be in sight. */
    readonly takesItems?: boolean;
}

/** What a window may define; the framework calls or reads it when it is there. */
export interface WindowHooks {
    /** The window's markup. */
    render?(): string;
    /** Runs once, as the window is built: its elements are laid out in the page by then. */
    init?(): void;
    /** Runs after `init` where the phone layer lies over the windows; adds what only a phone needs. */
    initOnPhone?(): void;
    /** Runs after each show. */
    onAppend?(): void;
    /** Runs before each hide. */
    onRemove?(): void;
    /** Gets the page's key presses while the window is shown; `false` cancels the key's default action. */
    onKeyDown?(event: KeyboardEvent): unknown;
    /** Runs after the screen has changed its size and the window was moved back into it. */
    onResize?(): void;
    /** Runs once a dragged window has come to rest. */
    onDragEnd?(): void;
    onShortCut?(command: ShortCutCommand): void;
    /** See key presses before every bubbling listener of the page. */
    captureKeyEvents?: boolean;
    gridSnap?: GridSnap;
    snapDuration?: number;
}

/** The registry that a window belongs to. */
export interface WindowManager {
    readonly components: ReadonlyMap<string, GUIComponent>;
}

/** A variant for each client date, a yyyymmdd number. */
export type DatedVariants<Variant> = Readonly<Record<number, Variant>>;

/** The layouts of one window, by what chooses them. */
export interface VersionDescriptor<Variant extends GUIComponent = GUIComponent> {
    readonly default: Variant;
    readonly common?: DatedVariants<Variant>;
    /** Only under the renewal rules. */
    readonly re?: DatedVariants<Variant>;
    /** Only under the rules before renewal. */
    readonly prere?: DatedVariants<Variant>;
    /** By job class name. */
    readonly job?: Readonly<Record<string, Variant>> & { readonly default: Variant };
}

/** One of the layouts that a descriptor names: only what they all have can be used. */
export type VariantOf<Descriptor> = Descriptor extends VersionDescriptor<infer Variant> ? Variant : never;

export interface UIControllerOperations<Variant extends GUIComponent> {
    /** Chooses the layout of the client date and the game-rules mode. */
    selectUIVersion(): void;
    selectUIVersionWithJob(jobClass: string): void;
    /** Chooses the layout that stands at exactly this date. */
    selectSpecificUIVersion(date: number): void;
    selectUIVersionDefault(): void;
    /** The chosen layout, or undefined before the first choice. */
    getUI(): Variant | undefined;
    /** Tells after every choice, also of the layout that was chosen already. */
    onLayoutChosen(listener: (layout: Variant) => void): () => void;
}

/** Stands for a window that has several layouts: everything but its own operations reaches the chosen one. */
export type UIController<Variant extends GUIComponent> = Variant & UIControllerOperations<Variant>;
