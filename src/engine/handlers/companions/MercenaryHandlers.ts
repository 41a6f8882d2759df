import { EntityManager } from '../../../entities/EntityManager';
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { mercenary } from '../../../player/company/companions';
import { mercenarySkills } from '../../../player/skills/skillBooks';
import { openBeneath } from '../../../ui/window/layers';
import { fighters } from '../../../windows/companions/Fighter';
import { MercenaryInformations } from '../../../windows/companions/MercenaryInformations';
import { toLife } from './companionSteps';

const { ZC } = PACKET;

/**
 * HP, SP and their maxima, by the mercenary's parameter ids: the name in the packets, then the name in the life bar.
 */
const POINTS = [
    ['hp', 'hp'],
    ['sp', 'sp'],
    ['maxHP', 'hp_max'],
    ['maxSP', 'sp_max'],
] as const;

function onProperties(packet: PacketOf<typeof ZC.MER_PROPERTY>): void {
    if (mercenary.unitId) EntityManager.setLife(mercenary.unitId, toLife(packet));
    mercenary.learn(packet);
}

function onArrival(packet: PacketOf<typeof ZC.MER_INIT>): void {
    mercenary.arrive(packet.AID);
    const { entity } = fighters.mercenary;
    if (entity) entity.attack_range = packet.ATKRange;
    openBeneath(() => MercenaryInformations.bringBack());
    onProperties(packet);
    fighters.mercenary.startAI();
}

function onParameterChange({ param, value }: PacketOf<typeof ZC.MER_PAR_CHANGE>): void {
    if (!(param in POINTS)) return;
    const [field, lifeField] = POINTS[param];
    mercenary.learn({ [field]: value });
    if (mercenary.unitId) EntityManager.setLife(mercenary.unitId, { [lifeField]: value });
}

export const MercenaryHandlers = {
    init(): void {
        fighters.mercenary.storeAssist();
        hookPackets([
            handle(ZC.MER_INIT, onArrival),
            handle(ZC.MER_PROPERTY, onProperties),
            handle(ZC.MER_PAR_CHANGE, onParameterChange),
            handle(ZC.MER_SKILLINFO_LIST, ({ skillList }) => mercenarySkills.setSkills(skillList)),
            handle(ZC.MER_SKILLINFO_UPDATE, (skill) => mercenarySkills.updateSkill(skill)),
        ]);
    },
};
