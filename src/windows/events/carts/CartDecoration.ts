/*
 * Opens the cart row on a server request and answers with the chosen type and the request's
 * identity. A newer request replaces the identity, so a click answers the latest one.
 */
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { UIManager } from '../../../ui/window/UIManager';
import { CartChooser } from './CartChooser';

const TYPES = [10, 11, 12];

class CartDecorationWindow extends CartChooser {
    /** The id in the server's last request. The answer repeats it. */
    private identity = 0;

    onSelectCart({ identity, typeList }: { readonly identity: number; readonly typeList: readonly number[] }): void {
        this.identity = identity;
        // Must come before `offer`, which draws only in a visible window.
        this.show();
        // An empty list offers all three types.
        this.offer(typeList.length > 0 ? typeList : TYPES);
    }

    protected choose(type: number): void {
        sendRequest(PACKET.CZ.SELECTCART, { identity: this.identity, type });
        this.hide();
    }
}

/** The decorated carts that the server offers. */
export const CartDecoration = UIManager.addComponent(
    new CartDecorationWindow('CartDecoration', {
        width: 255,
        titleBar: '<ui-titlebar>Cart Decoration</ui-titlebar>',
        types: TYPES,
        escape: true,
    }),
);
