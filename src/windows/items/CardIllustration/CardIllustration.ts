/*
 * Shows the picture of one card under that card's name. A caller passes an item record to
 * `setCard`, which fills the title bar and the picture area of the markup that `render` returned,
 * so the window must be built by then.
 */
import type { ItemRecord } from '../../../db/tables/items/ItemTable';
import { Frame } from '../../../ui/kit/Frame';
import { showPicture } from '../../../ui/kit/showPicture';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import styles from './CardIllustration.css?raw';
import markup from './CardIllustration.html?raw';
import phoneStyles from './CardIllustration.phone.css?raw';

class CardIllustrationWindow extends GUIComponent {
    readonly frame = new Frame(this, { handle: 'body' });

    override render(): string {
        return markup;
    }

    setCard({ identifiedDisplayName = '', illustResourcesName }: ItemRecord): void {
        const picture = this.query('.content');
        this.query('.titlebar .text').textContent = identifiedDisplayName;
        // The picture is cleared first, so a record without an illustration name doesn't keep the
        // card shown before.
        showPicture(picture, undefined);
        if (illustResourcesName) showPicture(picture, `cardbmp/${illustResourcesName}.bmp`);
    }
}

/** A card's large picture. */
export const CardIllustration = UIManager.addComponent(
    new CardIllustrationWindow('CardIllustration', styles, { sheet: phoneStyles }),
);
