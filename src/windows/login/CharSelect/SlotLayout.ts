import type { CharacterInfo } from '../../../core/state/CharacterInfo';
import type { GUIComponent } from '../../../ui/window/GUIComponent';
import type { Figure } from '../../kit/Figure';
import type { CharacterRoster } from './CharacterRoster';

/** What a layout sees of its window. */
export interface SlotWindow extends GUIComponent {
    readonly roster: CharacterRoster;
    readonly figures: ReadonlyMap<number, Figure>;
    readonly selectedSlot: number;
    selectSlot(slot: number): void;
    createCharacter(): void;
    isPendingDeletion(character: CharacterInfo | undefined): boolean;
}

/** How the slots are laid out: in pages of three, or as a grid of cards. */
export interface SlotLayout {
    /** The number of slots where the server tells none. */
    readonly usualSlotCount: number;
    init(): void;
    onAppend(): void;
    /** The slot that is selected when this one is asked for. */
    limit(slot: number): number;
    /** The slot that an arrow key asks for. */
    step(by: number): number;
    /** Shows slots and selection as they are now. */
    refresh(): void;
    drawPreviews(): void;
}

type Pose = 'IDLE' | 'SIT' | 'READYFIGHT' | 'DIE';

/** Lets a figure take a pose; one that it has already goes on. */
export function pose({ entity }: Figure, name: Pose): void {
    const action = entity.ACTION[name];
    if (entity.action !== action) entity.setAction({ action, frame: 0, play: true, repeat: true });
}

/** Draws the figure of a slot, or empties the canvas of an empty one. */
export function drawSlot(figure: Figure | undefined, canvas: HTMLCanvasElement, x: number, y: number): void {
    if (figure) figure.draw(canvas, x, y);
    else canvas.getContext('2d')?.clearRect(0, 0, canvas.width, canvas.height);
}

/** The phone's lobby reads this style. */
export function setShown(element: HTMLElement, isShown: boolean): void {
    element.style.display = isShown ? 'block' : 'none';
}
