import { Session } from '../../../core/state/Session';
import { EffectIds } from '../../../db/tables/skills/EffectIds';
import { EffectManager } from '../../../effects/EffectManager';
import { handle, type PacketHook, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { bag } from '../../../player/belongings/bag';
import { TickTimers } from '../../../renderer/frame/TickTimers';
import { openUnasked } from '../../../ui/window/layers';
import { LaphineSys } from '../../../windows/crafting/boxes/LaphineSys';
import { LaphineUpg } from '../../../windows/crafting/boxes/LaphineUpg';
import { ItemReform } from '../../../windows/crafting/ItemReform/ItemReform';
import { showItemDetails } from '../../../windows/items/ItemInfo/itemDetails';

const { ZC } = PACKET;
const SUCCESS_EFFECT_MS = 3000;

function onReformed({ index, result }: PacketOf<typeof ZC.ITEM_REFORM_ACK>): void {
    if (!ItemReform.settleRequest() || result !== 0) return;
    const entry = bag.carried.get(index);
    EffectManager.spam({ effectId: EffectIds.EF_NEW_SUCCESS, ownerAID: Session.AID });
    const showResult = () => {
        // If the map has changed meanwhile, the inventory is new, and the details of the old item are no longer wanted.
        if (!entry || bag.carried.get(index) !== entry) return;
        // The player may be about to press on something else by then.
        openUnasked(() => showItemDetails(entry, { compare: true }));
    };
    TickTimers.setTimeout(showResult, SUCCESS_EFFECT_MS);
    ItemReform.close();
}

/** Reform, synthesis and upgrade. A refusal leaves the window as it is. */
export const listRecipeHooks = (): PacketHook[] => [
    handle(ZC.OPEN_REFORM_UI, ({ ITID }) => ItemReform.open(ITID)),
    handle(ZC.ITEM_REFORM_ACK, onReformed),
    handle(ZC.RANDOM_COMBINE_ITEM_UI_OPEN, ({ itemId }) => LaphineSys.open(itemId)),
    handle(ZC.ACK_RANDOM_COMBINE_ITEM, ({ result }) => LaphineSys.onAnswer(result)),
    handle(ZC.RANDOM_UPGRADE_ITEM_UI_OPEN, ({ itemId }) => LaphineUpg.open(itemId)),
    handle(ZC.ACK_RANDOM_UPGRADE_ITEM, ({ result }) => LaphineUpg.onAnswer(result)),
];
