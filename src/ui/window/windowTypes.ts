import type { GUIComponent } from './GUIComponent';

/** How the map reacts to the mouse while a window is shown. */
export const MouseMode = Object.freeze({
    /** The window doesn't affect the map's mouse input. */
    CROSS: 0,
    /** Nothing on the map is under the pointer while it is over the window. */
    STOP: 1,
    /** The map takes no input at all while the window is shown. */
    FREEZE: 2,
} as const);

export type MouseMode = (typeof MouseMode)[keyof typeof MouseMode];

/** The screen edges to which a window sticks. */
export interface MagnetFlags {
    TOP: boolean;
    BOTTOM: boolean;
    LEFT: boolean;
    RIGHT: boolean;
}

/** The grid to which a dragged window moves at the end, in pixels. */
export interface GridSnap {
    readonly width: number;
    readonly height: number;
    readonly padX?: number;
    readonly padY?: number;
}

/** An entry of the key table, as the window gets it that runs the command. */
export interface ShortCutCommand {
    readonly component?: string;
    readonly cmd: string;
}

/**
 * The look of a window on a phone. Without any of these, the window keeps its form, and its title bar, buttons and
 * fields grow until a thumb can hit them.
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
    /** CSS rules for the phone only. They override the window's other rules. */
    readonly sheet?: string;
    /** The drawing in a panel's title bar, as SVG text. */
    readonly badge?: string;
    /** Whether the panel has dark colours. */
    readonly isNavy?: boolean;
    /** Whether the player drags items from the inventory into this window. Both windows must then be visible. */
    readonly takesItems?: boolean;
}

/** Functions and fields that a window may define. The window framework uses those that exist. */
export interface WindowHooks {
    /** Returns the window's markup. */
    render?(): string;
    /** Called once, when the window is built and its elements are laid out in the page. */
    init?(): void;
    /** Called after `init` if there is the phone layer. For things that only a phone needs. */
    initOnPhone?(): void;
    /** Called each time after the window is shown. */
    onAppend?(): void;
    /** Called each time before the window is hidden. */
    onRemove?(): void;
    /** Called for key presses while the window is shown. Returning `false` prevents the key's default action. */
    onKeyDown?(event: KeyboardEvent): unknown;
    /** Called after the screen's size has changed and the window was moved back into it. */
    onResize?(): void;
    /** Called when a dragged window has reached its final position. */
    onDragEnd?(): void;
    onShortCut?(command: ShortCutCommand): void;
    /** Whether the window gets key presses before all other listeners of the page. */
    captureKeyEvents?: boolean;
    gridSnap?: GridSnap;
    snapDuration?: number;
}

/** Remembers whether the player has left a window open, and where. The window's frame does this. */
export interface WindowKeeper {
    /** Whether the stored settings say if the window is open. */
    readonly storesShow: boolean;
    /** Whether the window is hidden for a while, although the player has it open. */
    isPutAway: boolean;
    /** Gives the window its stored state. Called when it comes into the page, or is added to it again. */
    restore(wasInPage: boolean): void;
    /** Called after the window has left the page. */
    leave(): void;
}

/** The list of windows to which this window belongs. */
export interface WindowManager {
    readonly components: ReadonlyMap<string, GUIComponent>;
}

/** A variant for each client date, a yyyymmdd number. */
export type DatedVariants<Variant> = Readonly<Record<number, Variant>>;

/** The layouts of a window, by the value that decides between them. */
export interface VersionDescriptor<Variant extends GUIComponent = GUIComponent> {
    readonly default: Variant;
    readonly common?: DatedVariants<Variant>;
    /** Layouts for the renewal rules only. */
    readonly re?: DatedVariants<Variant>;
    /** Layouts for the rules before renewal only. */
    readonly prere?: DatedVariants<Variant>;
    /** Layouts by the name of the job class. */
    readonly job?: Readonly<Record<string, Variant>> & { readonly default: Variant };
}

/** One of the layouts in a descriptor. Only members that all of them have can be used. */
export type VariantOf<Descriptor> = Descriptor extends VersionDescriptor<infer Variant> ? Variant : never;

export interface UIControllerOperations<Variant extends GUIComponent> {
    /** Chooses the layout of the client date and the game-rules mode. */
    selectUIVersion(): void;
    selectUIVersionWithJob(jobClass: string): void;
    /** Chooses the layout with exactly this date. */
    selectSpecificUIVersion(date: number): void;
    selectUIVersionDefault(): void;
    /** The chosen layout, or undefined before the first choice. */
    getUI(): Variant | undefined;
    /** Calls a function after every choice, even if the layout stays the same. */
    onLayoutChosen(listener: (layout: Variant) => void): () => void;
}

/**
 * An object for a window with several layouts. Except for the functions above, everything reaches the chosen layout.
 */
export type UIController<Variant extends GUIComponent> = Variant & UIControllerOperations<Variant>;
