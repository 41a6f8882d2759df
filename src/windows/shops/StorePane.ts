import { attachDropTarget } from '../../ui/drag/attachDropTarget';
import type { DragPayload } from '../../ui/drag/DragPayload';
import { attachResizeHandle } from '../../ui/kit/attachResizeHandle';
import { clampTo } from '../../ui/kit/clampTo';
import { keepWithinReach } from '../../ui/kit/withinReach';
import { clampToScreen } from '../../ui/window/clampToScreen';
import type { GUIComponent } from '../../ui/window/GUIComponent';

const ROW_PX = 32;
const ROWS = { min: 2, max: 9 } as const;

type PaneName = 'InputWindow' | 'OutputWindow' | 'AvailableItemsWindow' | 'PurchaseResult';

/** The pane's part of a preference record. It changes when the player moves or resizes the pane. */
export interface PaneLayout {
    x: number;
    y: number;
    /** The height in rows. */
    height: number;
    readonly width?: number;
}

/** One of the boxes of a shop window. The player can move and resize each by itself. */
export class StorePane {
    private readonly owner: GUIComponent;
    private readonly name: PaneName;
    private layout: PaneLayout = { x: 0, y: 0, height: ROWS.min };

    constructor(owner: GUIComponent, name: PaneName, mostRows: number = ROWS.max) {
        this.owner = owner;
        this.name = name;
        owner.onBuilt(() => this.wire(mostRows));
    }

    get element(): HTMLElement {
        return this.owner.query(`.${this.name}`);
    }

    query(selector: string): HTMLElement {
        return this.owner.query(`.${this.name} ${selector}`);
    }

    setLayout(layout: PaneLayout): void {
        this.layout = layout;
        this.setRows(clampTo(layout.height, ROWS));
        this.element.style.width = layout.width ? `${layout.width}px` : '';
    }

    setRows(rows: number): void {
        this.layout.height = rows;
        this.query('.content').style.height = `${rows * ROW_PX}px`;
    }

    /** Puts the pane as near to its place as the screen allows. True when it had to go elsewhere. */
    place(): boolean {
        const { element, layout } = this;
        this.moveTo(layout.x, layout.y);
        keepWithinReach(element);
        clampToScreen(element, window.innerWidth, window.innerHeight);
        return Math.abs(element.offsetLeft - layout.x) + Math.abs(element.offsetTop - layout.y) > 1;
    }

    moveTo(x: number, y: number, scale = 1): void {
        Object.assign(this.element.style, { left: `${x}px`, top: `${y}px`, scale: scale < 1 ? String(scale) : '' });
    }

    /** The data of a drag that starts on one of the pane's rows. */
    getPayload(index: number): DragPayload {
        return { type: 'item', from: this.owner.name, container: this.name, index: String(index) };
    }

    /** Calls back when a row of the window's other panes is dropped here. */
    onDrop(take: (from: string, index: number) => void): void {
        attachDropTarget(this.element, {
            [this.owner.name]: (payload) => {
                if (payload.type !== 'item' || !payload.container || payload.container === this.name) return;
                take(payload.container, Number(payload.index));
            },
        });
    }

    private wire(mostRows: number): void {
        const { element, owner } = this;
        element.addEventListener('mousedown', ({ target }) => {
            owner.focus();
            const row = (target as Element).closest('.item');
            if (!row) return;
            for (const selected of owner.queryAll('.selected')) selected.classList.remove('selected');
            row.classList.add('selected');
        });
        this.followTitleBar(this.query('.titlebar'));
        const grip = element.querySelector<HTMLElement>('.extend');
        if (!grip) return;
        attachResizeHandle(owner, grip, {
            element,
            rows: { min: ROWS.min, max: mostRows },
            getSize: () => ({ rows: this.layout.height }),
            apply: ({ rows }) => this.setRows(rows),
        });
    }

    private followTitleBar(bar: HTMLElement): void {
        const { element } = this;
        const grabbedAt = { x: 0, y: 0 };
        // A browser gives a touch to the nearest element that listens to the mouse. If the title bar didn't listen,
        // that would be the first row below it.
        bar.addEventListener('mousedown', (event) => event.preventDefault());
        bar.addEventListener('pointerdown', ({ button, pointerId, clientX, clientY }) => {
            if (button !== 0) return;
            Object.assign(grabbedAt, { x: clientX - element.offsetLeft, y: clientY - element.offsetTop });
            bar.setPointerCapture(pointerId);
        });
        bar.addEventListener('pointermove', ({ pointerId, clientX, clientY }) => {
            if (!bar.hasPointerCapture(pointerId)) return;
            this.layout.x = Math.round(clientX - grabbedAt.x);
            this.layout.y = Math.round(clientY - grabbedAt.y);
            this.moveTo(this.layout.x, this.layout.y, Number(element.style.scale) || 1);
        });
    }
}
