import type { GUIComponent } from '../window/GUIComponent';
import { getScale, toLocalPoint } from './withinReach';

interface LabelLook {
    /** The label's distance from the top left corner of its element, 35 and 0 pixels by default. */
    readonly dx?: number;
    readonly dy?: number;
    readonly isGrey?: boolean;
}

/**
 * The dark label that names what is under the pointer. It is the window's `.overlay`, which is created if the markup
 * has none. It follows pointer events, because after a tap no mouse event tells that the finger has left.
 */
export class HoverLabel {
    private readonly owner: GUIComponent;
    private label: HTMLElement | undefined;

    constructor(owner: GUIComponent) {
        this.owner = owner;
        owner.onBuilt(() => this.getLabel());
        owner.onHidden(() => this.hide());
    }

    show(anchor: Element, content: string | Node, { dx = 35, dy = 0, isGrey = false }: LabelLook = {}): void {
        const label = this.getLabel();
        label.replaceChildren(content);
        label.classList.toggle('grey', isGrey);
        Object.assign(label.style, { display: 'block', left: '0px', top: '0px' });
        const origin = label.getBoundingClientRect();
        const target = anchor.getBoundingClientRect();
        const scale = getScale(this.owner._host ?? label);
        const left = Math.max(Math.min(target.left + dx * scale, window.innerWidth - origin.width), 0);
        const top = Math.max(Math.min(target.top + dy * scale, window.innerHeight - origin.height), 0);
        label.style.left = `${(left - origin.left) / scale}px`;
        label.style.top = `${(top - origin.top) / scale}px`;
    }

    hide(): void {
        if (this.label) this.label.style.display = 'none';
    }

    /**
     * Gives a label to all matching elements of a container, including later ones. Elements without a text get none.
     */
    attach(
        container: HTMLElement,
        selector: string,
        describe: (element: HTMLElement) => string | Node | undefined,
        look?: LabelLook,
    ): void {
        container.addEventListener('pointerover', ({ target }) => {
            const element = (target as Element).closest<HTMLElement>(selector);
            const content = element && describe(element);
            if (element && content) this.show(element, content, look);
        });
        container.addEventListener('pointerout', () => this.hide());
    }

    /** Gives an element a label that stands beside the pointer, at the distance `offset`. */
    attachToPointer(element: HTMLElement, describe: () => string | Node, offset: { dx: number; dy: number }): void {
        const show = ({ clientX, clientY }: PointerEvent) => {
            const { x, y } = toLocalPoint(element, clientX, clientY);
            this.show(element, describe(), { dx: x + offset.dx, dy: y + offset.dy });
        };
        element.addEventListener('pointerenter', show);
        element.addEventListener('pointermove', show);
        element.addEventListener('pointerleave', () => this.hide());
    }

    private getLabel(): HTMLElement {
        if (this.label) return this.label;
        const [own] = this.owner.queryAll('.overlay');
        this.label = own ?? document.createElement('div');
        this.label.classList.add('overlay', 'ui-label');
        if (!own) this.owner._container?.append(this.label);
        return this.label;
    }
}
