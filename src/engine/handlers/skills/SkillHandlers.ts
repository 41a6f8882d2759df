import { handle, hookPackets } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { CartDecoration } from '../../../windows/events/carts/CartDecoration';
import { Sense } from '../../../windows/events/Sense/Sense';
import { offerWarpPlaces } from './offerWarpPlaces';
import { listSkillChoiceHooks } from './skillChoices';
import * as effects from './skillEffects';
import * as messages from './skillMessages';
import { connectSkillWindows, listSkillWindowHooks } from './skillWindows';

const { ZC } = PACKET;

const listHooks = () => [
    ...listSkillWindowHooks(),
    ...listSkillChoiceHooks(),

    handle(ZC.SELECTCART, (offer) => CartDecoration.onSelectCart(offer)),
    handle(ZC.MONSTER_INFO, (monster) => Sense.setWindow(monster)),

    handle(ZC.ACK_TOUSESKILL, messages.onSkillFailure),
    handle([ZC.WARPLIST, ZC.WARPLIST2], offerWarpPlaces),
    handle(ZC.NOTIFY_MAPINFO, messages.onMapRefusal),
    handle(ZC.ACK_REMEMBER_WARPPOINT, messages.onWarpPointAnswer),
    handle(ZC.ACK_ITEMIDENTIFY, messages.onIdentified),
    handle(ZC.STARSKILL, messages.onStarMessage),
    handle(ZC.MSG_SKILL, messages.onSkillMessage),

    handle(ZC.NOTIFY_EFFECT, effects.onFixedEffect),
    handle([ZC.NOTIFY_EFFECT2, ZC.NOTIFY_EFFECT3], effects.onEffect),
    handle([ZC.NOTIFY_GROUNDSKILL, ZC.SKILL_SCALE], effects.onGroundSkill),
    handle([ZC.SPIRITS, ZC.SPIRITS2], effects.onSpirits),
    handle(ZC.MILLENNIUMSHIELD, effects.onMillenniumShield),
    handle(ZC.DEVOTIONLIST, effects.onDevotionList),
];

/** Handles packets about the player's skills. */
export const SkillHandlers = {
    init(): void {
        connectSkillWindows();
        hookPackets(listHooks());
    },
};
