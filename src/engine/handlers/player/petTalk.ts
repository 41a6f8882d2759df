import { clock } from '../../../core/clock';
import { getPetHungryState, getPetTalkNumber } from '../../../db/lookups/pets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { pet } from '../../../player/company/companions';

/** A pet comments on its owner's life only above this intimacy. */
const TALKING_FRIENDLINESS = 900;
const PAUSE_MS = 10_000;

export const hasPetBeenQuiet = (): boolean => clock.now() - (pet.record.lastTalk ?? 0) > PAUSE_MS;

export function letPetTalk(motion: number): void {
    const { friendly = 0, oldHungry = 0, job = 0 } = pet.record;
    if (!pet.id || friendly <= TALKING_FRIENDLINESS) return;
    sendRequest(PACKET.CZ.PET_ACT, { data: getPetTalkNumber(job, motion, getPetHungryState(oldHungry)) });
    pet.learn({ lastTalk: clock.now() });
}
