import { listen } from '../../../core/listen';
import { GUIComponent } from '../../GUIComponent';
import { UIManager } from '../../UIManager';
import styles from './EntityRoom.css?raw';
import markup from './EntityRoom.html?raw';

/** Below all ordinary windows. */
const Z_INDEX = '45';

/** The sign over a player who has opened a chat room or a shop. */
class RoomWindow extends GUIComponent {
    override needFocus = false;
    /** Called for a double click, if the visitor may enter. */
    onEnter: (() => void) | null = null;

    override render(): string {
        return markup;
    }

    override onAppend(): void {
        const button = this.query('button');
        this.whileShown.add(listen(button, 'dblclick', () => this.onEnter?.()));
        // The press would make the character walk.
        const hold = (event: Event) => {
            event.stopImmediatePropagation();
            event.preventDefault();
        };
        this.whileShown.add(listen(button, 'mousedown', hold));
        if (this._host) this._host.style.zIndex = Z_INDEX;
    }

    /** Takes the icon's address. */
    setTitle(text: string, icon: string): void {
        const title = this.query('.title');
        const overlay = this.query('.overlay');
        this.query<HTMLImageElement>('.image').src = icon;
        title.textContent = overlay.textContent = text;
        overlay.style.display = 'none';
        title.onmouseenter = () => {
            if (title.scrollWidth > title.clientWidth) overlay.style.display = 'block';
        };
        title.onmouseleave = () => {
            overlay.style.display = 'none';
        };
    }
}

/** What every such sign is a copy of. */
export const EntityRoom = UIManager.addComponent(new RoomWindow('EntityRoom', styles));
