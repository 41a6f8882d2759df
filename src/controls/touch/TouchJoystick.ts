import { after } from '../../core/after';
import { Disposables } from '../../core/Disposables';
import { listen } from '../../core/listen';
import { isPressCover } from '../../ui/window/coverLastPress';
import { JOYSTICK_SETTINGS_EVENT, type JoystickSettings, toJoystickSettings } from './JoystickSettings';

const ACTIVE_CLASS = 'hvl-joystick-active';
const RETURN_TRANSITION = 'transform 35ms ease-out';
/** The dead zone in the middle, as a share of the distance that the knob can move. */
const DEAD_ZONE = 0.06;
const MIN_DEAD_ZONE_PIXELS = 1;
/**
 * While walking the dead zone shrinks to this share. Otherwise a thumb near its edge would stop and start the character
 * again and again.
 */
const WALKING_DEAD_ZONE = 0.75;
const MIN_FOLLOW = 0.75;
const MAX_FOLLOW = 1.25;
/** How far the base can move from its place, as a share of the pad's size. */
const MAX_DRIFT = 0.75;
const EDGE_PIXELS = 4;
/** A finger that comes down where something was just tapped, and is lifted sooner, has only tapped a second time. */
const SECOND_TAP_MS = 150;

interface Point {
    x: number;
    y: number;
}

interface ViewportSize {
    readonly width?: number;
    readonly height?: number;
}

interface TouchJoystickOptions {
    /** The area that reacts to the thumb. */
    readonly pad: HTMLElement;
    /** The knob, which moves with the thumb. */
    readonly thumb: HTMLElement;
    /** The disc under the knob, which moves in follow mode. By default it is the knob's parent. */
    readonly base?: HTMLElement;
    /**
     * Called with the direction as a vector of length 1 (x to the right, y upward), or with (0, 0) when the thumb
     * rests.
     */
    onVector(x: number, y: number): void;
    /** Returns the player's settings; asked at each press. */
    getOptions?(): JoystickSettings;
    readonly events?: EventTarget;
    readonly doc?: Document;
    viewport?(): ViewportSize;
}

/** One finger on the pad, in pixels of the viewport. */
interface Hold {
    readonly pointerId: number;
    readonly settings: JoystickSettings;
    /** The length of the pad's shorter side. */
    readonly size: number;
    readonly origin: Readonly<Point>;
    readonly center: Point;
    /** How far the knob can move from the base's centre. */
    readonly travelRadius: number;
    readonly followRadius: number;
    /** True while the finger is outside the dead zone. */
    isMoving: boolean;
    /** Where the finger is while it may still be lifted as a second tap. Until then, it gives no direction. */
    tapsAt?: Point;
}

/** Limits a value. If `max` is below `min`, the result is `min`. */
const clamp = (value: number, min: number, max: number) => Math.max(min, Math.min(value, max));

const translate = (element: HTMLElement, x: number, y: number) => {
    element.style.transform = `translate(${x}px, ${y}px)`;
};

/** Whether a press would fall on an element if nothing covered the place of the last press. */
function isBeneathCover(element: HTMLElement, { clientX, clientY }: PointerEvent): boolean {
    const root = element.getRootNode() as Document | ShadowRoot;
    const uncovered = document.elementsFromPoint(clientX, clientY).find((hit) => !isPressCover(hit));
    const isReached = root instanceof ShadowRoot ? uncovered === root.host : element.contains(uncovered ?? null);
    return isReached && root.elementsFromPoint(clientX, clientY).some((hit) => element.contains(hit));
}

/** Limits the centre of the base on one axis, so that it stays near its place and inside the viewport. */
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

/** Moves the base after a finger that has left its circle. */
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

/** A joystick on the screen for one finger at a time. It reports only the direction, not how far it is pushed. */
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
        const release = ({ pointerId }: PointerEvent) => this.release(pointerId);
        const onAnyPress = (event: PointerEvent) => {
            // The only finger on the screen. The one on the joystick was lifted while the page got no events.
            if (this.hold && event.isPrimary && event.pointerType === 'touch') this.stop();
            // A thumb that stays must walk, even if it came down right after a tap on something that lay over the pad.
            if (isPressCover(event.target) && isBeneathCover(pad, event)) this.press(event, true);
        };
        this.owned.add(listen(events, 'pointerdown', onAnyPress, { capture: true }));
        this.owned.add(listen<PointerEvent>(pad, 'pointerdown', (event) => this.press(event)));
        this.owned.add(listen<PointerEvent>(pad, 'pointermove', (event) => this.move(event)));
        this.owned.add(listen(pad, 'lostpointercapture', release));
        for (const target of [pad, events]) {
            // Other elements stop these events, and the finger may be lifted over one while the pad is out of the page.
            this.owned.add(listen(target, 'pointerup', release, { capture: true }));
            this.owned.add(listen(target, 'pointercancel', release, { capture: true }));
        }
        for (const type of ['blur', 'resize', JOYSTICK_SETTINGS_EVENT]) this.owned.add(listen(events, type, stop));
        this.owned.add(listen(doc, 'visibilitychange', () => doc.hidden && this.stop()));
    }

    /** Whether the finger is outside the dead zone. */
    get isPushed(): boolean {
        return this.hold?.isMoving === true;
    }

    /** Lets go of the joystick as if the finger had been lifted. */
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

    /** Takes the finger back after the pad was out of the page. Lets go of it if it was lifted meanwhile. */
    regainFinger(): void {
        if (!this.hold) return;
        try {
            this.options.pad.setPointerCapture(this.hold.pointerId);
        } catch {
            this.stop();
        }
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

    private press(event: PointerEvent, mayBeSecondTap = false): void {
        const { pad, thumb, getOptions } = this.options;
        const isOtherButton = event.pointerType === 'mouse' && event.button !== 0;
        if (this.hold || isOtherButton) return;
        event.preventDefault();
        event.stopPropagation();
        const settings = toJoystickSettings(getOptions?.() ?? {});
        const hold = startHold(event.pointerId, pad.getBoundingClientRect(), thumb.offsetWidth, settings);
        this.hold = hold;
        thumb.style.transition = 'none';
        this.base.style.transition = 'none';
        pad.classList.add(ACTIVE_CLASS);
        try {
            pad.setPointerCapture(event.pointerId);
        } catch {
            // The browser may refuse the capture. The listeners on the window still notice when the finger is lifted.
        }
        if (mayBeSecondTap) {
            hold.tapsAt = { x: event.clientX, y: event.clientY };
            after(SECOND_TAP_MS, () => this.endTap(hold));
        }
        this.move(event);
    }

    /** Follows a finger that has stayed for longer than a tap. */
    private endTap(hold: Hold): void {
        const finger = hold.tapsAt;
        hold.tapsAt = undefined;
        if (finger && this.hold === hold) this.point(hold, finger);
    }

    private move(event: PointerEvent): void {
        const { hold } = this;
        if (hold?.pointerId !== event.pointerId) return;
        event.preventDefault();
        event.stopPropagation();
        const { clientX, clientY } = event.getCoalescedEvents?.().at(-1) ?? event;
        const finger = { x: clientX, y: clientY };
        if (hold.tapsAt) hold.tapsAt = finger;
        else this.point(hold, finger);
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

    private release(pointerId: number): void {
        if (this.hold?.pointerId === pointerId) this.stop();
    }
}
