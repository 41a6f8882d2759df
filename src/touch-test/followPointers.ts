import type { PracticeField } from './PracticeField';

/** How far the joystick's knob moves from the middle, as a share of the joystick's width. */
const STICK_REACH = 0.32;
const DEAD_ZONE = 0.12;

/** Handles the joystick and counts the pointers that are held. Returns a function that releases them all. */
export function followPointers(field: PracticeField, joystick: HTMLElement, knob: HTMLElement): () => void {
    const { state } = field;
    const held = new Set<number>();
    let movePointer: number | undefined;

    const count = () => {
        state.pointerCount = held.size;
        state.peakTouches = Math.max(state.peakTouches, held.size);
    };
    const releaseStick = () => {
        movePointer = undefined;
        field.stickX = field.stickY = 0;
        knob.style.transform = '';
    };
    const moveStick = ({ pointerId, clientX, clientY }: PointerEvent) => {
        if (pointerId !== movePointer) return;
        const { left, top, width, height } = joystick.getBoundingClientRect();
        const radius = STICK_REACH * width;
        const dx = clientX - left - width / 2;
        const dy = clientY - top - height / 2;
        const length = Math.max(Math.hypot(dx, dy), radius);
        const isResting = Math.hypot(dx, dy) < DEAD_ZONE * radius;
        field.stickX = isResting ? 0 : dx / length;
        field.stickY = isResting ? 0 : dy / length;
        knob.style.transform = `translate(${(dx / length) * radius}px, ${(dy / length) * radius}px)`;
    };

    joystick.addEventListener('pointerdown', (event) => {
        if (!state.active || movePointer !== undefined) return;
        event.preventDefault();
        movePointer = event.pointerId;
        joystick.setPointerCapture(movePointer);
        moveStick(event);
    });
    joystick.addEventListener('pointermove', moveStick);
    for (const end of ['pointerup', 'pointercancel', 'lostpointercapture'] as const) {
        joystick.addEventListener(end, ({ pointerId }) => {
            if (pointerId === movePointer) releaseStick();
        });
    }
    for (const type of ['pointerdown', 'pointerup', 'pointercancel'] as const) {
        const note = ({ pointerId }: PointerEvent) => {
            if (type === 'pointerdown') held.add(pointerId);
            else held.delete(pointerId);
            count();
        };
        document.addEventListener(type, note, { capture: true });
    }

    return () => {
        releaseStick();
        held.clear();
        count();
    };
}
