import { Disposables } from '../../core/Disposables';
import { listen } from '../../core/listen';
import { JOYSTICK_SETTINGS_EVENT, type JoystickSettings, toJoystickSettings } from '../gamepad/JoystickSettings';

const ACTIVE_CLASS = 'hvl-joystick-active';
const RETURN_TRANSITION = 'transform 35ms ease-out';
/** Parts of the way that the knob can go. */
const DEAD_ZONE = 0.06;
const MIN_DEAD_ZONE_PIXELS = 1;
/** The dead zone shrinks to this part while walking, so that a resting thumb doesn't stop and go. */
const WALKING_DEAD_ZONE = 0.75;
const MIN_FOLLOW = 0.75;
const MAX_FOLLOW = 1.25;
/** How far the base moves from its place, in parts of the pad's size. */
const MAX_DRIFT = 0.75;
const EDGE_PIXELS = 4;

interface Point {
    x: number;
    y: number;
}

interface ViewportSize {
    readonly width?: number;
    readonly height?: number;
}

interface TouchJoystickOptions {
    /** Takes the pointer. */
    readonly pad: HTMLElement;
    /** The knob. */
    readonly thumb: HTMLElement;
    /** Moves in follow mode; the knob's parent unless given. */
    readonly base?: HTMLElement;
    /** Gets a unit vector, x to the right and y upward, or (0, 0) at rest. */
    onVector(x: number, y: number): void;
    /** While it holds, no hold starts and a running one ends. */
    blocked?(): boolean;
    /** Read at each press. */
    getOptions?(): JoystickSettings;
    readonly events?: EventTarget;
    readonly doc?: Document;
    viewport?(): ViewportSize;
}

/** One finger on the pad, in pixels of the viewport. */
interface Hold {
    readonly pointerId: number;
    readonly settings: JoystickSettings;
    /** The pad's smaller side. */
    readonly size: number;
    readonly origin: Readonly<Point>;
    readonly center: Point;
    /** The farthest that the knob moves from the base's centre. */
    readonly travelRadius: number;
    readonly followRadius: number;
    /** The finger is outside the dead zone. */
    isMoving: boolean;
}

/** The lower end wins where the ends are crossed. */
const clamp = (value: number, min: number, max: number) => Math.max(min, Math.min(value, max));

const translate = (element: HTMLElement, x: number, y: number) => {
    element.style.transform = `translate(${x}px, ${y}px)`;
};

/** The centre of the base on one axis: near its place, and inside the viewport. */
function limitDrift(center: number, origin: number, size: number, viewportSize = Number.POSITIVE_INFINITY): number {
    const margin = size / 2 + EDGE_PIXELS;
    const drift = size * MAX_DRIFT;
    return clamp(center, Math.max(margin, origin - drift), Math.min(viewportSize - margin, origin + drift));
}

function startHold(pointerId: number, pad: DOMRect, thumbWidth: number, settings: JoystickSettings): Hold {
    const size = Math.min(pad.width, pad.height);
    const origin = { x: pad.left + pad.width / 2, y: pad.top + pad.height / 2 };
    const travelRadius = Math.max(1, size / 2 - thumbWidth / 2);
    const followRadius = travelRadius * clamp(100 / settings.sensitivity, MIN_FOLLOW, MAX_FOLLOW);
    return {
        pointerId,
        settings,
        size,
        origin,
        center: { ...origin },
        travelRadius,
        followRadius,
        isMoving: false,
    };
}

/** Moves the base so far that the finger lies on its circle again. */
function followFinger(hold: Hold, finger: Point, { width, height }: ViewportSize): void {
    const { center, origin, size, followRadius } = hold;
    const x = finger.x - center.x;
    const y = finger.y - center.y;
    const distance = Math.hypot(x, y);
    if (distance <= followRadius) return;
    const share = 1 - followRadius / distance;
    center.x = limitDrift(center.x + x * share, origin.x, size, width);
    center.y = limitDrift(center.y + y * share, origin.y, size, height);
}

/** An on-screen joystick, held by one pointer at a time. It gives the direction alone, not how far it is pushed. */
export class TouchJoystick {
    private readonly owned = new Disposables();
    private readonly options: TouchJoystickOptions;
    private readonly base: HTMLElement;
    private hold: Hold | undefined;

