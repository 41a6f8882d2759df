import { Disposables } from '../../core/Disposables';
import { listen } from '../../core/listen';
import { PreferenceStore, type Preferences } from '../../core/state/PreferenceStore';
import { isLaidOut } from '../window/elementStyle';
import type { GUIComponent } from '../window/GUIComponent';
import { wasCoveredAt } from '../window/layers';
import type { ShortCutCommand, WindowKeeper } from '../window/windowTypes';
import { consumeKey, isEscape, takeEscape } from './keys';
import { onSinglePress } from './onSinglePress';
import { type Placement, rememberPlacement, restorePlacement, saveRecord } from './placement';

const FOLDED = 'data-folded';

export interface FrameOptions<Fields> {
    /** The defaults of the window's stored settings; without them, nothing is stored. See `Placement`. */
    readonly defaults?: Fields | (() => Fields);
    /** The key of the settings in the storage; the window's name by default. */
    readonly key?: string;
    /** The version of the settings; 1 by default. */
    readonly version?: number;
    /** Opens the window when `toggle` is called, for example by asking the server. By default, it is only shown. */
    readonly open?: () => void;
    /** Closes the window for the player, for example after asking the server. By default, it is only hidden. */
    readonly close?: () => void;
    /**
     * Whether Escape closes the window. Without this, it presses the window's own Close or Cancel, if there is one. With
     * "consume", no other handler gets the key.
     */
    readonly escape?: boolean | 'consume';
    /**
     * A selector for the part by which the player moves the window: ".titlebar" by default; "body" means the whole
     * window.
     */
    readonly handle?: string | false;
    onFold?(isFolded: boolean): void;
    /** Called for the title bar's middle button, which otherwise folds the window. */
    onMini?(): void;
    /** Whether another window decides this one's position. It is then neither restored nor stored. */
    isDocked?(): boolean;
}

/**
 * The parts that most windows have in common: the title bar's buttons, Escape, the command "TOGGLE", and a stored
 * position. A frame is a field of its window. It does nothing to the page or the storage before the window is built.
 */
export class Frame<Fields extends object = object> implements WindowKeeper {
    private readonly owner: GUIComponent;
    private readonly options: FrameOptions<Fields>;
    private readonly whileInPage = new Disposables();
    private stored: Preferences<Fields> | undefined;
    isPutAway = false;

    constructor(owner: GUIComponent, options: FrameOptions<Fields> = {}) {
        this.owner = owner;
        this.options = options;
        if (options.escape) owner.onKeyDown ??= (event) => this.onKeyDown(event);
        owner.onShortCut ??= (command) => this.onShortCut(command);
        owner.onBuilt(() => this.wireTitleBar());
        owner.keeper = this;
    }

    /** The window's stored settings. The window changes its own fields directly; they are saved when it is removed. */
    get record(): Preferences<Fields> {
        const { defaults, key = this.owner.name, version = 1 } = this.options;
        this.stored ??= PreferenceStore.get(
            key,
            structuredClone(typeof defaults === 'function' ? defaults() : (defaults ?? {})) as Fields,
            version,
        );
        return this.stored;
    }

    /**
     * Whether the window was open when the player last left the page. Without `show` in the settings, this is forgotten
     * when the page closes.
     */
    get wasLeftOpen(): boolean {
        const { _host: host } = this.owner;
        return this.placement.show ?? (host !== undefined && host.style.display !== 'none');
    }

    get isFolded(): boolean {
        return this.owner._host?.hasAttribute(FOLDED) ?? false;
    }

    get storesShow(): boolean {
        return this.options.defaults !== undefined && 'show' in this.record;
    }

    /** Hides the window for a while, although the player has it open. Its settings still say "open". */
    putAway(): void {
        if (!this.owner.isShown) return;
        this.owner.hide();
        this.isPutAway = true;
    }

    /** Brings the window into the page as the player has left it, or shows it again after `putAway`. */
    bringBack(): void {
        if (this.isPutAway) this.owner.show();
        else if (!this.owner._host?.isConnected) this.owner.append();
    }

