import { listen } from '../../core/listen';
import { getScale } from '../../ui/kit/withinReach';
import { hideRootScrollbars } from './hideRootScrollbars';

const DRAG_FROM_PX = 6;
/** The list doesn't coast if the finger has rested for this long before it is lifted. */
const REST_MS = 100;
/** The highest speed after a flick. All speeds are in pixels per millisecond. */
const MAX_SPEED = 2.5;
const FLING_SPEED = 0.08;
const STOP_SPEED = 0.04;
/** The share of the speed that is left after `FRICTION_MS`. */
const FRICTION = 0.94;
const FRICTION_MS = 16;
const MAX_STEP_MS = 32;
const PAGE_TURN_MS = 200;

const SURFACE = '[data-hvl-swipe-ready]';
const FIELDS = 'input, select, textarea';
const PHONE_CONTROLS = '#joystickContainer, #buttonContainer, .touch-floating, .touch-move-tools, .touch-move-shield';

type Axis = 'x' | 'y';
type Point = Record<Axis, number>;

const SCROLL = { x: 'scrollLeft', y: 'scrollTop' } as const;

interface SwipeOptions {
    /** The direction of scrolling, "y" by default. With "auto", it depends on where the content overflows. */
    readonly axis?: Axis | 'auto';
    /** Whether a drag may begin on a button or link. */
    readonly allowButtons?: boolean;
    /** Whether a sideways swipe turns exactly one page, as wide as the element. */
    readonly isPaged?: boolean;
}

interface Drag {
    readonly pointerId: number;
    readonly start: Point;
    readonly scrollAtStart: Point;
    /** The scale at which the window is drawn. It is below 1 for a window that is larger than the screen. */
    readonly scale: number;
    /** Whether the axis is still undecided. The first movement decides it. */
    readonly isAxisOpen: boolean;
    last: Point;
    lastTime: number;
    speed: number;
    hasMoved: boolean;
}

const overflowsX = (element: Element) => element.scrollWidth > element.clientWidth + 1;
const overflowsY = (element: Element) => element.scrollHeight > element.clientHeight + 1;
const getPath = (event: Event) => event.composedPath().filter((target) => target instanceof Element);

/** Whether an inner list scrolls by itself. If its content fits, the list around it scrolls instead. */
const scrollsItself = (element: Element) => element.matches(SURFACE) && (overflowsX(element) || overflowsY(element));

class SwipeSurface {
    private readonly element: HTMLElement;
    private readonly options: Required<SwipeOptions>;
    private axis: Axis = 'y';
    private drag: Drag | undefined;
    private swallowsClick = false;
    private coastFrame = 0;

    constructor(element: HTMLElement, options: Required<SwipeOptions>) {
        this.element = element;
        this.options = options;
    }

    attach(): void {
        const { element } = this;
        const phase = { capture: this.options.allowButtons };
        listen<PointerEvent>(element, 'pointerdown', (event) => this.onDown(event), phase);
        listen<PointerEvent>(element, 'pointermove', (event) => this.onMove(event), phase);
        for (const type of ['pointerup', 'pointercancel']) {
            listen<PointerEvent>(element, type, (event) => this.onEnd(event), phase);
        }
        // When the list takes over the pointer, it also hears that the touched element inside has lost it. Only a loss
        // by the list itself ends the drag.
        listen<PointerEvent>(element, 'lostpointercapture', (event) => event.target === element && this.onEnd(event));
        listen<MouseEvent>(element, 'click', (event) => this.onClick(event), { capture: true });
    }

    private onDown(event: PointerEvent): void {
        // One finger at a time drags the list. A primary one is alone on the screen, so the end of the last drag was missed.
        if (this.drag && !event.isPrimary) return;
        const { element } = this;
        const { axis, allowButtons } = this.options;
        this.drag = undefined;
        this.swallowsClick = false;
        const path = getPath(event);
        const inner = path.slice(0, path.indexOf(element));
        if (inner.some(scrollsItself)) return;
        this.stopCoasting();
        const refusing = allowButtons ? FIELDS : `${FIELDS}, button, a`;
        if (event.button !== 0 || inner.some((target) => target.matches(refusing))) return;

        const [isWide, isHigh] = [overflowsX(element), overflowsY(element)];
        if (axis === 'auto') this.axis = isWide && !isHigh ? 'x' : 'y';
        else this.axis = axis;
        const start = { x: event.clientX, y: event.clientY };
        this.drag = {
            pointerId: event.pointerId,
            start,
            scrollAtStart: { x: element.scrollLeft, y: element.scrollTop },
            scale: getScale(element),
            isAxisOpen: axis === 'auto' && isWide && isHigh,
            last: start,
            lastTime: event.timeStamp,
            speed: 0,
            hasMoved: false,
        };
    }

    private onMove(event: PointerEvent): void {
        const { drag, element } = this;
        if (drag?.pointerId !== event.pointerId) return;
        // The drag ends if the mouse button was released outside, or if the finger is dragging an item out of the list.
        if (!drag.hasMoved && (event.buttons === 0 || window._OBJ_DRAG_)) {
            this.drag = undefined;
            return;
        }
        const point = { x: event.clientX, y: event.clientY };
        const way = { x: point.x - drag.start.x, y: point.y - drag.start.y };
        if (!drag.hasMoved) {
            if (drag.isAxisOpen) this.axis = Math.abs(way.x) > Math.abs(way.y) ? 'x' : 'y';
            if (Math.abs(way[this.axis]) < DRAG_FROM_PX) return;
            drag.hasMoved = true;
            element.setPointerCapture(drag.pointerId);
            element.classList.add('is-dragging');
        }
        event.preventDefault();
        event.stopPropagation();
        const { axis } = this;
        element[SCROLL[axis]] = drag.scrollAtStart[axis] - way[axis] / drag.scale;
        drag.speed = (drag.last[axis] - point[axis]) / drag.scale / Math.max(1, event.timeStamp - drag.lastTime);
        drag.last = point;
        drag.lastTime = event.timeStamp;
    }

