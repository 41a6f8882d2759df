import { listen } from '../../core/listen';

interface Hint {
    /** Shows the hint at the pointer. */
    show(event: MouseEvent): void;
    /** Moves the hint when the mouse moves within the element. */
    follow(event: MouseEvent): void;
    hide(): void;
}

const isFinger = ({ pointerType }: PointerEvent): boolean => pointerType === 'touch';

/**
 * Adds a hint to an element that is there only to explain something. The hint shows while the mouse is over the
 * element. A tap opens it too, and the next press anywhere closes it.
 */
export function attachHint(element: HTMLElement, hint: Hint): void {
    let closedBy: number | undefined;
    const onMouse = (type: 'pointerenter' | 'pointermove' | 'pointerleave', act: (event: MouseEvent) => void) =>
        element.addEventListener(type, (event) => isFinger(event) || act(event));
    onMouse('pointerenter', (event) => hint.show(event));
    onMouse('pointermove', (event) => hint.follow(event));
    onMouse('pointerleave', () => hint.hide());
    element.addEventListener('click', (event) => {
        const tap = event as PointerEvent;
        // If the hint was open, the press of this tap has closed it, and the click must not open it again.
        if (!isFinger(tap) || tap.pointerId === closedBy) return;
        hint.show(tap);
        const close = ({ pointerId }: PointerEvent) => {
            closedBy = pointerId;
            hint.hide();
        };
        listen(window, 'pointerdown', close, { capture: true, once: true });
    });
}
