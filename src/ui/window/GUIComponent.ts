import { Disposables } from '../../core/Disposables';
import { Emitter } from '../../core/Emitter';
import { KeyState } from '../../core/input/KeyState';
import { MouseState } from '../../core/input/MouseState';
import { listen } from '../../core/listen';
import { Session } from '../../core/state/Session';
import { Cursor } from '../../renderer/cursor/Cursor';
import { applyAllDataAttributes, applyDataAttributes, resumeActiveWatches } from '../elements/applyDataAttributes';
import { WhenDrawn } from '../elements/WhenDrawn';
import { watchScrollAreas } from '../elements/watchScrollAreas';
import { expandKitMarkup } from '../kit/expandKitMarkup';
import itemStyles from '../kit/items/itemCells.css?raw';
import { isEscape, isTextField, isTyping, takeEscape } from '../kit/keys';
import kitStyles from '../kit/kitStyles.css?raw';
import { keepWithinReach } from '../kit/withinReach';
import { coverLastPress } from './coverLastPress';
import { dragWindow } from './dragWindow';
import { isLaidOut } from './elementStyle';
import { endHold, holdBack } from './holdBack';
import { holdPlace, joinPartner, type PlaceRule } from './holdPlace';
import { routeKeysTo } from './keyRouting';
import { isUnasked, Layer, leaveLayer, placeOnTop } from './layers';
import { createNoCursorStyle, hideNoCursorStyle, showNoCursorStyle } from './noCursorStyles';
import { pointCursor } from './pointCursor';
import { routePointer } from './routePointer';
import { shownFreezeWindows } from './shownFreezeWindows';
import { startPageLayer } from './startPageLayer';
import { UIProxy } from './UIProxy';
import { WindowLinks } from './WindowLinks';
import windowStyles from './windowStyles.css?raw';
import {
    type GridSnap,
    type MagnetFlags,
    MouseMode,
    type PhoneLook,
    type ShortCutCommand,
    type WindowHooks,
    type WindowKeeper,
    type WindowManager,
} from './windowTypes';

const PLACED_BY_HAND = 'data-placed-by-hand';
const EDITABLE = 'input,textarea,select,[contenteditable="true"]';
/** The buttons by which players leave a window. */
const WAYS_OUT = '.close, .cancel, [data-close]';

/** Fields that a clone creates for itself and never copies. */
const OWN_FIELDS: ReadonlySet<string> = new Set([
    'name',
    'magnet',
    'ui',
    '_host',
    '_shadow',
    '_container',
    '__loaded',
    '__preparing',
    '__active',
    'noCursorStyle',
    'whileShown',
    'stopKeys',
    'focusedBefore',
    'built',
    'shown',
    'hidden',
    'keeper',
    'whileInPage',
    'isToldShown',
    'isChanging',
    'isShowing',
]);

const createStyle = (text: string): HTMLStyleElement => {
    const style = document.createElement('style');
    style.textContent = text;
    return style;
};

/**
 * The base of every window: an element of the page with its own shadow root. It is built when it is first shown. After
 * that, it is only added to the page and removed from it. Windows are created while their modules load, so nothing here
 * uses the page before a window is built.
 */
export class GUIComponent implements WindowHooks {
    static readonly MouseMode = MouseMode;
    static readonly processDataAttrs = applyDataAttributes;

    readonly name: string;
    readonly phoneLook: PhoneLook;
    magnet: MagnetFlags = { TOP: false, BOTTOM: false, LEFT: false, RIGHT: false };
    mouseMode: MouseMode = MouseMode.STOP;
    /** Whether the window comes to the front when it gets the focus. */
    needFocus = true;
    /** Whether the window lies above everything that can be opened. */
    isUncovered = false;
    /** Whether the window stays in view while the player aims a skill, because its rows are targets. */
    holdsTargets = false;
    /** Whether the window is removed when the game changes to another screen, such as the next map. */
    endsWithScreen = true;
    /**
     * Whether the window stays in the page during a warp within the map and after a restored connection. Removing it
     * would lose the keyboard focus, open parts and the scroll positions of its lists.
     */
    staysAtWarp = false;
    /** Whether a field that the player types into keeps the keyboard, even if this window blocks the map. */
    sparesTyping = false;
    /** Whether Enter still works in the windows beneath, although this window freezes the map. */
    sparesEnter = false;
    /** Whether "Back" passes over this window, because it is a screen of its own and nothing lies behind it. */
    ignoresBack = false;
    /**
     * Whether the hidden window stays in the page, with its content. Unless a window says so itself, it stays if its
     * frame's settings have `show`.
     */
    staysInPage?: boolean;
    /** Stores how the player has left the window. The window's frame sets this. */
    keeper: WindowKeeper | undefined;
    manager: WindowManager | undefined;
    /** The window's element; undefined until the window is built. */
    ui: UIProxy | undefined;
    _host: HTMLElement | undefined;
    _shadow: ShadowRoot | undefined;
    _container: HTMLElement | undefined;
    __loaded = false;
    __preparing = false;
    /** Whether the window was appended and not removed since, even if it is hidden. Other modules ask `isShown`. */
    __active = false;
    /** Cleanups for timers, listeners outside the window and render callbacks. They run when the window is hidden. */
    readonly whileShown = new Disposables();

