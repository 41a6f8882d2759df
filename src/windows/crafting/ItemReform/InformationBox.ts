import { Disposables } from '../../../core/Disposables';
import { NpcBox } from '../../npcs/NpcBox';

const HEIGHT_PX = 150;
const BELOW_POINTER_PX = 10;

/** Shows a text that follows the pointer. It borrows the NPC's box for this, and gives it back as it was. */
export class InformationBox {
    private readonly loan = new Disposables();
    private isBorrowed = false;

    /** Shows the text, unless an NPC is using the box to talk. */
    show(text: string, event: MouseEvent): void {
        this.hide();
        NpcBox.prepare();
        const style = NpcBox._host?.style;
        if (!style || NpcBox.isShown) return;
        const { left, top, height, pointerEvents } = style;
        const magnet = { ...NpcBox.magnet };
        const { placeRule } = NpcBox;
        NpcBox.placeRule = undefined;
        NpcBox.show();
        NpcBox.setText(text, 0);
        // At the screen's edge the box lies under the pointer, which must still reach the element below the box.
        Object.assign(style, { height: `${HEIGHT_PX}px`, pointerEvents: 'none' });
        this.isBorrowed = true;
        this.loan.add(() => {
            this.isBorrowed = false;
            NpcBox.takeBack = undefined;
            NpcBox.placeRule = placeRule;
            Object.assign(style, { left, top, height, pointerEvents });
            Object.assign(NpcBox.magnet, magnet);
        });
        NpcBox.takeBack = () => {
            NpcBox.query('.content').replaceChildren();
            this.loan.dispose();
        };
        this.follow(event);
    }

    follow({ pageX, pageY }: MouseEvent): void {
        if (!this.isBorrowed) return;
        NpcBox.ui?.css({ left: pageX, top: pageY + BELOW_POINTER_PX });
        NpcBox._fixPositionOverflow();
    }

    hide(): void {
        if (this.isBorrowed && NpcBox.ownerID === 0) NpcBox.hide();
        this.loan.dispose();
    }
}