    private onEnd({ type, pointerId, timeStamp }: PointerEvent): void {
        const { drag, element } = this;
        if (drag?.pointerId !== pointerId) return;
        this.drag = undefined;
        this.swallowsClick = drag.hasMoved;
        if (element.hasPointerCapture(pointerId)) element.releasePointerCapture(pointerId);
        const isFling =
            type === 'pointerup' && timeStamp - drag.lastTime <= REST_MS && Math.abs(drag.speed) > FLING_SPEED;
        if (this.options.isPaged && this.axis === 'x' && drag.hasMoved) {
            this.turnPage(drag.scrollAtStart.x, isFling ? Math.sign(drag.speed) : 0);
        } else if (isFling) {
            this.coast(Math.max(-MAX_SPEED, Math.min(drag.speed, MAX_SPEED)));
        } else {
            this.stopCoasting();
        }
    }

    /** Cancels the click that follows a swipe. Clicks by keyboard or gamepad have `detail` 0, and are let through. */
    private onClick(event: MouseEvent): void {
        if (!this.swallowsClick || event.detail === 0) return;
        this.swallowsClick = false;
        event.preventDefault();
        event.stopImmediatePropagation();
    }

    /** Glides to the next page in the direction of a flick, or to the nearest page if there was none. */
    private turnPage(scrollAtStart: number, way: number): void {
        const { element } = this;
        const { scrollLeft: from, clientWidth: width } = element;
        const first = Math.round(scrollAtStart / width);
        const to = width * Math.max(first - 1, Math.min(Math.round(from / width + way / 2), first + 1));
        const startTime = performance.now();
        const step = (time: number) => {
            const share = Math.max(0, Math.min((time - startTime) / PAGE_TURN_MS, 1));
            element.scrollLeft = to + (from - to) * (1 - share) ** 2;
            if (share < 1) this.coastFrame = requestAnimationFrame(step);
            else this.stopCoasting();
        };
        this.coastFrame = requestAnimationFrame(step);
    }

    private coast(startSpeed: number): void {
        const { element } = this;
        const scroll = SCROLL[this.axis];
        let speed = startSpeed;
        // The exact position is kept here, since the element rounds it.
        let position = element[scroll];
        let lastTime = performance.now();
        const step = (time: number) => {
            const stepMs = Math.max(0, Math.min(time - lastTime, MAX_STEP_MS));
            lastTime = time;
            position += speed * stepMs;
            element[scroll] = position;
            speed *= FRICTION ** (stepMs / FRICTION_MS);
            const isAtEnd = Math.abs(element[scroll] - position) > 1;
            if (isAtEnd || Math.abs(speed) < STOP_SPEED || !element.isConnected || document.hidden) this.stopCoasting();
            else this.coastFrame = requestAnimationFrame(step);
        };
        this.coastFrame = requestAnimationFrame(step);
    }

    private stopCoasting(): void {
        cancelAnimationFrame(this.coastFrame);
        this.element.classList.toggle('is-dragging', false);
    }
}

/** Makes an element scroll when it is dragged, and coast after a flick. */
export function makeSwipeSurface(element: HTMLElement, options: SwipeOptions = {}): void {
    const { axis = 'y', allowButtons = false, isPaged = false } = options;
    if (element.matches(SURFACE)) return;
    element.dataset.hvlSwipeReady = 'true';
    element.classList.add('hvl-swipe-surface');
    element.style.touchAction = 'none';
    element.style.userSelect = 'none';
    new SwipeSurface(element, { axis, allowButtons, isPaged }).attach();
}

/** Makes a list scroll by dragging, and hides the scroll bars around it. */
export function enableSwipeScroll(element: HTMLElement): void {
    if (element.matches(FIELDS)) return;
    hideRootScrollbars(element.getRootNode());
    makeSwipeSurface(element, { axis: 'auto', allowButtons: true });
}

function isScrollArea(element: Element): boolean {
    const allows = (side: 'overflowX' | 'overflowY') => /^(auto|scroll)$/.test(getComputedStyle(element)[side]);
    if (overflowsX(element) && allows('overflowX')) return true;
    if (!overflowsY(element)) return false;
    return allows('overflowY') || element.querySelector(':scope > .wo-custom-scrollbar') !== null;
}

function adoptScrollArea(event: PointerEvent): void {
    if (event.pointerType === 'mouse' && event.button !== 0) return;
    for (const element of getPath(event)) {
        if (element.matches(`${FIELDS}, ${PHONE_CONTROLS}, ${SURFACE}`)) return;
        if (element instanceof HTMLElement && isScrollArea(element)) {
            enableSwipeScroll(element);
            return;
        }
    }
}

/**
 * Makes every scrolling element scroll by dragging. Each one is prepared at its first touch, before it gets that touch.
 */
export function installPanelSwipes(): void {
    const { dataset } = document.documentElement;
    if (dataset.hvlPanelSwipes) return;
    dataset.hvlPanelSwipes = 'true';
    hideRootScrollbars(document);
    listen(document, 'pointerdown', adoptScrollArea, { capture: true });
}