    /** Where the window stands, unless its place is remembered or in its styles. */
    placeRule?: PlaceRule;
    isDraggable = false;

    captureKeyEvents?: boolean;
    gridSnap?: GridSnap;
    snapDuration?: number;

    private readonly cssText: string;
    private readonly built = new Emitter();
    private readonly shown = new Emitter();
    private readonly hidden = new Emitter();
    private readonly whileInPage = new Disposables();
    /** Whether the last event told the listeners that the window is shown. */
    private isToldShown = false;
    /**
     * Whether the window is being appended. If it is shown or hidden meanwhile, the listeners are told only of the
     * result.
     */
    private isChanging = false;
    /** Whether `show` is appending the window, which is then visible whatever its settings say. */
    private isShowing = false;
    private noCursorStyle: HTMLStyleElement | undefined;
    private stopKeys: (() => void) | undefined;
    /** The element that had the keyboard before this window blocked the map. */
    private focusedBefore: Element | null = null;

    constructor(name: string, cssText = '', phoneLook: PhoneLook = {}) {
        this.name = name;
        this.cssText = cssText;
        this.phoneLook = phoneLook;
    }

    /** Creates or replaces a style sheet of the page with this id. */
    static reloadCSS(id: string, text: string): void {
        const styleId = `hmr-${id}`;
        let style = document.getElementById(styleId);
        if (!style) {
            style = createStyle('');
            style.id = styleId;
            document.head.append(style);
        }
        style.textContent = text;
    }

    render?(): string;
    init?(): void;
    initOnPhone?(): void;
    onAppend?(): void;
    onRemove?(): void;
    onKeyDown?(event: KeyboardEvent): unknown;
    onResize?(): void;
    onDragEnd?(): void;
    onShortCut?(command: ShortCutCommand): void;

    /** Calls a function when the window has been built, or at once if it already is. */
    onBuilt(listener: () => void): () => void {
        if (this.__loaded) listener();
        return this.built.on(listener);
    }

    /** Calls a function whenever the window has come into view, in whatever way. */
    onShown(listener: () => void): () => void {
        return this.shown.on(listener);
    }

    /** Calls a function whenever the window has gone out of view, in whatever way. */
    onHidden(listener: () => void): () => void {
        return this.hidden.on(listener);
    }

    /**
     * Whether the player has dragged the window, so that the rule for its place no longer holds. This is an attribute,
     * because style sheets also have such rules.
     */
    get isPlacedByHand(): boolean {
        return this._host?.hasAttribute(PLACED_BY_HAND) ?? false;
    }

    set isPlacedByHand(isPlaced: boolean) {
        this._host?.toggleAttribute(PLACED_BY_HAND, isPlaced);
    }

    /** Applies the data attributes of an element that was added after the window was built. */
    get parseHTML(): (this: HTMLElement) => void {
        return function () {
            applyDataAttributes(this);
        };
    }

    /** Whether the window is in the page and not hidden. This check is cheap: it doesn't build or lay out anything. */
    get isShown(): boolean {
        return this._host?.isConnected === true && this._host.style.display !== 'none';
    }

    /**
     * Whether the window is invisible for a while and lets presses through. Unlike a hidden window, it goes on with all
     * that it does: nothing typed is lost, and no trade or room is left. It returns at the latest when it comes to the
     * front.
     */
    get isAside(): boolean {
        return this._host?.style.visibility === 'hidden';
    }

    set isAside(isAside: boolean) {
        if (!this._host || isAside === this.isAside) return;
        this._host.style.visibility = isAside ? 'hidden' : '';
        // Without this, the map would ignore the pointer until it moves again.
        if (isAside) this._host.dispatchEvent(new MouseEvent('mouseleave'));
    }

    getRoot(): ShadowRoot | undefined {
        return this._shadow;
    }

