import { KeyState } from '../../core/input/KeyState';
import { listen } from '../../core/listen';
import { PreferenceStore, type Preferences } from '../../core/state/PreferenceStore';
import type { GUIComponent } from '../window/GUIComponent';
import type { ShortCutCommand } from '../window/windowTypes';
import { isWindowShown } from './isWindowShown';
import { consumeKey } from './keys';
import { type Placement, rememberPlacement, restorePlacement, saveRecord } from './placement';

const FOLDED = 'data-folded';

export interface FrameOptions<Fields> {
    /** The defaults of the window's preference record; without them nothing is stored. See `Placement`. */
    readonly defaults?: Fields | (() => Fields);
    /** The record's key; the window's name unless given. */
    readonly key?: string;
    /** The record's version; 1 unless given. */
    readonly version?: number;
    /** What closing does. Unless given, a window whose record has `show` is hidden and any other is removed. */
    readonly close?: 'hide' | 'remove' | (() => void);
    /** Escape closes the shown window; with "consume" nobody else gets the key then. */
    readonly escape?: boolean | 'consume';
    /** What the player moves the window by, ".titlebar" unless given; "body" is all of it. */
    readonly handle?: string | false;
    /** The window has come into view or gone out of it by `show`, `hide` or `toggle`. */
    onToggle?(isShown: boolean): void;
    onFold?(isFolded: boolean): void;
    /** What the title bar's middle button does in place of folding. */
    onMini?(): void;
    /** While another window places this one, its own place is neither restored nor stored. */
    isDocked?(): boolean;
}

/**
 * What most windows have around their content: the title bar's buttons, showing and hiding, Escape, "TOGGLE" and a
 * place that is remembered. It is a field of its window, and touches neither page nor storage before that is built.
 */
export class Frame<Fields extends object = object> {
    private readonly owner: GUIComponent;
    private readonly options: FrameOptions<Fields>;
    private stored: Preferences<Fields> | undefined;
    private isPutAway = false;

    constructor(owner: GUIComponent, options: FrameOptions<Fields> = {}) {
        this.owner = owner;
        this.options = options;
        if (options.escape) owner.onKeyDown ??= (event) => this.onKeyDown(event);
        owner.onShortCut ??= (command) => this.onShortCut(command);
        owner.onBuilt(() => this.wireTitleBar());
        owner.onShowing((wasInPage) => this.restore(wasInPage));
        owner.onHidden(() => this.save());
    }

    /** The preference record. The window changes its own fields in place; they are stored when it is removed. */
    get record(): Preferences<Fields> {
        const { defaults, key = this.owner.name, version = 1 } = this.options;
        this.stored ??= PreferenceStore.get(
            key,
            structuredClone(typeof defaults === 'function' ? defaults() : (defaults ?? {})) as Fields,
            version,
        );
        return this.stored;
    }

    /** In the page and not hidden. */
    get isShown(): boolean {
        return isWindowShown(this.owner);
    }

    /** The player had it open when it last left the page. Without a `show` in the record, only this run knows. */
    get wasLeftOpen(): boolean {
        const { _host: host } = this.owner;
        return this.placement.show ?? (host !== undefined && host.style.display !== 'none');
    }

    get isFolded(): boolean {
        return this.owner._host?.hasAttribute(FOLDED) ?? false;
    }

    /** Brings the window into view and to the front, and into the page if it is not there. */
    show(): void {
        const { owner } = this;
        const wasShown = this.isShown;
        this.isPutAway = false;
        if (!owner._host?.isConnected) owner.append();
        owner.ui?.show();
        owner.focus();
        if (!wasShown) this.options.onToggle?.(true);
    }

    /** Takes the window out of view; it stays in the page and keeps what it holds. */
    hide(): void {
        const wasShown = this.isShown;
        this.isPutAway = false;
        // Gives the map its pointer back: the browser only tells when the pointer moves again.
        this.owner._host?.dispatchEvent(new MouseEvent('mouseleave'));
        this.owner.ui?.hide();
        if (wasShown) this.options.onToggle?.(false);
    }

    /** Hides the window without the player's wish: its record says that it is open, and the next `append` shows it. */
    putAway(): void {
        if (!this.isShown) return;
        this.hide();
        this.isPutAway = true;
    }

    /** Undoes `putAway`, unless the player has closed the window since. */
    bringBack(): void {
        if (this.isPutAway) this.show();
    }

    /** What the close button and Escape do. */
    close(): void {
        const { close = 'show' in this.placement ? 'hide' : 'remove' } = this.options;
        if (close === 'hide') this.hide();
        else if (close === 'remove') this.owner.remove();
        else close();
    }

    toggle(): void {
        if (this.isShown) this.close();
        else this.show();
    }

    /** Folded, the window is its title bar: `.panel` and `.footer` are out of view. */
    setFolded(isFolded: boolean): void {
        if (isFolded === this.isFolded) return;
        this.owner._host?.toggleAttribute(FOLDED, isFolded);
        this.options.onFold?.(isFolded);
        this.owner._fixPositionOverflow();
    }

    /** For a window that has keys of its own to hand the others on to. */
    onKeyDown(event: KeyboardEvent): boolean {
        if (event.keyCode !== KeyState.ESCAPE || !this.isShown) return true;
        this.close();
        return this.options.escape === 'consume' ? consumeKey(event) : true;
    }

    onShortCut({ cmd }: ShortCutCommand): void {
        if (cmd === 'TOGGLE') this.toggle();
    }

    /** Stores the record with the window's present place. */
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
                button.addEventListener('click', action);
            }
        };
        wire('.titlebar .close, [data-close]', () => this.close());
        wire('.titlebar .mini', this.options.onMini ?? (() => this.setFolded(!this.isFolded)));
    }

    private restore(wasInPage: boolean): void {
        const { owner, placement } = this;
        // Appended once more: it stays as the player has it.
        if (wasInPage) this.remember();
        this.isPutAway = false;
        restorePlacement(owner, placement);
        if ('reduce' in placement) this.setFolded(Boolean(placement.reduce));
        // A phone ends the app without a word once it is out of sight, and a reload removes no window.
        owner.whileShown.add(listen(document, 'visibilitychange', () => document.hidden && this.save()));
        owner.whileShown.add(listen(window, 'pagehide', () => this.save()));
    }
}
