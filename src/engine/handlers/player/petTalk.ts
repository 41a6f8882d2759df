import { clock } from '../../../core/clock';
import { Session } from '../../../core/state/Session';
import { getPetHungryState, getPetTalkNumber } from '../../../db/lookups/pets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';

/** Only a pet that is fonder of its owner than this remarks on what happens to them. */
const TALKING_FRIENDLINESS = 900;
const PAUSE_MS = 10_000;

export const hasPetBeenQuiet = (): boolean => clock.now() - (Session.pet.lastTalk ?? 0) > PAUSE_MS;

export function letPetTalk(motion: number): void {
    const { pet } = Session;
    if (!Session.petId || (pet.friendly ?? 0) <= TALKING_FRIENDLINESS) return;
    const hunger = getPetHungryState(pet.oldHungry ?? 0);
    sendRequest(PACKET.CZ.PET_ACT, { data: getPetTalkNumber(pet.job ?? 0, motion, hunger) });
    pet.lastTalk = clock.now();
}
