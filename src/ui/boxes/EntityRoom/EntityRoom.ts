import { startSign } from '../../elements/startSign';
import { GUIComponent } from '../../window/GUIComponent';
import { UIManager } from '../../window/UIManager';
import styles from './EntityRoom.css?raw';
import markup from './EntityRoom.html?raw';

/** The sign over a player who has opened a chat room or a shop. */
class RoomWindow extends GUIComponent {
    override needFocus = false;
    /** Called for a double click on the sign, if the visitor may enter. */
    onEnter: (() => void) | null = null;

    override render(): string {
        return markup;
    }

    override onAppend(): void {
        startSign(this, () => this.onEnter?.());
    }

    /** Sets the sign's text and the address of its icon. */
    setTitle(text: string, icon: string): void {
        const title = this.query('.title');
        const overlay = this.query('.overlay');
        this.query<HTMLImageElement>('.image').src = icon;
        title.textContent = overlay.textContent = text;
        overlay.style.display = 'none';
        title.onpointerenter = () => {
            if (title.scrollWidth > title.clientWidth) overlay.style.display = 'block';
        };
        title.onpointerleave = () => {
            overlay.style.display = 'none';
        };
    }
}

/** The sign over players with a room or shop. Each sign on the map is a copy of this one. */
export const EntityRoom = UIManager.addComponent(new RoomWindow('EntityRoom', styles, { form: 'hud' }));
