import { keepFromMap, swallow } from '../../controls/touch/keepFromMap';
import { MobileUI } from '../../controls/touch/MobileUI/MobileUI';
import { Disposables } from '../../core/Disposables';
import { listen } from '../../core/listen';
import { createButton, createElement } from '../../ui/kit/createElement';
import { coverLastPress } from '../../ui/window/coverLastPress';
import { Hud } from '../hud/Hud';
import { setStyle } from '../kit/writeChanges';
import { ICON_SIZES, normalizedPosition, type Position, type TouchSlotModel } from './TouchSlotModel';

const POINTER_EVENTS = ['pointerdown', 'pointermove', 'pointerup', 'pointercancel'];
const OTHER_PRESSES = ['click', 'mousedown', 'mouseup', 'touchstart', 'touchend'];
/** How much wider a skill slot is than its icon. */
const RIM_PX = 10;

interface Control {
    readonly element: HTMLElement;
    /** The control's usual parent. A control that was moved stands directly in the HUD instead. */
    readonly home: HTMLElement;
    /** Returns the place of a control that the player hasn't moved, for the way in which the phone is held now. */
    readonly getDefault?: () => Position;
}

interface Move {
    readonly key: string;
    readonly element: HTMLElement;
    position: Position;
    /** The finger that drags the control, and the point of the control that it holds. */
    grip?: { readonly pointerId: number; readonly x: number; readonly y: number };
}

const toPosition = (left: number, top: number, { width, height }: DOMRect) =>
    normalizedPosition(left, top, width, height, innerWidth, innerHeight);

/** Gives slots and controls their stored places and sizes, and lets the player drag one of them to another place. */
export class MovableControls {
    private readonly controls = new Map<string, Control>();
    private readonly whileMoving = new Disposables();
    private readonly getModel: () => TouchSlotModel;
    private readonly save: () => void;
    private move: Move | undefined;

    constructor(getModel: () => TouchSlotModel, save: () => void) {
        this.getModel = getModel;
        this.save = save;
    }

    get active(): boolean {
        return this.move !== undefined;
    }

    register(key: string, element: HTMLElement, home: HTMLElement, getDefault?: () => Position): void {
        this.controls.set(key, { element, home, getDefault });
    }

    unregister(key: string): void {
        this.controls.delete(key);
    }

    /** The control's stored size, or its current width if none is stored. */
    getSize(key: string): number {
        return this.getModel().sizes[key] ?? this.controls.get(key)?.element.offsetWidth ?? 0;
    }

    apply(): void {
        const { sizes, positions, skillIconSize } = this.getModel();
        for (const [key, { element, home, getDefault }] of this.controls) {
            if (key === this.move?.key) continue;
            const size = sizes[key];
            for (const side of ['width', 'height']) setStyle(element, side, size ? `${size}px` : '');
            const iconSize = size ? Math.min(ICON_SIZES.max, size - RIM_PX) : skillIconSize;
            if (key.startsWith('skills:')) setStyle(element, '--skill-icon-size', `${iconSize}px`);
            place(element, positions[key] ?? getDefault?.(), home);
        }
    }

    start(key: string): void {
        this.cancel();
        const element = this.controls.get(key)?.element;
        if (!element) return;
        const box = element.getBoundingClientRect();
        const move: Move = { key, element, position: toPosition(box.left, box.top, box) };
        const shield = createElement('div', { className: 'touch-move-shield' });
        const tools = createElement(
            'div',
            { className: 'touch-move-tools', text: 'Drag the highlighted button' },
            createButton('Done', () => this.finish(move)),
            createButton('Cancel', () => this.cancel()),
        );
        const mark = (current: Move | undefined) => {
            this.move = current;
            Hud.isMoving = this.active;
            Hud.element.classList.toggle('moving-controls', this.active);
            element.classList.toggle('touch-moving', this.active);
        };
        Hud.cancelGestures();
        MobileUI.letGoOfJoystick();
        this.whileMoving.add(MobileUI.lift(() => this.cancel()));
        place(element, move.position);
        mark(move);
        keepOff(tools, move.position);
        Hud.element.prepend(shield);
        Hud.element.append(keepFromMap(tools));
        this.whileMoving.add(() => {
            mark(undefined);
            coverLastPress(tools);
            shield.remove();
            tools.remove();
            this.apply();
        });
        const take = (event: Event) => {
            if (event.composedPath().includes(tools)) return;
            swallow(event);
            if (!POINTER_EVENTS.includes(event.type)) return;
            drag(move, event as PointerEvent);
            keepOff(tools, move.position);
        };
        for (const type of [...POINTER_EVENTS, ...OTHER_PRESSES]) {
            this.whileMoving.add(listen(Hud.root, type, take, { capture: true, passive: false }));
        }
    }

    /** Ends a move without storing it. */
    cancel(): void {
        this.whileMoving.dispose();
    }

    private finish({ key, position }: Move): void {
        this.getModel().positions[key] = position;
        this.save();
        this.cancel();
    }
}

/**
 * Places a control. Its own size is subtracted by `translate` in percent, so it needn't be measured and may be hidden.
 */
function place(element: HTMLElement, position: Position | undefined, home = Hud.element): void {
    const parent = position ? Hud.element : home;
    if (element.parentElement !== parent) parent.append(element);
    element.classList.toggle('touch-floating', position !== undefined);
    setStyle(element, 'left', position ? `${position.x * innerWidth}px` : '');
    setStyle(element, 'top', position ? `${position.y * innerHeight}px` : '');
    setStyle(element, 'translate', position ? `${-100 * position.x}% ${-100 * position.y}%` : '');
}

/** Moves the Done and Cancel buttons to the half of the screen where the control isn't. */
function keepOff(tools: HTMLElement, { y }: Position): void {
    tools.classList.toggle('at-bottom', y < 0.5);
}

function drag(move: Move, event: PointerEvent): void {
    const { element, grip } = move;
    const { type, pointerId, clientX, clientY } = event;
    const box = element.getBoundingClientRect();
    if (type === 'pointerdown' && event.composedPath().includes(element)) {
        move.grip = { pointerId, x: clientX - box.left, y: clientY - box.top };
        element.setPointerCapture(pointerId);
    } else if (grip?.pointerId === pointerId && type === 'pointermove') {
        move.position = toPosition(clientX - grip.x, clientY - grip.y, box);
        place(element, move.position);
    } else if (grip?.pointerId === pointerId) {
        move.grip = undefined;
    }
}

export const createMovableControls = (getModel: () => TouchSlotModel, save: () => void) =>
    new MovableControls(getModel, save);
