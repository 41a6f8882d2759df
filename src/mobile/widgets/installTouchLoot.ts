import { pickUpNearestItem } from '../../controls/map/combatActions';
import { MobileUI } from '../../controls/touch/MobileUI/MobileUI';
import { recognizePress } from '../../controls/touch/recognizePress';
import { every } from '../../core/every';
import { Session } from '../../core/state/Session';
import { EntityManager } from '../../entities/EntityManager';
import { ObjectTypes } from '../../entities/entityTypes';
import { getPlayer } from '../../entities/getPlayer';
import { canAskWhatIsHandled, onceHandled } from '../../network/keepAlive';
import { createElement } from '../../ui/kit/createElement';
import { Hud } from '../hud/Hud';
import { createLineIcon } from '../kit/HudLineIcons';

const HOLD_MS = 350;
const REPEAT_MS = 700;
const MOVE_PIXELS = 18;
const RANGE_CELLS = 6;
const MAX_ATTEMPTS = 5;

const isBlocked = () => Hud.isBusy() || !Session.Playing || !getPlayer() || document.hidden;

function findLootInRange(): number | undefined {
    const player = getPlayer();
    const item = player && EntityManager.getClosestEntity(player, ObjectTypes.TYPE_ITEM);
    if (!item) return undefined;
    const cells = Math.max(...[0, 1].map((axis) => Math.abs(item.position[axis] - player.position[axis])));
    return cells > RANGE_CELLS ? undefined : Number(item.GID);
}

/** Adds the Loot button. A tap on it picks up one item, and a hold one after another. */
export function installTouchLoot(): void {
    const button = createElement(
        'button',
        {
            id: 'pickupButton',
            // The class `disabled` hides the button. The overlay takes it away when it shows its controls.
            className: 'disabled',
            label: 'Loot: tap for one item, hold to collect nearby',
            title: 'Tap to loot · Hold to collect nearby',
        },
        createLineIcon('loot'),
        createElement('span', { className: 'hvl-sr', text: 'Loot' }),
    );
    MobileUI.query('#buttonContainer').prepend(button);

    let tried: { readonly id: number; count: number; isAnswered: boolean } | undefined;
    let stopRepeating: (() => void) | undefined;

    /** Tries to pick up an item. False when there is nothing more to pick up or looting is blocked. */
    function attempt(): boolean {
        if (isBlocked()) return false;
        const id = findLootInRange();
        if (id === undefined) {
            Hud.message('No loot nearby.');
            return false;
        }
        if (tried?.id !== id) tried = { id, count: 0, isAnswered: true };
        const item = tried;
        // On a slow line, nothing is known of the last attempt yet.
        if (!item.isAnswered) return true;
        if (item.count >= MAX_ATTEMPTS) {
            Hud.message('Cannot collect this item. Check ownership, space or weight.');
            return false;
        }
        item.count++;
        pickUpNearestItem();
        if (canAskWhatIsHandled()) {
            item.isAnswered = false;
            onceHandled(() => {
                item.isAnswered = true;
            });
        }
        return true;
    }

    const press = recognizePress(button, {
        holdMs: HOLD_MS,
        movePixels: MOVE_PIXELS,
        accepts: () => !isBlocked(),
        onTap() {
            tried = undefined;
            attempt();
        },
        onHold() {
            const goOn = () => attempt() || press.cancel();
            tried = undefined;
            button.classList.add('looting');
            stopRepeating = every(REPEAT_MS, goOn);
            goOn();
        },
        onEnd() {
            stopRepeating?.();
            button.classList.remove('looting');
        },
    });
    Hud.onCancelGestures(press.cancel);
}
