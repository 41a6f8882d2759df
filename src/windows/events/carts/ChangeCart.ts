/*
 * Lets a player who has a cart exchange it for one that the base level allows. The skill announces
 * itself in the chat and above the character, then shows the window and fills it through
 * `onLevelUp`. A later call of `onLevelUp` refreshes the open window.
 */
import { getPlayer } from '../../../entities/getPlayer';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { chatRoom } from '../../../player/company/chatRoom';
import { UIManager } from '../../../ui/window/UIManager';
import { ChatRoom } from '../../social/ChatRoom/ChatRoom';
import { CartChooser } from './CartChooser';

/** The lowest base level of the carts 1 to 9. */
const FIRST_LEVELS = [Number.NEGATIVE_INFINITY, 41, 66, 81, 91, 101, 112, 122, 132];
/**
 * The position in the level list gives the type: index 0 is cart 1.
 */
const TYPES = FIRST_LEVELS.map((_, index) => index + 1);
const CALL = 'Change Cart!!';

class ChangeCartWindow extends CartChooser {
    onChangeCartSkill(): void {
        const player = getPlayer();
        if (!player?.hasCart) return;
        if (chatRoom.isEntered) {
            ChatRoom.message('Close your Room first!!');
            return;
        }
        chatLog.add(CALL, ChatType.PUBLIC | ChatType.SELF, ChatFilter.PUBLIC_LOG);
        player.dialog.set(CALL);
        this.show();
        // Runs after `show`, because `onLevelUp` does nothing in a hidden window.
        this.onLevelUp(player.clevel);
    }

    onLevelUp(level: number): void {
        // At level 70 the bounds up to 66 are met, so carts 1, 2 and 3 are offered.
        if (this.isShown && getPlayer()?.hasCart) this.offer(TYPES.filter((_, index) => level >= FIRST_LEVELS[index]));
    }

    protected choose(num: number): void {
        // The cart may be gone since the window was opened.
        if (!getPlayer()?.hasCart) return;
        sendRequest(PACKET.CZ.REQ_CHANGECART, { num });
        this.hide();
    }
}

/** The carts that the character's base level allows. */
export const ChangeCart = UIManager.addComponent(
    new ChangeCartWindow('ChangeCart', {
        width: 400,
        titleBar: '<ui-titlebar msg="659" buttons="base mini close">ChangeCart</ui-titlebar>',
        types: TYPES,
        escape: 'consume',
    }),
);
