import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { InputBox } from '../../ui/boxes/InputBox/InputBox';
import { EntityRoomSign } from '../overlays/EntityRoomSign';

const enterChat = ({ id }: EntityRoomSign, passwd: string) =>
    sendRequest(PACKET.CZ.REQ_ENTER_ROOM, { roomID: Number(id), passwd });

function askPassword(sign: EntityRoomSign): void {
    InputBox.show();
    InputBox.setType('pass', false);
    InputBox.onSubmitRequest = (password) => {
        InputBox.hide();
        enterChat(sign, String(password));
    };
}

/** Asks to enter the shop or the chat room behind a sign. */
export function enterRoom(sign: EntityRoomSign): void {
    switch (sign.type) {
        case EntityRoomSign.Type.SELL_SHOP:
            sendRequest(PACKET.CZ.REQ_CLICK_TO_BUYING_STORE, { makerAID: Number(sign.id) });
            break;
        case EntityRoomSign.Type.BUY_SHOP:
            sendRequest(PACKET.CZ.REQ_BUY_FROMMC, { AID: Number(sign.id) });
            break;
        case EntityRoomSign.Type.PUBLIC_CHAT:
            enterChat(sign, '');
            break;
        case EntityRoomSign.Type.PRIVATE_CHAT:
            askPassword(sign);
            break;
    }
}
