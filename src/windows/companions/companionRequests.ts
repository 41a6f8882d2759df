// Requests about the companions. The windows, the menus, the scripts and the phone all send them from here.

import { MouseState } from '../../core/input/MouseState';
import { Session } from '../../core/state/Session';
import { getMessage } from '../../db/lookups/messages';
import { AwaitedAnswer } from '../../network/AwaitedAnswer';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { homunculus, mercenary, pet } from '../../player/company/companions';
import { UIManager } from '../../ui/window/UIManager';
import { PetInformations } from './PetInformations/PetInformations';

const { CZ } = PACKET;

const Questions = { FEED: 601, DISMISS: 356 } as const;
const PetCommands = { DETAILS: 0, FEED: 1, PERFORM: 2, BACK_TO_EGG: 3, UNEQUIP: 4 } as const;
export const PET_FEEDING_CONFIG = 2;
const HOMUNCULUS_CARE = 559;
const HomunculusCare = { FEED: 1, DELETE: 2 } as const;
const DISMISS_MERCENARY = 2;

/** `name` says whom the question is about: the game asks the same before a letter or a friend is deleted. */
const confirm = (messageId: number, onOk: () => void, name = '') =>
    UIManager.showPromptBox(`${name}\n${getMessage(messageId)}`.trim(), 'ok', 'cancel', onOk);

/** Feeding a companion. The next meal can be given when the server has answered. */
class Feeding extends AwaitedAnswer {
    offer(serve: () => void): void {
        if (!this.isWaiting) confirm(Questions.FEED, () => this.ask(serve));
    }
}

const commandPet = (cSub: number) => sendRequest(CZ.COMMAND_PET, { cSub });
const careForHomunculus = (command: number) => sendRequest(CZ.COMMAND_MER, { type: HOMUNCULUS_CARE, command });
const feedHomunculus = () => careForHomunculus(HomunculusCare.FEED);

export const petRequests = {
    feeding: new Feeding(),

    details(): void {
        if (Session.Playing && pet.id && !Session.FreezeUI) commandPet(PetCommands.DETAILS);
    },
    feed: () => petRequests.feeding.offer(() => commandPet(PetCommands.FEED)),
    perform: () => commandPet(PetCommands.PERFORM),
    sendBack(): void {
        commandPet(PetCommands.BACK_TO_EGG);
        pet.dismiss();
        PetInformations.remove();
    },
    unequip: () => commandPet(PetCommands.UNEQUIP),
    rename: (szName: string) => sendRequest(CZ.RENAME_PET, { szName }),
    setFeedsItself: (isOn: boolean) => sendRequest(CZ.CONFIG, { Config: PET_FEEDING_CONFIG, Value: Number(isOn) }),
};

export const homunculusRequests = {
    feeding: new Feeding(),

    feed: () => homunculusRequests.feeding.offer(feedHomunculus),
    feedUnasked: (): void => void homunculusRequests.feeding.ask(feedHomunculus),
    dismiss(): void {
        const send = () => {
            careForHomunculus(HomunculusCare.DELETE);
            homunculus.dismiss();
        };
        confirm(Questions.DISMISS, send, homunculus.record.szName);
    },
    act: (command: number) => sendRequest(CZ.COMMAND_MER, { type: 0, command }),
    rename: (name: string) => sendRequest(CZ.RENAME_MER, { name }),
};

export const mercenaryRequests = {
    dismiss(onSent: () => void): void {
        const send = () => {
            sendRequest(CZ.MER_COMMAND, { command: DISMISS_MERCENARY });
            mercenary.dismiss();
            onSent();
        };
        confirm(Questions.DISMISS, send, mercenary.record.name);
    },
};

/** Orders for a homunculus or a mercenary: where to go, and whom to attack. */
export const fighterRequests = {
    moveToOwner: (GID: number) => sendRequest(CZ.REQUEST_MOVETOOWNER, { GID }),
    /** Sends the companion to a cell. A coordinate of 0 or less means that of the pointer. */
    moveTo(GID: number, x = 0, y = 0): void {
        const pointer = MouseState.world;
        sendRequest(CZ.REQUEST_MOVENPC, { GID, dest: [x > 0 ? x : pointer.x, y > 0 ? y : pointer.y] });
    },
    attack: (GID: number, targetGID: number) => sendRequest(CZ.REQUEST_ACTNPC, { GID, targetGID, action: 0 }),
};
