/*
 * Lets players strike monsters, once or again and again, and holds the plain blow that other code
 * can use as well. Each blow is scheduled with the world's clock and checks its target only when
 * it falls; a lasting attack then schedules the next one. A new action, a step or leaving the map
 * cancels the blow that waits.
 */
import { packet } from '../../PacketWriter';
import { subject } from '../../Subject';
import { distance } from '../../world/maps';
import type { Player } from '../../world/Player';
import { POSTURE, UNIT_TYPE, type Unit } from '../../world/Unit';

/**
 * Used both for the player's request and for showing a plain blow.
 */
const ATTACK_ONCE = 0;
const ATTACK_ON = 7;
const CRITICAL_HIT = 10;
const BLOW_MS = 900;
/** Every fifth blow of a unit is critical and deals twice the damage. */
const CRITICAL_BLOW = { every: 5, factor: 2 };
const RESURRECTION_TOKEN = 7621;

/** Strikes a plain blow, which everyone on the map sees. */
export function strike(attacker: Unit, target: Unit, damage = attacker.attack): void {
    // The count belongs to the attacker and runs on across targets, so blows 5, 10 and 15 are
    // critical whoever they hit.
    const isCritical = ++attacker.blows % CRITICAL_BLOW.every === 0;
    const dealt = isCritical ? damage * CRITICAL_BLOW.factor : damage;
    attacker.sendAround(attacker.describeAction(isCritical ? CRITICAL_HIT : ATTACK_ONCE, target.id, dealt));
    target.hurt(dealt, attacker);
}

function riseByToken(player: Player): void {
    const token = player.inventory.find(RESURRECTION_TOKEN);
    // The order matters: a living player keeps the token, and nobody rises unless one was really
    // taken.
    if (token && player.isDead && player.take(token.index)) player.revive();
}

/** The players' attacks on monsters. */
export const fighting = subject((world) => {
    const nextBlows = new Map<Unit, () => void>();
    // Kept when an attack stops, so that clicking again does not bring the next blow sooner.
    const lastBlowAt = new Map<Unit, number>();
    const stopAttack = (unit: Unit) => nextBlows.get(unit)?.();

    function attack(player: Player, targetId: number, goesOn: boolean): void {
        // The first blow falls at once. After a blow at tick 5000, a request at tick 5300 waits
        // 600 ms.
        const waitMs = (lastBlowAt.get(player) ?? -Infinity) + BLOW_MS - world.tick;
        nextBlows.set(
            player,
            world.after(waitMs, () => {
                const target = world.units.get(targetId);
                if (target?.type !== UNIT_TYPE.MONSTER || target.map !== player.map) return;
                if (player.posture !== POSTURE.STANDING) return;
                // One cell more than the range is allowed, since the client sees a walker farther on than the server
                // does.
                if (distance(player.cell, target.cell) > player.attackRange + 1) {
                    // The answer holds both cells and the range, and the attack ends here even if
                    // it was to go on.
                    const cells = [...target.cell, ...player.cell, player.attackRange];
                    player.send(
                        packet(0x0139, 16)
                            .u32(target.id)
                            .list(cells, (w, value) => w.u16(value)),
                    );
                    return;
                }
                player.halt();
                // Has to be set before the next call of `attack`, which counts its 900 ms from
                // here.
                lastBlowAt.set(player, world.tick);
                strike(player, target);
                if (goesOn) attack(player, targetId, true);
            }),
        );
    }

    function act(player: Player, targetId: number, action: number): void {
        // Any action stops the old attack, even one that starts no new one, so a player never has
        // two blows waiting.
        stopAttack(player);
        if (action === ATTACK_ONCE || action === ATTACK_ON) attack(player, targetId, action === ATTACK_ON);
    }

    world.removed.on(stopAttack);

    return {
        stopAttack,
        requests: [
            [0x0437, 7, (player, r) => act(player, r.u32(), r.u8())],
            [0x035f, 5, stopAttack], // the player walks away
            [0x0118, 2, stopAttack],
            [0x0292, 2, riseByToken],
        ],
    };
});
