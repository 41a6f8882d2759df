import type { CharacterInfo } from '../../../core/state/CharacterInfo';
import type { GUIComponent } from '../../../ui/window/GUIComponent';
import type { Figure } from '../../kit/Figure';
import type { CharacterRoster } from './CharacterRoster';

/** The parts of the window that a layout uses. */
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
    /** The number of slots if the server doesn't send one. */
    readonly usualSlotCount: number;
    init(): void;
    onAppend(): void;
    /** Turns the number of a wanted slot, which may be out of range, into that of the slot to select. */
    limit(slot: number): number;
    /** The slot that is selected after a step with an arrow key. */
    step(by: number): number;
    /** Draws the slots and the selection again. */
    refresh(): void;
    drawPreviews(): void;
}

type Pose = 'IDLE' | 'SIT' | 'READYFIGHT' | 'DIE';

/** Gives a figure a pose. If it already has this pose, its animation goes on. */
export function pose({ entity }: Figure, name: Pose): void {
    const action = entity.ACTION[name];
    if (entity.action !== action) entity.setAction({ action, frame: 0, play: true, repeat: true });
}

/** Draws the figure of a slot, or empties the canvas of an empty one. */
export function drawSlot(figure: Figure | undefined, canvas: HTMLCanvasElement, x: number, y: number): void {
    if (figure) figure.draw(canvas, x, y);
    else canvas.getContext('2d')?.clearRect(0, 0, canvas.width, canvas.height);
}

/** Shows or hides an element by its display style, because the phone's lobby reads this style. */
export function setShown(element: HTMLElement, isShown: boolean): void {
    element.style.display = isShown ? 'block' : 'none';
}
