import { getMessage } from '../../../db/lookups/messages';
import { getPetEmotion, getPetFriendlyState, getPetHungryState } from '../../../db/lookups/pets';
import { PetMotion } from '../../../db/tables/pets/PetMotion';
import type { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { pet } from '../../../player/company/companions';
import { openBeneath } from '../../../ui/window/layers';
import { petRequests } from '../../../windows/companions/companionRequests';
import { PetInformations } from '../../../windows/companions/PetInformations/PetInformations';
import { ItemSelection } from '../../../windows/crafting/choices/ItemSelection';
import { SlotMachine } from '../../../windows/events/SlotMachine/SlotMachine';
import { SkillTargetSelection } from '../../../windows/skills/SkillTargetSelection/SkillTargetSelection';
import { letPetTalk } from '../player/petTalk';
import { FULL, reportMissingFood } from './companionSteps';
import { onPetAct, perform, showAccessory, toEmotionAct } from './petActs';

const { CZ, ZC } = PACKET;

const CAPTURE = { SKID: -10, level: 0 };
const CHOOSE_EGG = 599;
const PetChanges = { OWN: 0, INTIMACY: 1, FULLNESS: 2, ACCESSORY: 3, PERFORMANCE: 4 } as const;

function onCaptureStart(): void {
    SkillTargetSelection.show();
    SkillTargetSelection.set(CAPTURE, SkillTargetSelection.TYPE.PET, 'Capture Monster');
    SkillTargetSelection.onPetSelected = (targetAID) => {
        SlotMachine.onTry = () => sendRequest(CZ.TRYCAPTURE_MONSTER, { targetAID });
        // If the slot machine still shows the result of the last try, this resets it.
        SlotMachine.hide();
        SlotMachine.show();
    };
}

function onEggList({ eggList }: PacketOf<typeof ZC.PETEGG_LIST>): void {
    if (eggList.length === 0) return;
    ItemSelection.setList(eggList);
    ItemSelection.ask(getMessage(CHOOSE_EGG), (index) => {
        if (index > -1) sendRequest(CZ.SELECT_PETEGG, { index });
    });
}

/** A pet's life bar shows how well fed the pet is. */
const showFullness = (GID: number, hp: number) => EntityManager.setLife(GID, { hp, hp_max: FULL });

function onProperties(packet: PacketOf<typeof ZC.PROPERTY_PET>): void {
    pet.describe(packet);
    openBeneath(() => PetInformations.frame.bringBack());
    if (!pet.unitId) return;
    showFullness(pet.unitId, packet.nFullness);
    const entity = EntityManager.get(pet.unitId);
    if (!entity) return;
    entity.display.name = packet.szName;
    entity.display.refresh(entity);
    entity.life.intimacy = packet.nRelationship;
}

function adopt({ GID, job }: Entity): void {
    pet.arrive(Number(GID));
    pet.learn({ GID: Number(GID), job: Number(job) });
}

/** Updates a pet. The player's own pet is updated even while it is out of view. */
function onStateChange({ type, GID, data }: PacketOf<typeof ZC.CHANGESTATE_PET>): void {
    const entity = EntityManager.get(GID);
    const isOwn = GID !== 0 && GID === pet.unitId;
    if (!entity && !isOwn) return;
    if (type === PetChanges.INTIMACY) pet.learn({ friendly: data });
    if (type === PetChanges.FULLNESS) {
        pet.setHunger(data);
        showFullness(GID, data);
    }
    if (type === PetChanges.ACCESSORY && isOwn) pet.learn({ accessory: data });
    if (!entity) return;
    if (type === PetChanges.OWN) adopt(entity);
    if (type === PetChanges.ACCESSORY) showAccessory(entity, data);
    if (type === PetChanges.PERFORMANCE) perform(entity, data);
}

/** Handles the answer to feeding. The owner's client also tells the others how the pet liked its meal. */
function onFed({ cRet, ITID }: PacketOf<typeof ZC.FEED_PET>): void {
    petRequests.feeding.settle();
    if (cRet === 0) {
        reportMissingFood(ITID);
        return;
    }
    const { friendly = 0, oldHungry = 0 } = pet.record;
    const hunger = getPetHungryState(oldHungry);
    const emotion = getPetEmotion(hunger, getPetFriendlyState(friendly), PetMotion.PM_FEEDING);
    if (emotion && emotion > 0) sendRequest(CZ.PET_ACT, { data: toEmotionAct(emotion) });
    letPetTalk(PetMotion.PM_FEEDING);
}

/** Catching, hatching and keeping a pet. */
export const PetHandlers = {
    init(): void {
        hookPackets([
            handle(ZC.START_CAPTURE, onCaptureStart),
            handle(ZC.TRYCAPTURE_MONSTER, ({ result }) => SlotMachine.setResult(result)),
            handle(ZC.PETEGG_LIST, onEggList),
            handle(ZC.PROPERTY_PET, onProperties),
            handle(ZC.FEED_PET, onFed),
            handle(ZC.CHANGESTATE_PET, onStateChange),
            handle(ZC.PET_ACT, onPetAct),
        ]);
    },
};
