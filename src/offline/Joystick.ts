import { listen } from '../core/listen';
import { getPageElement } from '../launcher/getPageElement';

/** The reach of the knob, as a part of the pad's width. */
const REACH = 0.32;
/** A push shorter than this share of the reach is ignored. */
const DEAD_ZONE = 0.15;

/** The pointer that holds the stick. */
let holder: number | undefined;

function track({ pointerId, clientX, clientY }: PointerEvent): void {
    if (pointerId !== holder) return;
    const box = getPageElement('move-pad').getBoundingClientRect();
    const reach = box.width * REACH;
    const dx = (clientX - box.left - box.width / 2) / reach;
    const dy = (clientY - box.top - box.height / 2) / reach;
    const distance = Math.hypot(dx, dy);
    const scale = 1 / Math.max(1, distance);
    const isPushed = distance >= DEAD_ZONE;
    Joystick.x = isPushed ? dx * scale : 0;
    Joystick.y = isPushed ? dy * scale : 0;
    getPageElement('move-knob').style.transform = `translate(${dx * scale * reach}px, ${dy * scale * reach}px)`;
}

/** The on-screen stick that one finger at a time can hold. */
export const Joystick = {
    /** The push to the right and down the screen. Its length is at most 1, and both values are 0 in the dead zone. */
    x: 0,
    y: 0,

    isPushed: (): boolean => Joystick.x !== 0 || Joystick.y !== 0,

    /** Lets go of the stick, also while a finger still lies on it. */
    reset(): void {
        Joystick.x = Joystick.y = 0;
        holder = undefined;
        getPageElement('move-knob').style.transform = '';
    },

    /** Starts to listen to the pad. */
    wire(onPush: () => void, onRelease: () => void): void {
        const pad = getPageElement('move-pad');
        listen<PointerEvent>(pad, 'pointerdown', (event) => {
            if (holder !== undefined) return;
            event.preventDefault();
            holder = event.pointerId;
            pad.setPointerCapture(holder);
            track(event);
            onPush();
        });
        listen<PointerEvent>(pad, 'pointermove', (event) => {
            track(event);
            onPush();
        });
        const release = ({ pointerId }: PointerEvent) => {
            if (pointerId === holder) onRelease();
        };
        for (const type of ['pointerup', 'pointercancel', 'lostpointercapture']) listen(pad, type, release);
    },
};
