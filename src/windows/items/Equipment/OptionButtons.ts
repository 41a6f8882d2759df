/*
 * Runs the two buttons over the figure in the equipment window. The owner calls `update` with the
 * player on each drawing of the preview, which decides what is visible, while the click handlers
 * look up the player afresh.
 */
import type { Entity } from '../../../entities/Entity';
import { getPlayer } from '../../../entities/getPlayer';
import { StateConsts } from '../../../entities/look/StateConsts';
import type { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { CartItems } from '../CartItems/CartItems';

const { FALCON, RIDING, MADOGEAR, DRAGON1, DRAGON2, DRAGON3, DRAGON4, DRAGON5, CART1, CART2, CART3, CART4, CART5 } =
    StateConsts.EffectState;
/**
 * Joined bits let one `&` test for any of the carts, and likewise for the beasts below.
 */
const CARTS = CART1 | CART2 | CART3 | CART4 | CART5;
const BEASTS = FALCON | RIDING | MADOGEAR | DRAGON1 | DRAGON2 | DRAGON3 | DRAGON4 | DRAGON5;
const QUESTION = 'Do you want to give up your cart?';

const pullsCart = ({ effectState, hasCart }: Entity): boolean => hasCart || (effectState & CARTS) !== 0;

/** The buttons over the figure: one opens the cart, the other gives up cart, falcon or mount. */
export class OptionButtons {
    private readonly cart: HTMLElement;
    private readonly remove: HTMLElement;

    constructor(owner: GUIComponent, onRemove: () => void) {
        this.cart = owner.query('.cartitems');
        this.remove = owner.query('.removeOption');
        // Both stay hidden until the first `update` has seen a player.
        this.cart.hidden = this.remove.hidden = true;
        this.remove.addEventListener('click', () => {
            const player = getPlayer();
            // Giving up a cart needs a confirmation; a falcon or mount is given up at once.
            if (!player || !pullsCart(player)) onRemove();
            else UIManager.showPromptBox(QUESTION, 'ok', 'cancel', onRemove, undefined, owner);
        });
        this.cart.addEventListener('click', () => {
            if (getPlayer()?.hasCart) CartItems.frame.toggle();
        });
    }

    update(player: Entity): void {
        const lacksCart = !pullsCart(player);
        const lacksAll = lacksCart && !(player.effectState & BEASTS);
        // The comparison avoids writing to the page on each frame when nothing has changed.
        if (this.cart.hidden !== lacksCart) this.cart.hidden = lacksCart;
        if (this.remove.hidden !== lacksAll) this.remove.hidden = lacksAll;
    }
}
