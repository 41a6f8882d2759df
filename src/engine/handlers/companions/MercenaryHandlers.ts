import { Session } from '../../../core/state/Session';
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { mercenarySkills } from '../../../player/skills/skillBooks';
import { mercenary } from '../../../windows/companions/Fighter';
import { MercenaryInformations } from '../../../windows/companions/MercenaryInformations/MercenaryInformations';
import { confirm, connectFighter, Questions, setLife, toLife } from './companionSteps';

const { CZ, ZC } = PACKET;

const DISMISS = 2;
/** By the mercenary's own parameter ids: the names in the packets, and those of a life bar. */
const POINTS = [
    ['hp', 'hp'],
    ['sp', 'sp'],
    ['maxHP', 'hp_max'],
    ['maxSP', 'sp_max'],
] as const;

function onProperties(packet: PacketOf<typeof ZC.MER_PROPERTY>): void {
    const { entity } = mercenary;
    if (entity) setLife(entity, toLife(packet));
    MercenaryInformations.setInformations(packet);
}

function onArrival(packet: PacketOf<typeof ZC.MER_INIT>): void {
    Session.mercId = packet.AID;
    const { entity } = mercenary;
    if (entity) entity.attack_range = packet.ATKRange;
    MercenaryInformations.append();
    onProperties(packet);
    MercenaryInformations.startAI();
}

function onParameterChange({ param, value }: PacketOf<typeof ZC.MER_PAR_CHANGE>): void {
    if (!(param in POINTS)) return;
    const [field, lifeField] = POINTS[param];
    MercenaryInformations.updatePoints({ [field]: value });
    if (mercenary.entity) setLife(mercenary.entity, { [lifeField]: value });
}

function dismiss(): void {
    sendRequest(CZ.MER_COMMAND, { command: DISMISS });
    MercenaryInformations.hideWithSkills();
}

export const MercenaryHandlers = {
    init(): void {
        connectFighter(MercenaryInformations);
        MercenaryInformations.reqDeleteMercenary = () => confirm(Questions.DISMISS, dismiss);
        hookPackets([
            handle(ZC.MER_INIT, onArrival),
            handle(ZC.MER_PROPERTY, onProperties),
            handle(ZC.MER_PAR_CHANGE, onParameterChange),
            handle(ZC.MER_SKILLINFO_LIST, ({ skillList }) => mercenarySkills.setSkills(skillList)),
            handle(ZC.MER_SKILLINFO_UPDATE, (skill) => mercenarySkills.update(skill)),
        ]);
    },
};