    /** The first element of the window that matches; throws when there is none. Builds the window if necessary. */
    query<E extends HTMLElement = HTMLElement>(selector: string): E {
        this.prepare();
        const element = this._shadow?.querySelector<E>(selector);
        if (!element) throw new Error(`${this.name}::query() - No element "${selector}"`);
        return element;
    }

    /** All elements of the window that match. Builds the window if necessary. */
    queryAll<E extends HTMLElement = HTMLElement>(selector: string): E[] {
        this.prepare();
        return [...(this._shadow?.querySelectorAll<E>(selector) ?? [])];
    }

    /** Builds the window, if that hasn't happened yet. */
    prepare(): void {
        if (this.__loaded || this.__preparing) return;
        this.__preparing = true;
        try {
            this.build();
            this.__loaded = true;
        } catch (error) {
            this._host?.remove();
            hideNoCursorStyle(this.noCursorStyle);
            throw error;
        } finally {
            this.__preparing = false;
        }
        this.built.emit();
    }

    /** Shows the window in front of the others. If it is already shown, it only comes to the front. */
    show(): void {
        if (this.keeper) this.keeper.isPutAway = false;
        if (!this._host?.isConnected) {
            this.isShowing = true;
            try {
                this.append();
            } finally {
                this.isShowing = false;
            }
            // A window that has hidden itself while it was appended is shown now. One that has removed itself stays
            // closed.
            if (this.isShown || !this._host?.isConnected) return;
        }
        this.ui?.show();
        this.focus();
    }

    /** Hides the window. The window's own settings decide whether it stays in the page. */
    hide(): void {
        if (this.keeper) this.keeper.isPutAway = false;
        const letsPressesThrough = this.mouseMode === MouseMode.CROSS || this.isAside;
        if (this._host && !letsPressesThrough) coverLastPress(this._host);
        if (this.staysInPage ?? this.keeper?.storesShow) this.ui?.hide();
        else this.remove();
    }

    /**
     * Adds the window to an element, by default the page's body, as the player has left it: open or hidden. A selector
     * means its first match. To open a window, use `show`.
     */
    append(target?: string | Element): void {
        this.__active = true;
        if (!this.__loaded) {
            this.prepare();
            // The window stays closed if its own `init` has removed it again.
            if (this.__loaded && this.__active) this.append(target);
            return;
        }
        const parent = typeof target === 'string' ? document.querySelector(target) : (target ?? document.body);
        if (!parent || !this._host) {
            console.error('[GUIComponent] Unable to find target element for appending UI.');
            return;
        }
        this.isChanging = true;
        try {
            this.enterPage(this._host, parent);
        } finally {
            this.isChanging = false;
            // Appending has run the cleanups in `whileShown`, even if the window was already shown. So the listeners
            // are told again that it is shown.
            if (this.isShown) this.isToldShown = false;
            this.tellView();
        }
    }

    /** Takes the window out of the page. To close a window, use `hide`. */
    remove(): void {
        this.__active = false;
        if (!this.__loaded || !this._host?.isConnected) return;
        try {
            this.onRemove?.();
        } finally {
            // Even if `onRemove` fails, the window must disappear and the map must work again.
            this.leavePage(this._host);
        }
    }

    /** Brings the window to the front. */
    focus(): void {
        this.isAside = false;
        if (this.needFocus) this.placeOnTop();
    }

    /** Brings the window to the front, even if it ignores the focus. */
    placeOnTop(): void {
        if (!this.manager || !this._host) return;
        placeOnTop(this._host, this.isUncovered ? Layer.UNCOVERED : Layer.OPENED);
        if (!isUnasked()) endHold(this._host);
    }

    /**
     * Creates a window with another name and the same markup, styles and modes. It is built and registered separately.
     * With `copyAll`, it also gets all other fields; objects are shared.
     */
    clone(name: string, copyAll: true): this;
    clone(name: string, copyAll?: boolean): GUIComponent;
    clone(name: string, copyAll = false): GUIComponent {
        const clone = new GUIComponent(name, this.cssText, this.phoneLook);
        if (this.render) clone.render = this.render;
        clone.mouseMode = this.mouseMode;
        clone.needFocus = this.needFocus;
        if (!copyAll) return clone;
        const fields = Object.entries(this).filter(([field]) => !OWN_FIELDS.has(field));
        return Object.assign(Object.create(Object.getPrototypeOf(this)), clone, Object.fromEntries(fields));
    }

