import { errorText } from '../../core/errorText';
import { Client } from '../../core/files/Client';
import { INTERFACE_PATH } from '../../db/lookups/archiveNames';
import { PageElement } from '../window/PageElement';
import { type PictureFile, requestFiles, toBackground, toPictureAddress } from './interfacePictures';
import { WhenDrawn } from './WhenDrawn';

/** `ui-image`: paints the game's picture `src` as the background of the element that contains it. */
export class UIImage extends PageElement {
    static readonly observedAttributes = ['src'];

    private isSetUp = false;

    connectedCallback(): void {
        if (this.isSetUp) return;
        this.isSetUp = true;
        this.style.display = 'none';
        this.applyPicture();
    }

    attributeChangedCallback(): void {
        if (this.isSetUp) this.applyPicture();
    }

    private applyPicture(): void {
        const name = this.getAttribute('src');
        if (!name) return;
        if (this.parentElement) this.loadWhenDrawn(name, this.parentElement);
        else requestAnimationFrame(() => this.parentElement && this.loadWhenDrawn(name, this.parentElement));
    }

    private loadWhenDrawn(name: string, parent: HTMLElement): void {
        WhenDrawn(parent, () => {
            const paint = (file: PictureFile) => {
                // If `src` was changed meanwhile, this picture must not replace the newer one.
                if (this.getAttribute('src') !== name) return;
                try {
                    parent.style.backgroundImage = toBackground(toPictureAddress(file));
                } catch (error) {
                    console.error(`[ui-image] TGA decode error for "${name}":`, errorText(error));
                }
            };
            const warn = () => {
                console.warn(`[ui-image] Failed to load: ${name}`);
                Client.loadFile(INTERFACE_PATH + name, paint);
            };
            requestFiles(() => Client.loadFile(INTERFACE_PATH + name, paint, warn));
        });
    }
}
