import { StatusParameter } from '../../../db/tables/world/StatusParameter';
import type { Entity } from '../../../entities/Entity';
import { EntityManager, type LifeValues } from '../../../entities/EntityManager';
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { homunculus } from '../../../player/company/companions';
import { homunculusSkills } from '../../../player/skills/skillBooks';
import { openBeneath } from '../../../ui/window/layers';
import { homunculusRequests } from '../../../windows/companions/companionRequests';
import { fighters } from '../../../windows/companions/Fighter';
import { HomunInformations } from '../../../windows/companions/HomunInformations';
import { FULL, reportMissingFood, toLife } from './companionSteps';

const { ZC } = PACKET;

const States = { ARRIVED: 0, INTIMACY: 1, FULLNESS: 2 } as const;

/** What to do with each parameter. `entity` is null while the homunculus is out of view. */
const PARAMETERS: Readonly<Record<number, ((value: number, entity: Entity | null) => unknown) | undefined>> = {
    [StatusParameter.SPEED]: (speed, entity) => entity && Object.assign(entity.walk, { speed }),
    [StatusParameter.EXP]: (exp) => homunculus.learn({ exp }),
    [StatusParameter.MAXEXP]: (maxEXP) => homunculus.learn({ maxEXP }),
    [StatusParameter.HP]: (hp) => setPoints({ hp }, { hp }),
    [StatusParameter.MAXHP]: (maxHP) => setPoints({ maxHP }, { hp_max: maxHP }),
    [StatusParameter.SP]: (sp) => setPoints({ sp }, { sp }),
    [StatusParameter.MAXSP]: (maxSP) => setPoints({ maxSP }, { sp_max: maxSP }),
    [StatusParameter.CLEVEL]: (clevel, entity) => entity && Object.assign(entity, { clevel }),
};

function setPoints(points: Parameters<typeof homunculus.learn>[0], life: LifeValues): void {
    homunculus.learn(points);
    EntityManager.setLife(homunculus.unitId, life);
}

function onProperties(packet: PacketOf<typeof ZC.PROPERTY_HOMUN3>): void {
    if (!homunculus.unitId) return;
    homunculus.learn(packet);
    homunculusSkills.setPoints(packet.SKPoint);
    const life = { ...toLife(packet), hunger: packet.nFullness, hunger_max: FULL };
    EntityManager.setLife(homunculus.unitId, life);
    const { entity } = fighters.homunculus;
    if (!entity) return;
    entity.attack_range = packet.ATKRange;
    fighters.homunculus.startAI();
}

function onStateChange({ state, GID, data }: PacketOf<typeof ZC.CHANGESTATE_MER>): void {
    if (!EntityManager.get(GID) && (!GID || GID !== homunculus.unitId)) return;
    if (state === States.ARRIVED) {
        homunculus.arrive(GID);
        openBeneath(() => HomunInformations.bringBack());
    } else if (state === States.INTIMACY) {
        homunculus.learn({ nRelationship: data });
    } else if (state === States.FULLNESS) {
        homunculus.learn({ nFullness: data });
        EntityManager.setLife(GID, { hunger: data, hunger_max: FULL });
    }
}

function onParameterChange(packet: PacketOf<typeof ZC.HO_PAR_CHANGE>): void {
    if (!homunculus.unitId) return;
    const apply = PARAMETERS[packet.param];
    if (apply) apply(packet.value, fighters.homunculus.entity);
    else console.log('Homun::onHomunParameterChange() - Unsupported type', packet);
}

export const HomunculusHandlers = {
    init(): void {
        fighters.homunculus.storeAssist();
        hookPackets([
            handle(
                [ZC.PROPERTY_HOMUN, ZC.PROPERTY_HOMUN2, ZC.PROPERTY_HOMUN3, ZC.PROPERTY_HOMUN4, ZC.PROPERTY_HOMUN5],
                onProperties,
            ),
            handle(ZC.CHANGESTATE_MER, onStateChange),
            handle(ZC.FEED_MER, ({ cRet, ITID }) => {
                homunculusRequests.feeding.settle();
                if (!cRet) reportMissingFood(ITID);
            }),
            handle([ZC.HO_PAR_CHANGE, ZC.HO_PAR_CHANGE2], onParameterChange),
            handle(ZC.HOSKILLINFO_LIST, ({ skillList }) => homunculusSkills.setSkills(skillList)),
            handle(ZC.HOSKILLINFO_UPDATE, (skill) => homunculusSkills.updateSkill(skill)),
        ]);
    },
};