    /** Calls `onKeyDown` for the page's key presses. The only possible event is "keydown". */
    on(event: string): void {
        if (event.toLowerCase() !== 'keydown' || !this._host) return;
        this.off(event);
        this.stopKeys = routeKeysTo({
            element: this._host,
            isBeforeFields: Boolean(this.captureKeyEvents),
            isFocusless: !this.needFocus,
            isModal: this.mouseMode === MouseMode.FREEZE && this.onKeyDown !== undefined,
            sparesEnter: this.sparesEnter,
            ignoresBack: this.ignoresBack,
            onKeyDown: (keyEvent) => (this.onKeyDown ? this.onKeyDown(keyEvent) : this.closeByEscape(keyEvent)),
            pressClose: () => this.pressClose(),
        });
    }

    off(event: string): void {
        if (event.toLowerCase() !== 'keydown') return;
        this.stopKeys?.();
        this.stopKeys = undefined;
    }

    /**
     * Presses the button by which the player leaves the window, and returns whether there is one. Escape does this in a
     * window that handles no keys, and "Back" also in one that makes no use of Escape.
     */
    pressClose(): boolean {
        const button = this.queryAll(WAYS_OUT).find(isLaidOut);
        button?.click();
        return button !== undefined;
    }

    /** Whether the player types into a field of the window. */
    isEditableFocused(): boolean {
        return this._shadow?.activeElement?.matches(EDITABLE) ?? false;
    }

    /** Replaces the window's own style sheet. */
    reloadCSS(text: string): void {
        const style = this._shadow?.querySelector('style[data-component]');
        if (style) style.textContent = text;
    }

    /**
     * Lets the player move the window by a handle: a selector, an element, or the first element of a list. By default,
     * it is the whole window.
     */
    draggable(handle?: string | HTMLElement | ArrayLike<HTMLElement>): this {
        if (!this._host || !this._shadow) return this;
        this.isDraggable = true;
        // The host element stops touch events, so the handler must be on an element inside it.
        let element: HTMLElement | null | undefined = this._container;
        if (typeof handle === 'string') element = this._shadow.querySelector<HTMLElement>(handle);
        else if (handle) element = handle instanceof HTMLElement ? handle : handle[0];
        if (element) dragWindow(this, this._host, element);
        return this;
    }

    /** Keeps the window within reach and in its place, and a draggable one in the screen. */
    _fixPositionOverflow(): void {
        this.fitToScreen();
        holdPlace(this);
    }

    _processAllDataAttrs(deferImages: boolean): void {
        if (this._shadow) applyAllDataAttributes(this._shadow, deferImages);
    }

    _setupScrollbars(): void {
        if (this._shadow && this._container) this.whileInPage.add(watchScrollAreas(this._shadow, this._container));
    }

    private build(): void {
        startPageLayer();
        const host = document.createElement('div');
        this._host = host;
        host.id = this.name;
        Object.assign(host.style, { display: 'block', position: 'absolute', zIndex: String(Layer.OPENED) });
        this._shadow = host.attachShadow({ mode: 'open' });
        WindowLinks.phoneLayer?.restyleWindowRoot(this._shadow, this);

        this._shadow.append(createStyle(windowStyles), createStyle(kitStyles + itemStyles));
        this.noCursorStyle = createNoCursorStyle();
        this._shadow.append(this.noCursorStyle);
        const ownStyle = createStyle(this.cssText);
        ownStyle.dataset.component = this.name;
        this._container = document.createElement('div');
        this._container.className = 'ui-component-root';
        this._shadow.append(ownStyle, this._container);
        if (this.render) this._container.innerHTML = this.render();
        expandKitMarkup(this._container);
        this._processAllDataAttrs(true);
        const onShow = (wasHidden: boolean) => {
            this._fixPositionOverflow();
            if (wasHidden && host.isConnected) {
                if (isUnasked()) this.holdBack(host);
                this.focus();
            }
            this.tellView();
        };
        this.ui = new UIProxy(host, { onShow, onHide: () => this.tellView() });

        // The element is added to the page first, so that `init` can measure its content.
        document.body.append(host);
        this.init?.();
        routePointer(host, this.mouseMode, () => this.focus());
        pointCursor(this._container);
        host.remove();
        WhenDrawn.suspend(host);
        hideNoCursorStyle(this.noCursorStyle);
    }

    /**
     * Shrinks the window if it is larger than the screen. One that lets the pointer through has no controls and may be
     * larger.
     */
    private fitToScreen(): boolean {
        if (!this._host || (this.mouseMode === MouseMode.CROSS && !this.isDraggable)) return false;
        return keepWithinReach(this._host, this.isDraggable);
    }

