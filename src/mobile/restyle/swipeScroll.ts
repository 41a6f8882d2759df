import { listen } from '../../core/listen';
import { getScale } from '../../ui/kit/withinReach';
import { hideRootScrollbars } from './hideRootScrollbars';

const DRAG_FROM_PX = 6;
/** A finger that has rested this long before it is lifted flings nothing. */
const REST_MS = 100;
/** Speeds are in pixels a millisecond. */
const MAX_SPEED = 2.5;
const FLING_SPEED = 0.08;
const STOP_SPEED = 0.04;
/** What is left of the speed after `FRICTION_MS`. */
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
    /** "y" unless given; with "auto" each gesture goes the way that the content overflows. */
    readonly axis?: Axis | 'auto';
    /** A drag may begin on a button or link. */
    readonly allowButtons?: boolean;
    /** Sideways, a swipe turns one page of the element's width and no more. */
    readonly isPaged?: boolean;
}

interface Drag {
    readonly pointerId: number;
    readonly start: Point;
    readonly scrollAtStart: Point;
    /** A window that is too large for the screen is drawn smaller. */
    readonly scale: number;
    /** The first movement decides the axis. */
    readonly isAxisOpen: boolean;
    last: Point;
    lastTime: number;
    speed: number;
    hasMoved: boolean;
}

const overflowsX = (element: Element) => element.scrollWidth > element.clientWidth + 1;
const overflowsY = (element: Element) => element.scrollHeight > element.clientHeight + 1;
const getPath = (event: Event) => event.composedPath().filter((target) => target instanceof Element);

/** An inner list that has nothing to scroll leaves the finger to the one around it. */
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
        // What the finger came down on loses its own capture when the surface takes over.
        listen<PointerEvent>(element, 'lostpointercapture', (event) => event.target === element && this.onEnd(event));
        listen<MouseEvent>(element, 'click', (event) => this.onClick(event), { capture: true });
    }

    private onDown(event: PointerEvent): void {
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
        if (!event.isPrimary || event.button !== 0 || inner.some((target) => target.matches(refusing))) return;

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
        // The button was released elsewhere, or the finger has lifted an item out of the list.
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

    /** A click by keyboard or gamepad has no count, and belongs to no gesture. */
    private onClick(event: MouseEvent): void {
        if (!this.swallowsClick || event.detail === 0) return;
        this.swallowsClick = false;
        event.preventDefault();
        event.stopImmediatePropagation();
    }

    /** Glides to the page that lies the way of the fling, or without one to the nearest. */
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
        // Kept here, since the element rounds it.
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

/** Lets an element be scrolled by dragging it, and coast after a flick, for as long as it lives. */
export function makeSwipeSurface(element: HTMLElement, options: SwipeOptions = {}): void {
    const { axis = 'y', allowButtons = false, isPaged = false } = options;
    if (element.matches(SURFACE)) return;
    element.dataset.hvlSwipeReady = 'true';
    element.classList.add('hvl-swipe-surface');
    element.style.touchAction = 'none';
    element.style.userSelect = 'none';
    new SwipeSurface(element, { axis, allowButtons, isPaged }).attach();
}

/** Gives a list of a window or of the page dragging in place of its scroll bars. */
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

/** From now on, whatever scrolls becomes a swipe surface at its first touch, before that touch reaches it. */
export function installPanelSwipes(): void {
    const { dataset } = document.documentElement;
    if (dataset.hvlPanelSwipes) return;
    dataset.hvlPanelSwipes = 'true';
    hideRootScrollbars(document);
    listen(document, 'pointerdown', adoptScrollArea, { capture: true });
}
