import { Session } from '../../../core/state/Session';
import { getMessage } from '../../../db/lookups/messages';
import { getPetEmotion, getPetFriendlyState, getPetHungryState } from '../../../db/lookups/pets';
import { PetMotion } from '../../../db/tables/pets/PetMotion';
import type { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { AwaitedAnswer } from '../../../ui/kit/AwaitedAnswer';
import { PetEvolution } from '../../../windows/companions/PetEvolution/PetEvolution';
import { PetInformations } from '../../../windows/companions/PetInformations/PetInformations';
import { ItemSelection } from '../../../windows/crafting/choices/ItemSelection';
import { SlotMachine } from '../../../windows/events/SlotMachine/SlotMachine';
import { addChatMessage } from '../../../windows/kit/addChatMessage';
import { SkillTargetSelection } from '../../../windows/skills/SkillTargetSelection/SkillTargetSelection';
import { NpcHandlers } from '../npcs/NpcHandlers';
import { letPetTalk } from '../player/petTalk';
import { confirm, FULL, Questions, reportMissingFood } from './companionSteps';
import { onPetAct, perform, showAccessory, toEmotionAct } from './petActs';

const { CZ, ZC } = PACKET;

const Commands = { DETAILS: 0, FEED: 1, PERFORM: 2, BACK_TO_EGG: 3, UNEQUIP: 4 } as const;
const CAPTURE = { SKID: -10, level: 0 };
const EVOLVING_INTIMACY = 1000;
const NOT_CLOSE_ENOUGH = 2576;
const CHOOSE_EGG = 599;

const feeding = new AwaitedAnswer();

function onCaptureStart(): void {
    SkillTargetSelection.append();
    SkillTargetSelection.set(CAPTURE, SkillTargetSelection.TYPE.PET, 'Capture Monster');
    SkillTargetSelection.onPetSelected = (targetAID) => {
        SlotMachine.onTry = () => sendRequest(CZ.TRYCAPTURE_MONSTER, { targetAID });
        SlotMachine.append();
    };
}

function onEggList({ eggList }: PacketOf<typeof ZC.PETEGG_LIST>): void {
    if (eggList.length === 0) return;
    ItemSelection.setList(eggList);
    ItemSelection.ask(getMessage(CHOOSE_EGG), (index) => {
        if (index > -1) sendRequest(CZ.SELECT_PETEGG, { index });
    });
}

/** A pet's life bar shows how full it is. */
function setFullness(entity: Entity, fullness: number): void {
    const { pet } = Session;
    pet.oldHungry = pet.hungry ?? fullness;
    pet.hungry = fullness;
    Object.assign(entity.life, { hp: fullness, hp_max: FULL }).update();
}

function onProperties(packet: PacketOf<typeof ZC.PROPERTY_PET>): void {
    const { pet, petId } = Session;
    // The short form of the packet has no job.
    const { szName, job = pet.job, nLevel, nRelationship, nFullness } = packet;
    PetInformations.append();
    PetInformations.setInformations({ ...packet, job });
    if (!petId) return;
    pet.name = szName;
    const entity = EntityManager.get(petId);
    if (!entity) return;
    Object.assign(pet, { job, clevel: nLevel, friendly: nRelationship });
    entity.display.name = szName;
    entity.display.refresh(entity);
    entity.life.intimacy = nRelationship;
    setFullness(entity, nFullness);
}

function adopt({ GID, job }: Entity): void {
    Session.petId = Session.pet.GID = Number(GID);
    Session.pet.job = Number(job);
}

function changeIntimacy(_: Entity, intimacy: number): void {
    PetInformations.setIntimacy(intimacy);
    Session.pet.friendly = intimacy;
}

function changeFullness(entity: Entity, fullness: number): void {
    PetInformations.setHunger(fullness);
    setFullness(entity, fullness);
}

function onStateChange({ type, GID, data }: PacketOf<typeof ZC.CHANGESTATE_PET>): void {
    const entity = EntityManager.get(GID);
    const changesByType = [adopt, changeIntimacy, changeFullness, showAccessory, perform];
    if (entity) changesByType[type]?.(entity, data);
}

/** It is the owner's client that tells everybody how the pet liked its meal. */
function onFed({ cRet, ITID }: PacketOf<typeof ZC.FEED_PET>): void {
    feeding.settle();
    if (cRet === 0) {
        reportMissingFood(ITID);
        return;
    }
    const { friendly = 0, oldHungry = 0 } = Session.pet;
    const hunger = getPetHungryState(oldHungry);
    const emotion = getPetEmotion(hunger, getPetFriendlyState(friendly), PetMotion.PM_FEEDING);
    if (emotion && emotion > 0) sendRequest(CZ.PET_ACT, { data: toEmotionAct(emotion) });
    letPetTalk(PetMotion.PM_FEEDING);
}

function offerEvolution(job: number, eggId?: number): void {
    if ((Session.pet.friendly ?? 0) < EVOLVING_INTIMACY) {
        addChatMessage(NOT_CLOSE_ENOUGH);
        return;
    }
    PetEvolution.SetInfo(job, eggId);
    PetEvolution.append();
    PetEvolution.frame.show();
    PetInformations.frame.hide();
}

function setCallbacks(): void {
    const command = (cSub: number) => sendRequest(CZ.COMMAND_PET, { cSub });
    PetInformations.reqPetDetails = () => {
        if (Session.Playing && Session.petId && !Session.FreezeUI) command(Commands.DETAILS);
    };
    PetInformations.reqPetFeed = () => {
        if (!feeding.isWaiting) confirm(Questions.FEED, () => feeding.ask(() => command(Commands.FEED)));
    };
    PetInformations.reqPetAction = () => command(Commands.PERFORM);
    PetInformations.reqBackToEgg = () => {
        command(Commands.BACK_TO_EGG);
        PetInformations.remove();
    };
    PetInformations.reqUnEquipPet = () => command(Commands.UNEQUIP);
    PetInformations.reqNameEdit = (szName) => sendRequest(CZ.RENAME_PET, { szName });
    PetInformations.reqEvolution = offerEvolution;
    NpcHandlers.onBattleSummary = (dialog) => PetInformations.arrangeBeside(dialog);
}

/** Catching, hatching and keeping a pet. */
export const PetHandlers = {
    init(): void {
        setCallbacks();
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
