import { Client } from '../../../core/files/Client';
import { type PictureFile, toBackground, toPictureAddress } from '../../elements/interfacePictures';
import { startSign } from '../../elements/startSign';
import { GUIComponent } from '../../window/GUIComponent';
import { UIManager } from '../../window/UIManager';
import styles from './EntitySignboard.css?raw';
import markup from './EntitySignboard.html?raw';

/** A sign that floats over the map: an icon, or an icon with a caption. */
class SignboardWindow extends GUIComponent {
    override needFocus = false;
    /** Called for a double click on the sign. */
    onEnter: () => void = () => {};

    override render(): string {
        return markup;
    }

    override onAppend(): void {
        startSign(this, () => this.onEnter());
    }

    /** Shows only an icon. The pointer then reaches the map under the sign. */
    setIconOnly(iconPath: string): void {
        this.query('.title').style.display = 'none';
        this.query('.overlay').style.display = 'none';
        this.query('button').classList.add('icon-only');
        this.loadIcon(iconPath);
    }

    setTitle(caption: string, iconPath: string): void {
        this.query('.title').textContent = caption;
        this.query('.overlay').style.display = 'none';
        this.loadIcon(iconPath);
    }

    private loadIcon(path: string): void {
        Client.loadFile<PictureFile>(path, (file) => {
            this.query('button').style.backgroundImage = toBackground(toPictureAddress(file));
        });
    }
}

/** The sign of a place on the map. Each sign on the map is a copy of this one. */
export const EntitySignboard = UIManager.addComponent(new SignboardWindow('EntitySignboard', styles));
