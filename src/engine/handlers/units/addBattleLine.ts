import type { Entity } from '../../../entities/Entity';
import { getPlayer } from '../../../entities/getPlayer';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { homunculus, mercenary, pet } from '../../../player/company/companions';
import { party } from '../../../player/company/party';

const MESSAGE = { PLAYER_TAKES: 1605, OTHER_TAKES: 1606, PLAYER_DEALS: 1607, OTHER_DEALS: 1608 };

const isCompanion = ({ GID }: Entity) => GID === homunculus.id || GID === mercenary.id || GID === pet.id;
const isInParty = ({ display }: Entity) => party.has(display.name);

function tell(message: number, filter: number, ...values: (string | number)[]): void {
    addChatMessage(message, ChatType.INFO, { values, filter });
}

/** Writes damage to the battle log if the player, a companion or a party member deals or takes it. */
export function addBattleLine(attacker: Entity, target: Entity, damage: number): void {
    const { BATTLE, PARTY_BATTLE } = ChatFilter;
    const player = getPlayer();
    const dealer = attacker.display.name;
    const taker = target.display.name;
    if (attacker === player) tell(MESSAGE.PLAYER_DEALS, BATTLE, taker, damage);
    else if (target === player) tell(MESSAGE.PLAYER_TAKES, BATTLE, dealer, damage);
    else if (isCompanion(attacker)) tell(MESSAGE.OTHER_DEALS, BATTLE, dealer, taker, damage);
    else if (isCompanion(target)) tell(MESSAGE.OTHER_TAKES, BATTLE, taker, dealer, damage);
    else if (isInParty(attacker)) tell(MESSAGE.OTHER_DEALS, PARTY_BATTLE, dealer, taker, damage);
    else if (isInParty(target)) tell(MESSAGE.OTHER_TAKES, PARTY_BATTLE, taker, dealer, damage);
}
