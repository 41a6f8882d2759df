import { MouseState } from '../../../core/input/MouseState';
import { GUIComponent } from '../../window/GUIComponent';
import { getSceneSize } from '../../window/getSceneSize';
import { UIManager } from '../../window/UIManager';
import styles from './ContextMenu.css?raw';
import markup from './ContextMenu.html?raw';
import phoneStyles from './ContextMenu.phone.css?raw';

class ContextMenuWindow extends GUIComponent {
    private pointerX = 0;
    private pointerY = 0;

    override render(): string {
        return markup;
    }

    override init(): void {
        this.query('#ContextMenu').addEventListener('mousedown', (event) => {
            // Once the menu is hidden, the map takes input again. This press must not reach it, or the character would
            // walk.
            event.stopPropagation();
            this.hide();
        });
        this.query('.menu').addEventListener('mousedown', (event) => event.stopImmediatePropagation());
    }

    override onAppend(): void {
        const { x, y } = MouseState.screen;
        this.placeAt(x, y);
    }

    override onRemove(): void {
        this.query('.menu').replaceChildren();
        this.query('.menu').style.maxHeight = '';
    }

    override onResize(): void {
        this.place();
    }

    override pressClose(): boolean {
        this.hide();
        return true;
    }

    /** Adds an entry; a click on it hides the menu and then runs the action. */
    addElement(text: string, action: () => void): void {
        const entry = document.createElement('div');
        entry.className = 'entry';
        entry.textContent = text;
        entry.addEventListener('click', () => {
            this.hide();
            action();
        });
        this.add(entry);
    }

    /** Adds a line between two groups of entries. */
    nextGroup(): void {
        this.add(document.createElement('hr'));
    }

    /** Opens the menu at a point of the page. After a touch, there is no pointer whose place could be used. */
    placeAt(x: number, y: number): void {
        this.pointerX = x;
        this.pointerY = y;
        this.place();
    }

    /** Moves the filled menu so that its bottom right corner is at a point, as far as the screen allows. */
    placeCorner(right: number, bottom: number): void {
        const menu = this.query('.menu');
        menu.style.left = `${Math.max(right - menu.offsetWidth, 0)}px`;
        menu.style.maxHeight = `${bottom}px`;
        menu.style.top = `${Math.max(bottom - menu.offsetHeight, 0)}px`;
        menu.scrollTop = menu.scrollHeight;
    }

    private add(element: HTMLElement): void {
        this.query('.menu').append(element);
        this.place();
    }

    /** Opens the menu on the side of the pointer that has room. */
    private place(): void {
        const menu = this.query('.menu');
        const { width, height } = getSceneSize();
        const { offsetWidth, offsetHeight } = menu;
        const isLeft = this.pointerX + offsetWidth > width;
        const isAbove = this.pointerY + offsetHeight > height;
        // If a menu has room on neither side, it starts at the edge of the screen.
        menu.style.left = `${isLeft ? Math.max(this.pointerX - offsetWidth, 0) : this.pointerX}px`;
        menu.style.top = `${isAbove ? Math.max(this.pointerY - offsetHeight, 0) : this.pointerY}px`;
    }
}

/** The game's only pop-up menu. To use it, hide it, show it, then add its entries. */
export const ContextMenu = UIManager.addComponent(
    new ContextMenuWindow('ContextMenu', styles, { sheet: phoneStyles, form: 'own' }),
);
