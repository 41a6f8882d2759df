import { hasFeature } from '../../../core/state/features';
import { handle, hookPackets } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { MapScene } from '../../../scene/MapScene';
import { Enchant } from '../../../windows/crafting/Enchant/Enchant';
import { EnchantGrade } from '../../../windows/crafting/EnchantGrade/EnchantGrade';
import { CheckAttendance } from '../../../windows/quests/CheckAttendance/CheckAttendance';

/** Functions that open a window, by the server's number for it. */
const OPENERS: Readonly<Record<number, ((data: number) => void) | undefined>> = {
    7(state) {
        if (!hasFeature('attendance')) return;
        CheckAttendance.setData(state);
        // The server also sends this to everyone who arrives on a map. The attendance window is shown only when the
        // player has asked for it.
        if (MapScene.isAwaited) return;
        CheckAttendance.show();
    },
    8() {
        if (hasFeature('grading')) EnchantGrade.onOpenEnchantGradeUI();
    },
    10(groupId) {
        if (hasFeature('enchanting')) Enchant.onOpenEnchantUI(groupId);
    },
};

function onOpen({ ui_type, data }: { readonly ui_type: number; readonly data: number }): void {
    const open = OPENERS[ui_type];
    if (open) open(data);
    else console.error(`[PACKET.ZC.UI_OPEN] not implemented (${ui_type})`);
}

export const UiOpenHandlers = {
    init(): void {
        hookPackets([handle([PACKET.ZC.UI_OPEN, PACKET.ZC.UI_OPEN_V3], onOpen)]);
    },
};
