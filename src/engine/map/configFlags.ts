import { getPlayer } from '../../entities/getPlayer';
import { addChatMessage } from '../../player/chat/addChatMessage';
import { ChatType } from '../../player/chat/lineKinds';
import { pet } from '../../player/company/companions';
import { HomunInformations } from '../../windows/companions/HomunInformations';
import { Equipment } from '../../windows/items/Equipment/Equipment';

type NotifyField = 'show_eq_flag' | 'pet_autofeeding_flag' | 'call_flag' | 'homunculus_autofeeding_flag';

interface ConfigFlag {
    readonly id: number;
    /** The flag's name in packets that list several flags. */
    readonly field?: NotifyField;
    readonly messages?: readonly [off: number, on: number];
    apply?(value: number): void;
}

function setCallFlag(value: number): void {
    const player = getPlayer();
    if (player) player.call_flag = value;
}

/** The player's settings that the server stores, in the order of their chat lines. */
const FLAGS: readonly ConfigFlag[] = [
    { id: 0, field: 'show_eq_flag', messages: [1358, 1359], apply: (value) => Equipment.setEquipConfig(value) },
    {
        id: 2,
        field: 'pet_autofeeding_flag',
        messages: [2580, 2579],
        apply: (value) => pet.setFeedsItself(value !== 0),
    },
    { id: 1, field: 'call_flag', messages: [2979, 2978], apply: setCallFlag },
    {
        id: 3,
        field: 'homunculus_autofeeding_flag',
        messages: [3283, 3282],
        apply: (value) => HomunInformations.setFeedConfig(value),
    },
    { id: 5, apply: (value) => Equipment.setCostumeConfig(value) },
];

function applyFlag({ apply, messages }: ConfigFlag, value: number, type: number = ChatType.INFO): void {
    apply?.(value);
    if (messages) addChatMessage(messages[value ? 1 : 0], type);
}

/** Handles the answer to a press. `onConfigNotify` also runs at each login, when the player has asked for nothing. */
export function onConfig({ Config, Value }: { readonly Config: number; readonly Value: number }): void {
    const flag = FLAGS.find(({ id }) => id === Config);
    if (flag) applyFlag(flag, Value, ChatType.INFO | ChatType.ANSWER);
    else console.error('[PACKET_ZC_CONFIG] Unknown Config Type %d (value:%d)', Config, Value);
}

export function onConfigNotify(packet: Partial<Record<NotifyField, number>>): void {
    for (const flag of FLAGS) {
        const value = flag.field && packet[flag.field];
        if (value !== undefined) applyFlag(flag, value);
    }
}
