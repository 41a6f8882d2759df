import { Session } from '../../../core/state/Session';
import { StatusParameter } from '../../../db/tables/world/StatusParameter';
import type { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { homunculusSkills } from '../../../player/skills/skillBooks';
import { AwaitedAnswer } from '../../../ui/kit/AwaitedAnswer';
import { homunculus } from '../../../windows/companions/Fighter';
import type { PointKind } from '../../../windows/companions/FighterWindow/FighterWindow';
import { HomunInformations } from '../../../windows/companions/HomunInformations/HomunInformations';
import { confirm, connectFighter, FULL, Questions, reportMissingFood, setLife, toLife } from './companionSteps';

const { CZ, ZC } = PACKET;

const CARE = 559;
const Care = { FEED: 1, DELETE: 2 } as const;
const States = { ARRIVED: 0, INTIMACY: 1, FULLNESS: 2 } as const;

const feeding = new AwaitedAnswer();

function setPoints(entity: Entity, kind: PointKind, field: `${PointKind}${'' | '_max'}`, value: number): void {
    setLife(entity, { [field]: value });
    HomunInformations.setHpSpBar(kind, entity.life[kind], entity.life[`${kind}_max`]);
}

const PARAMETERS: Readonly<Record<number, ((entity: Entity, value: number) => unknown) | undefined>> = {
    [StatusParameter.SPEED]: ({ walk }, speed) => Object.assign(walk, { speed }),
    [StatusParameter.EXP]: (_, exp) => HomunInformations.setExp(exp, HomunInformations.base_exp_next),
    [StatusParameter.MAXEXP]: (_, next) => HomunInformations.setExp(HomunInformations.base_exp, next),
    [StatusParameter.HP]: (entity, value) => setPoints(entity, 'hp', 'hp', value),
    [StatusParameter.MAXHP]: (entity, value) => setPoints(entity, 'hp', 'hp_max', value),
    [StatusParameter.SP]: (entity, value) => setPoints(entity, 'sp', 'sp', value),
    [StatusParameter.MAXSP]: (entity, value) => setPoints(entity, 'sp', 'sp_max', value),
    [StatusParameter.CLEVEL]: (entity, clevel) => Object.assign(entity, { clevel }),
};

function onProperties(packet: PacketOf<typeof ZC.PROPERTY_HOMUN3>): void {
    const { entity } = homunculus;
    if (!entity) return;
    entity.attack_range = packet.ATKRange;
    setLife(entity, { ...toLife(packet), hunger: packet.nFullness, hunger_max: FULL });
    HomunInformations.setInformations(packet);
    HomunInformations.startAI();
}

function onStateChange({ state, GID, data }: PacketOf<typeof ZC.CHANGESTATE_MER>): void {
    const entity = EntityManager.get(GID);
    if (!entity) return;
    if (state === States.ARRIVED) {
        Session.homunId = GID;
        HomunInformations.append();
    } else if (state === States.INTIMACY) {
        HomunInformations.setIntimacy(data);
    } else if (state === States.FULLNESS) {
        HomunInformations.setHunger(data);
        setLife(entity, { hunger: data, hunger_max: FULL });
    }
}

function onParameterChange(packet: PacketOf<typeof ZC.HO_PAR_CHANGE>): void {
    const { entity } = homunculus;
    if (!entity) return;
    const apply = PARAMETERS[packet.param];
    if (apply) apply(entity, packet.value);
    else console.log('Homun::onHomunParameterChange() - Unsupported type', packet);
}

function setCallbacks(): void {
    const care = (command: number) => sendRequest(CZ.COMMAND_MER, { type: CARE, command });
    connectFighter(HomunInformations);
    HomunInformations.sendHomunFeed = () => care(Care.FEED);
    HomunInformations.reqHomunFeed = () => {
        if (!feeding.isWaiting) confirm(Questions.FEED, () => feeding.ask(() => care(Care.FEED)));
    };
    HomunInformations.reqDeleteHomun = () => confirm(Questions.DISMISS, () => care(Care.DELETE));
    HomunInformations.reqHomunAction = (command) => sendRequest(CZ.COMMAND_MER, { type: 0, command });
    HomunInformations.reqNameEdit = (name) => sendRequest(CZ.RENAME_MER, { name });
}

export const HomunculusHandlers = {
    init(): void {
        setCallbacks();
        hookPackets([
            handle(
                [ZC.PROPERTY_HOMUN, ZC.PROPERTY_HOMUN2, ZC.PROPERTY_HOMUN3, ZC.PROPERTY_HOMUN4, ZC.PROPERTY_HOMUN5],
                onProperties,
            ),
            handle(ZC.CHANGESTATE_MER, onStateChange),
            handle(ZC.FEED_MER, ({ cRet, ITID }) => {
                feeding.settle();
                if (!cRet) reportMissingFood(ITID);
            }),
            handle([ZC.HO_PAR_CHANGE, ZC.HO_PAR_CHANGE2], onParameterChange),
            handle(ZC.HOSKILLINFO_LIST, ({ skillList }) => homunculusSkills.setSkills(skillList)),
            handle(ZC.HOSKILLINFO_UPDATE, (skill) => homunculusSkills.update(skill)),
        ]);
    },
};
