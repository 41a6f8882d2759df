/*
 * Answers the HUD's commands and counts monster kills against an allowance. The state is kept per
 * account: the handshake stores a build word, and from then on a kill raises the count and tells
 * the stamina again, unless stamina is switched off. The other commands flip stored switches, send
 * the position again or list who else is playing.
 */
import { packet } from '../../PacketWriter';
import { subject } from '../../Subject';
import type { Player } from '../../world/Player';
import { UNIT_TYPE } from '../../world/Unit';
import { memberships } from './memberships';
import { perAccount } from './perAccount';

const DAILY_KILLS = { regular: 6000, vip: 12_000 };

/** Switches whose state is only reported. The server doesn't fight or drink potions for the player. */
const SWITCHES = { '@ab': 'Auto Support', '@autopots': 'AutoPots', '@autobattle': 'Auto Attack' };

/** The phone HUD's handshake, card stamina, and what its small buttons send. */
export const hudCommands = subject((world) => {
    const stateOf = perAccount(() => ({ buildWord: '', isStaminaOn: true, kills: 0, switchedOn: new Set<string>() }));

    function tellStamina(player: Player): void {
        const isVip = world.use(memberships).passOf(player).isVip;
        const total = isVip ? DAILY_KILLS.vip : DAILY_KILLS.regular;
        const { kills, isStaminaOn } = stateOf(player);
        // Kills are counted beyond the total, so the rest is held at 0. After 6100 kills, a
        // regular player has 0 of 6000 left, and a VIP 5900 of 12000.
        const remaining = Math.max(total - kills, 0);
        player.tell(`HVLStaminaMode|${Number(isStaminaOn)}`);
        player.tell(`Card stamina: ${remaining}/${total} kills remaining. Auto-Battle rewards: ${isVip ? 80 : 50}%.`);
    }

    function greet(player: Player, words: string): void {
        // Text without a space leaves this undefined, which the kill counter treats as if no
        // handshake had taken place.
        stateOf(player).buildWord = words.split(' ')[1];
        tellStamina(player);
    }

    function setStamina(player: Player, words: string): void {
        stateOf(player).isStaminaOn = words === 'on';
        tellStamina(player);
    }

    // Makes one handler per switch. delete returns false if the name wasn't in the set, and only
    // then is it added, so each call turns the state around.
    const flip = (name: string) => (player: Player) => {
        const { switchedOn } = stateOf(player);
        if (!switchedOn.delete(name)) switchedOn.add(name);
        player.tell(`${name} is ${switchedOn.has(name) ? 'on' : 'off'}.`);
    };

    function refresh(player: Player): void {
        // The halt comes first, so that the cell sent next isn't one that a walk is about to
        // leave.
        player.halt();
        player.send(packet(0x0088, 10).u32(player.id).u16(player.cell[0], player.cell[1]));
        player.tell('Your position has been refreshed.');
    }

    function searchParty(player: Player): void {
        const names = world.playersOnline.filter((other) => other !== player).map(({ name }) => name);
        player.tell(names.length > 0 ? `Also playing: ${names.join(', ')}` : 'Nobody else is playing.');
    }

    world.died.on((unit, killer) => {
        // The killer needn't be a player. Looking it up among those online sorts out the others
        // and gives the result the type Player.
        const player = world.playersOnline.find((online) => online === killer);
        if (!player || unit.type !== UNIT_TYPE.MONSTER) return;
        const state = stateOf(player);
        if (!state.buildWord || !state.isStaminaOn) return;
        state.kills++;
        tellStamina(player);
    });

    return {
        stateOf,
        commands: {
            '@hvlhud': greet,
            '@stamina': setStamina,
            '@cardstamina': tellStamina,
            '@refresh': refresh,
            '@partysearch': searchParty,
            ...Object.fromEntries(Object.entries(SWITCHES).map(([command, name]) => [command, flip(name)])),
        },
    };
});
