import { getItemName } from '../../../db/lookups/items/getItemName';
import { getItemInfo } from '../../../db/lookups/items/itemInfo';
import { EquipLocations } from '../../../db/tables/items/EquipLocations';
import type { Entity } from '../../../entities/Entity';
import { getPlayer } from '../../../entities/getPlayer';
import { handle, type PacketHook, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { bag } from '../../../player/belongings/bag';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { addItemMessage } from '../../../player/chat/addItemMessage';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { PlayerViewEquip } from '../../../windows/events/PlayerViewEquip';
import { Equipment } from '../../../windows/items/Equipment/Equipment';
import { Inventory } from '../../../windows/items/Inventory/Inventory';
import { WORN_LAYERS } from '../../../windows/items/SlotTable/slotPages';
import { resolveHandGear } from '../units/handGear';

const { ZC } = PACKET;
const { WEAPON, SHIELD, AMMO } = EquipLocations;
const MSG = { WORN: 170, TAKEN_OFF: 171, CANNOT_WEAR: 372 } as const;
/**
 * The highest known answer to a change of the second equipment set: 0 is a success, 1 and 2 are refusals without a
 * message.
 */
const LAST_SWITCH_FLAG = 2;

interface WearAnswer {
    readonly index: number;
    readonly wearLocation: number;
    /** The new look. The oldest servers send it in a separate packet. */
    readonly viewid?: number;
    readonly result: number | boolean;
}

/**
 * Shows equipment in the hands that `locations` names. The other hand keeps its equipment, even if that is still
 * loading. Equipment for both hands is shown in the right one.
 */
function setHands(player: Entity, locations: number, view: number): void {
    if (!(locations & (WEAPON | SHIELD))) return;
    const right = locations & WEAPON ? view : Math.max(player.view.worn.weapon, 0);
    const shield = locations & SHIELD ? view : Math.max(player.view.worn.shield, 0);
    const left = (locations & (WEAPON | SHIELD)) === (WEAPON | SHIELD) ? 0 : shield;
    Object.assign(player, resolveHandGear(right, left, player));
}

function onWorn({ index, wearLocation, viewid, result }: WearAnswer): void {
    if (Number(result) !== 1) {
        addChatMessage(MSG.CANNOT_WEAR, ChatType.ERROR, { filter: ChatFilter.ITEM });
        return;
    }
    const entry = bag.find(index);
    if (!entry) return;
    if (viewid !== undefined) entry.wItemSpriteNumber = viewid;
    bag.equip(entry, wearLocation);
    addItemMessage(getItemName(entry, { plainText: true }), MSG.WORN, ChatType.BLUE | ChatType.ANSWER);

    const player = getPlayer();
    if (!player || viewid === undefined) return;
    for (const { layer, general, costume } of WORN_LAYERS) {
        if (wearLocation & costume) player[layer] = viewid;
        else if (wearLocation & general) player[layer] = Equipment.checkEquipLoc(costume) || viewid;
    }
    setHands(player, wearLocation, viewid);
}

function onTakenOff({ index, wearLocation, result }: WearAnswer): void {
    if (!result) return;
    const entry = bag.unEquip(index);
    if (entry) addItemMessage(getItemInfo(entry.ITID).identifiedDisplayName, MSG.TAKEN_OFF, ChatType.ERROR);

    const player = getPlayer();
    if (!player) return;
    for (const { layer, general, costume } of WORN_LAYERS) {
        if (wearLocation & costume) player[layer] = Equipment.checkEquipLoc(general);
        else if (wearLocation & general) player[layer] = Equipment.checkEquipLoc(costume);
    }
    setHands(player, wearLocation, 0);
}

const OTHERS_EQUIPMENT = [
    ZC.EQUIPWIN_MICROSCOPE,
    ZC.EQUIPWIN_MICROSCOPE_V2,
    ZC.EQUIPWIN_MICROSCOPE_V3,
    ZC.EQUIPWIN_MICROSCOPE_V4,
    ZC.EQUIPWIN_MICROSCOPE_V5,
    ZC.EQUIPWIN_MICROSCOPE_V6,
    ZC.EQUIPWIN_MICROSCOPE_V7,
] as const;

function onOthersEquipment(wearer: PacketOf<(typeof OTHERS_EQUIPMENT)[number]>): void {
    PlayerViewEquip.show();
    PlayerViewEquip.frame.setFolded(false);
    PlayerViewEquip.setTitleBar(wearer.characterName);
    PlayerViewEquip.setEquipmentData(wearer.ItemInfo);
    PlayerViewEquip.setChar2Render(wearer);
}

function isSwitchDone(packetName: string, flag: number): boolean {
    if (flag > LAST_SWITCH_FLAG) console.error(`[PACKET.ZC.${packetName}] - Error!`);
    return flag === 0;
}

export const listEquipmentHooks = (): PacketHook[] => [
    handle([ZC.REQ_TAKEOFF_EQUIP_ACK, ZC.REQ_TAKEOFF_EQUIP_ACK2, ZC.ACK_TAKEOFF_EQUIP_V5], onTakenOff),
    handle([ZC.REQ_WEAR_EQUIP_ACK, ZC.REQ_WEAR_EQUIP_ACK2, ZC.ACK_WEAR_EQUIP_V5], onWorn),
    handle(OTHERS_EQUIPMENT, onOthersEquipment),
    handle(ZC.EQUIP_ARROW, ({ index }) => {
        const arrows = bag.find(index);
        if (arrows) bag.equip(arrows, AMMO);
    }),
    handle(ZC.SEND_SWAP_EQUIPITEM_INFO, ({ ItemInfo }) => {
        for (const { index } of ItemInfo) if (bag.find(index)) Inventory.addItemtoSwitch(index);
    }),
    handle(ZC.REQ_WEAR_SWITCHEQUIP_ADD_RESULT, ({ index, flag }) => {
        if (isSwitchDone('REQ_WEAR_SWITCHEQUIP_ADD_RESULT', flag)) Inventory.addItemtoSwitch(index);
    }),
    handle(ZC.REQ_WEAR_SWITCHEQUIP_REMOVE_RESULT, ({ index, flag }) => {
        if (isSwitchDone('REQ_WEAR_SWITCHEQUIP_REMOVE_RESULT', flag)) Inventory.removeItemFromSwitch(index);
    }),
];