    /** Closes the window, as the close button and Escape do. */
    close(): void {
        if (this.options.close) this.options.close();
        else this.owner.hide();
    }

    /** Opens the window, brings it to the front if it was covered, and otherwise closes it. */
    toggle(): void {
        if (this.owner.isShown) this.raise() || this.close();
        else if (this.options.open) this.options.open();
        else this.owner.show();
    }

    /**
     * Brings the window to the front if another one lay over a part of its close button or, without one, over its middle,
     * and back into view if it has stepped aside. Returns whether one of them was so.
     */
    raise(): boolean {
        const { owner } = this;
        const { _host: host } = owner;
        if (!host) return false;
        const button = owner.queryAll('.close').find(isLaidOut);
        const { left, top, width, height } = (button ?? host).getBoundingClientRect();
        const shares = button ? [0.1, 0.5, 0.9] : [0.5];
        const isCovered = shares.some((x) =>
            shares.some((y) => wasCoveredAt(host, left + width * x, top + height * y)),
        );
        const isOutOfSight = owner.isAside || isCovered;
        if (isOutOfSight) owner.focus();
        return isOutOfSight;
    }

    /** Folds or unfolds the window. A folded one shows only its title bar, without `.panel` and `.footer`. */
    setFolded(isFolded: boolean): void {
        if (isFolded === this.isFolded) return;
        this.owner._host?.toggleAttribute(FOLDED, isFolded);
        this.options.onFold?.(isFolded);
        this.owner._fixPositionOverflow();
    }

    /** Handles the frame's keys. A window with its own `onKeyDown` must call this for all other keys. */
    onKeyDown(event: KeyboardEvent): boolean {
        if (!isEscape(event) || !this.owner.isShown) return true;
        this.close();
        return this.options.escape === 'consume' ? consumeKey(event) : takeEscape(event);
    }

    onShortCut({ cmd }: ShortCutCommand): void {
        if (cmd === 'TOGGLE') this.toggle();
    }

    /** Saves the settings together with the window's current position. */
    save(): void {
        if (!this.options.defaults) return;
        this.remember();
        saveRecord(this.record);
    }

    private get placement(): Placement {
        return this.options.defaults && !this.options.isDocked?.() ? (this.record as Placement) : {};
    }

    private remember(): void {
        const { placement } = this;
        rememberPlacement(this.owner, placement, this.isFolded);
        if (this.isPutAway && 'show' in placement) placement.show = true;
    }

    private wireTitleBar(): void {
        const { owner } = this;
        const { handle = '.titlebar' } = this.options;
        if (handle) owner.draggable(handle === 'body' ? undefined : handle);
        const wire = (selector: string, action: () => void) => {
            for (const button of owner.queryAll(selector)) {
                button.dataset.noDrag = '';
                // A box may have closed over one of the window's own buttons. A double tap must not press both.
                if (button.matches('[data-close]')) onSinglePress(button, action);
                else button.addEventListener('click', action);
            }
        };
        wire('.titlebar .close, [data-close]', () => this.close());
        wire('.titlebar .mini', this.options.onMini ?? (() => this.setFolded(!this.isFolded)));
    }

    restore(wasInPage: boolean): void {
        const { owner, placement, whileInPage } = this;
        // The window was already in the page, so it stays as the player has it.
        if (wasInPage) this.remember();
        this.isPutAway = false;
        restorePlacement(owner, placement);
        if ('reduce' in placement) this.setFolded(Boolean(placement.reduce));
        // A phone may end a hidden app without any event, and a reload doesn't remove windows. So the settings are
        // saved here too.
        whileInPage.dispose();
        whileInPage.add(listen(document, 'visibilitychange', () => document.hidden && this.save()));
        whileInPage.add(listen(window, 'pagehide', () => this.save()));
    }

    leave(): void {
        this.whileInPage.dispose();
        this.save();
    }
}
