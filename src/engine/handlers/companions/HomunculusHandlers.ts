import { StatusParameter } from '../../../db/tables/world/StatusParameter';
import type { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { homunculus } from '../../../player/company/companions';
import { homunculusSkills } from '../../../player/skills/skillBooks';
import { homunculusRequests } from '../../../windows/companions/companionRequests';
import { fighters } from '../../../windows/companions/Fighter';
import { HomunInformations } from '../../../windows/companions/HomunInformations';
import { FULL, reportMissingFood, setLife, toLife } from './companionSteps';

const { ZC } = PACKET;

const States = { ARRIVED: 0, INTIMACY: 1, FULLNESS: 2 } as const;

const PARAMETERS: Readonly<Record<number, ((entity: Entity, value: number) => unknown) | undefined>> = {
    [StatusParameter.SPEED]: ({ walk }, speed) => Object.assign(walk, { speed }),
    [StatusParameter.EXP]: (_, exp) => homunculus.learn({ exp }),
    [StatusParameter.MAXEXP]: (_, maxEXP) => homunculus.learn({ maxEXP }),
    [StatusParameter.HP]: (entity, hp) => setPoints(entity, { hp }, { hp }),
    [StatusParameter.MAXHP]: (entity, maxHP) => setPoints(entity, { maxHP }, { hp_max: maxHP }),
    [StatusParameter.SP]: (entity, sp) => setPoints(entity, { sp }, { sp }),
    [StatusParameter.MAXSP]: (entity, maxSP) => setPoints(entity, { maxSP }, { sp_max: maxSP }),
    [StatusParameter.CLEVEL]: (entity, clevel) => Object.assign(entity, { clevel }),
};

function setPoints(
    entity: Entity,
    points: Parameters<typeof homunculus.learn>[0],
    life: Parameters<typeof setLife>[1],
): void {
    homunculus.learn(points);
    setLife(entity, life);
}

function onProperties(packet: PacketOf<typeof ZC.PROPERTY_HOMUN3>): void {
    const { entity } = fighters.homunculus;
    if (!entity) return;
    entity.attack_range = packet.ATKRange;
    setLife(entity, { ...toLife(packet), hunger: packet.nFullness, hunger_max: FULL });
    homunculus.learn(packet);
    homunculusSkills.setPoints(packet.SKPoint);
    fighters.homunculus.startAI();
}

function onStateChange({ state, GID, data }: PacketOf<typeof ZC.CHANGESTATE_MER>): void {
    const entity = EntityManager.get(GID);
    if (!entity) return;
    if (state === States.ARRIVED) {
        homunculus.arrive(GID);
        HomunInformations.append();
    } else if (state === States.INTIMACY) {
        homunculus.learn({ nRelationship: data });
    } else if (state === States.FULLNESS) {
        homunculus.learn({ nFullness: data });
        setLife(entity, { hunger: data, hunger_max: FULL });
    }
}

function onParameterChange(packet: PacketOf<typeof ZC.HO_PAR_CHANGE>): void {
    const { entity } = fighters.homunculus;
    if (!entity) return;
    const apply = PARAMETERS[packet.param];
    if (apply) apply(entity, packet.value);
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
