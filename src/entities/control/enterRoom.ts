import { InputBox } from '../../ui/boxes/InputBox/InputBox';
import { EntityLinks } from '../EntityLinks';
import { EntityRoomSign } from '../overlays/EntityRoomSign';
import { entityRequests } from './entityRequests';

const ChatRoomTypes = { PRIVATE: 0, PUBLIC: 1 } as const;

function enterChat({ id, title, limit, count }: EntityRoomSign, type: number, passwd: string): void {
    entityRequests.send('REQ_ENTER_ROOM', { roomID: Number(id), passwd });
    if (EntityLinks.chatRoom) Object.assign(EntityLinks.chatRoom, { type, title, limit, count });
}

function askPassword(sign: EntityRoomSign): void {
    InputBox.append();
    InputBox.setType('pass', false);
    InputBox.onSubmitRequest = (password) => {
        InputBox.remove();
        enterChat(sign, ChatRoomTypes.PRIVATE, String(password));
    };
}

/** Asks to enter the shop or the chat room behind a sign. */
export function enterRoom(sign: EntityRoomSign): void {
    switch (sign.type) {
        case EntityRoomSign.Type.SELL_SHOP:
            entityRequests.send('REQ_CLICK_TO_BUYING_STORE', { makerAID: Number(sign.id) });
            break;
        case EntityRoomSign.Type.BUY_SHOP:
            entityRequests.send('REQ_BUY_FROMMC', { AID: Number(sign.id) });
            break;
        case EntityRoomSign.Type.PUBLIC_CHAT:
            enterChat(sign, ChatRoomTypes.PUBLIC, '');
            break;
        case EntityRoomSign.Type.PRIVATE_CHAT:
            askPassword(sign);
            break;
    }
}