    constructor(options: TouchJoystickOptions) {
        const { pad, thumb, events = window, doc = document } = options;
        this.options = options;
        this.base = options.base ?? thumb.parentElement ?? thumb;
        this.keepStyles();
        pad.style.touchAction = 'none';

        const stop = () => this.stop();
        const lift = (event: PointerEvent) => this.lift(event);
        this.owned.add(listen<PointerEvent>(pad, 'pointerdown', (event) => this.press(event)));
        this.owned.add(listen<PointerEvent>(pad, 'pointermove', (event) => this.move(event)));
        this.owned.add(listen<PointerEvent>(pad, 'lostpointercapture', ({ pointerId }) => this.release(pointerId)));
        for (const target of [pad, events]) {
            this.owned.add(listen(target, 'pointerup', lift));
            this.owned.add(listen(target, 'pointercancel', lift));
        }
        for (const type of ['blur', 'resize', JOYSTICK_SETTINGS_EVENT]) this.owned.add(listen(events, type, stop));
        this.owned.add(listen(doc, 'visibilitychange', () => doc.hidden && this.stop()));
    }

    /** Ends the hold as if the finger had let go. */
    stop(): void {
        const { pad, thumb, onVector } = this.options;
        const { hold } = this;
        this.hold = undefined;
        for (const element of [thumb, this.base]) {
            element.style.transition = RETURN_TRANSITION;
            translate(element, 0, 0);
        }
        pad.classList.remove(ACTIVE_CLASS);
        if (!hold) return;
        onVector(0, 0);
        if (pad.hasPointerCapture(hold.pointerId)) pad.releasePointerCapture(hold.pointerId);
    }

    destroy(): void {
        this.stop();
        this.owned.dispose();
    }

    private keepStyles(): void {
        const { style: pad } = this.options.pad;
        const { style: thumb } = this.options.thumb;
        const { style: base } = this.base;
        const { touchAction } = pad;
        const { transition: thumbTransition } = thumb;
        const { transition, transform } = base;
        this.owned.add(() => {
            pad.touchAction = touchAction;
            thumb.transition = thumbTransition;
            Object.assign(base, { transition, transform });
        });
    }

    private press(event: PointerEvent): void {
        const { pad, thumb, blocked, getOptions } = this.options;
        const isOtherButton = event.pointerType === 'mouse' && event.button !== 0;
        if (this.hold || blocked?.() || isOtherButton) return;
        event.preventDefault();
        event.stopPropagation();
        const settings = toJoystickSettings(getOptions?.() ?? {});
        this.hold = startHold(event.pointerId, pad.getBoundingClientRect(), thumb.offsetWidth, settings);
        thumb.style.transition = 'none';
        this.base.style.transition = 'none';
        pad.classList.add(ACTIVE_CLASS);
        try {
            pad.setPointerCapture(event.pointerId);
        } catch {
            // Without the capture, the window's own events still end the hold.
        }
        this.move(event);
    }

    private move(event: PointerEvent): void {
        const { hold } = this;
        if (hold?.pointerId !== event.pointerId) return;
        if (this.options.blocked?.()) {
            this.stop();
            return;
        }
        event.preventDefault();
        event.stopPropagation();
        const { clientX, clientY } = event.getCoalescedEvents?.().at(-1) ?? event;
        this.point(hold, { x: clientX, y: clientY });
    }

    private point(hold: Hold, finger: Point): void {
        const { thumb, viewport, onVector } = this.options;
        const { settings, center, origin, travelRadius, followRadius } = hold;
        const isFollowing = settings.mode === 'follow';
        if (isFollowing) followFinger(hold, finger, viewport?.() ?? { width: innerWidth, height: innerHeight });

        const x = finger.x - center.x;
        const y = finger.y - center.y;
        const distance = Math.hypot(x, y);
        const scale = Math.min(isFollowing ? travelRadius / followRadius : 1, travelRadius / (distance || 1));
        translate(this.base, center.x - origin.x, center.y - origin.y);
        translate(thumb, x * scale, y * scale);

        const widest = Math.max(MIN_DEAD_ZONE_PIXELS, (travelRadius * DEAD_ZONE * 100) / settings.sensitivity);
        const wasMoving = hold.isMoving;
        hold.isMoving = distance > widest * (wasMoving ? WALKING_DEAD_ZONE : 1);
        if (hold.isMoving) onVector(x / distance, -y / distance);
        else if (wasMoving) onVector(0, 0);
    }

    private lift(event: PointerEvent): void {
        if (this.hold?.pointerId !== event.pointerId) return;
        event.preventDefault();
        event.stopPropagation();
        this.stop();
    }

    private release(pointerId: number): void {
        if (this.hold?.pointerId === pointerId) this.stop();
    }
}