    private watchSize(host: HTMLElement): void {
        const refit = () => this._fixPositionOverflow();
        const watch = new ResizeObserver(refit);
        watch.observe(host);
        this.whileInPage.add(() => watch.disconnect());
        this.whileInPage.add(listen(window, 'resize', refit));
    }

    private enterPage(host: HTMLElement, parent: Element): void {
        const wasInPage = host.isConnected;
        // Adding an element again would reset the scroll positions of its lists.
        if (host.parentNode !== parent) parent.append(host);
        this.resumeContent(host);
        this.on('keydown');
        const isFreezing = this.mouseMode === MouseMode.FREEZE && !isUnasked();
        if (isFreezing) this.freezeMap();
        // If the window wasn't removed since an earlier `append`, the cleanups of that one have yet to run.
        this.whileInPage.dispose();
        this.whileShown.dispose();
        if (isUnasked()) this.holdBack(host);
        const focused = KeyState.getDeepActiveElement();
        this.keeper?.restore(wasInPage);
        if (this.isShowing) host.style.display = '';
        this.onAppend?.();
        if (isFreezing && !wasInPage) this.takeKeyboard(host, focused);
        // A window that stands beside another one returns to that place whenever it opens, even if the player has
        // dragged it away. Those that take items stay where they were dragged.
        if (!wasInPage && !this.placeRule?.at && !this.phoneLook.takesItems) this.isPlacedByHand = false;
        this.whileInPage.add(joinPartner(this));
        this._setupScrollbars();
        this.watchSize(host);
        this._fixPositionOverflow();
        this.focus();
    }

    /** Keeps presses from the window, and lets the map go on, until the player has seen it. */
    private holdBack(host: HTMLElement): void {
        const onReady = () => {
            if (this.mouseMode !== MouseMode.FREEZE) return;
            this.freezeMap();
            this.takeKeyboard(host, KeyState.getDeepActiveElement());
        };
        this.whileShown.add(holdBack(host, onReady));
    }

    private closeByEscape(event: KeyboardEvent): boolean {
        return isEscape(event) && this.pressClose() ? takeEscape(event) : true;
    }

    /** Tells the listeners when the window has come into view or gone out of it. */
    private tellView(): void {
        const { isShown } = this;
        if (this.isChanging || this.__preparing || isShown === this.isToldShown) return;
        this.isToldShown = isShown;
        if (isShown) {
            this.shown.emit();
            return;
        }
        // Without a `mouseleave`, the map would ignore the pointer until it moves again.
        if (this._host?.isConnected) this._host.dispatchEvent(new MouseEvent('mouseleave'));
        this.whileShown.dispose();
        this.hidden.emit();
    }

    private resumeContent(host: HTMLElement): void {
        WhenDrawn.resume(host);
        showNoCursorStyle(this.noCursorStyle);
        if (this._shadow) resumeActiveWatches(this._shadow);
    }

    private freezeMap(): void {
        shownFreezeWindows.add(this);
        MouseState.intersect = false;
        Session.FreezeUI = true;
        WindowLinks.entities?.setOverEntity(null);
        Cursor.setType(Cursor.ACTION.DEFAULT);
    }

    private leavePage(host: HTMLElement): void {
        this.off('keydown');
        this.dispatchRemoval(host);
        host.remove();
        leaveLayer(host);
        WhenDrawn.suspend(host);
        hideNoCursorStyle(this.noCursorStyle);
        if (shownFreezeWindows.delete(this) && shownFreezeWindows.size === 0) {
            MouseState.intersect = true;
            Session.FreezeUI = false;
        }
        this.returnKeyboard();
        this.whileInPage.dispose();
        this.whileShown.dispose();
        this.keeper?.leave();
        this.tellView();
    }

    private takeKeyboard(host: HTMLElement, focused: Element | null): void {
        if (this.sparesTyping && isTyping()) return;
        this.focusedBefore = focused;
        if (host.contains(document.activeElement)) return;
        host.tabIndex = -1;
        host.focus({ preventScroll: true });
    }

    private returnKeyboard(): void {
        const element = this.focusedBefore;
        this.focusedBefore = null;
        if (!(element instanceof HTMLElement) || document.activeElement !== document.body) return;
        // On a phone, focusing a text field would open the on-screen keyboard again.
        if (!Session.isTouchDevice || !isTextField(element)) element.focus({ preventScroll: true });
    }

    /** Tells listeners inside the window that it leaves the page, so that they can free what they use outside. */
    private dispatchRemoval(host: HTMLElement): void {
        for (const element of [host, ...(this._shadow?.querySelectorAll('*') ?? [])]) {
            element.dispatchEvent(new Event('x_remove'));
        }
    }
}
