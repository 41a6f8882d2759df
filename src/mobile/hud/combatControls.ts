import { CombatRefusal, tellNoMonster } from '../../controls/map/combatActions';
import { moveFocus } from '../../controls/map/moveFocus';
import { keepFromMap } from '../../controls/touch/keepFromMap';
import { MobileUI } from '../../controls/touch/MobileUI/MobileUI';
import { onTap } from '../../controls/touch/recognizePress';
import { Session } from '../../core/state/Session';
import type { Entity } from '../../entities/Entity';
import { EntityManager } from '../../entities/EntityManager';
import { ObjectTypes } from '../../entities/entityTypes';
import { getPlayer } from '../../entities/getPlayer';
import { bag } from '../../player/belongings/bag';
import { itemRequests } from '../../player/belongings/itemRequests';
import { isMountItem } from '../../player/belongings/itemRules';
import { createElement } from '../../ui/kit/createElement';
import { SkillTargetSelection } from '../../windows/skills/SkillTargetSelection/SkillTargetSelection';
import { createDropItemsDialog } from '../inventory/createDropItemsDialog';
import { createLineIcon } from '../kit/HudLineIcons';
import { installSheet } from '../kit/installSheet';
import { setAttribute, setLabel, setText } from '../kit/writeChanges';
import { PAGE_COUNT, rotateSkillSets } from '../slots/TouchSlotModel';
import { TouchSlots } from '../slots/TouchSlots';
import styles from './combatControls.css?raw';
import { Hud } from './Hud';
import joystickRing from './joystickRing.svg?raw';

const TARGET_RANGE_CELLS = 18;

/** Selects the next monster around the player, from the nearest to the furthest. */
function cycleAttackTarget(): void {
    const player = getPlayer();
    if (!player) return;
    const monsters: Entity[] = [];
    const distanceTo = (entity: Entity) => player.distance(player, entity);
    EntityManager.forEach((entity) => {
        const isLivingMonster = entity.objecttype === ObjectTypes.TYPE_MOB && !entity.isDead();
        if (isLivingMonster && distanceTo(entity) <= TARGET_RANGE_CELLS) monsters.push(entity);
    });
    if (monsters.length === 0) {
        tellNoMonster();
        return;
    }
    monsters.sort((a, b) => distanceTo(a) - distanceTo(b) || Number(a.GID) - Number(b.GID));
    const focused = EntityManager.getFocusEntity();
    const next = monsters[((focused ? monsters.indexOf(focused) : -1) + 1) % monsters.length];
    Session.manualTargetGID = Number(next.GID);
    moveFocus(next);
}

function switchSkillSet(): void {
    Hud.cancelGestures();
    SkillTargetSelection.hide();
    Hud.message(`Skill set ${rotateSkillSets(TouchSlots.model)}`);
    TouchSlots.save();
}

function toggleMount(): void {
    const mounts = bag.listAll().filter(isMountItem);
    const worn = mounts.find(({ equipped }) => equipped);
    if (worn) itemRequests.unequip(worn.index);
    else if (mounts.length > 0) itemRequests.equip(mounts[0].index, mounts[0].location ?? 0);
    else Hud.message('Rent a mount from Premium Mount first.');
}

function createControl(id: string, label: string, icon: string | undefined, action: () => void): HTMLElement {
    const button = createElement('button', { id, label, title: label }, icon && createLineIcon(icon));
    return onTap(button, () => Hud.isBusy() || action());
}

/** Gives one of the overlay's own buttons the HUD's look. */
function restyleButton(id: string, label: string, icon?: string): HTMLElement {
    const button = MobileUI.query(`#${id}`);
    button.replaceChildren(createElement('span', { className: 'hvl-sr', text: label }));
    if (icon) button.prepend(createLineIcon(icon));
    setLabel(button, label);
    return button;
}

function createUtilities(): HTMLElement {
    const sit = restyleButton('insButton', 'Sit');
    const drop = createControl('touch-inventory-button', 'Drop', 'drop', createDropItemsDialog().show);
    const mount = createControl('touch-mount', 'Mount on / off', undefined, toggleMount);
    sit.dataset.controlLabel = 'Sit';
    mount.dataset.controlLabel = 'Mount';
    return keepFromMap(createElement('div', { className: 'touch-utilities' }, sit, drop, mount));
}

function createSwitches(): HTMLElement {
    const number = createElement('small');
    const skillSet = createControl('touch-skill-set', 'Switch skill set', undefined, switchSkillSet);
    const showSet = () => {
        const set = TouchSlots.model.skillSet;
        setText(number, String(set));
        setAttribute(skillSet, 'aria-label', `Switch skill set, current set ${set} of ${PAGE_COUNT}`);
    };
    skillSet.append(number);
    TouchSlots.onChange(showSet);
    showSet();
    const target = createControl('touch-change-target', 'Change attack target', 'target', cycleAttackTarget);
    return createElement('div', { id: 'touch-combat-switches' }, target, skillSet);
}

/**
 * Builds the controls around the skill slots: Attack, Sit, Drop, Mount, and the buttons that change the target and the
 * skill set.
 */
export function installCombatControls(): void {
    CombatRefusal.present = Hud.message;
    SkillTargetSelection.onBegun((hint) => SkillTargetSelection.whileShown.add(Hud.message(hint)));
    installSheet(Hud.root, 'touch-controls-style', styles);
    const ring = `url("data:image/svg+xml,${encodeURIComponent(joystickRing)}")`;
    Hud.element.style.setProperty('--reference-joystick-ring', ring);
    restyleButton('attackButton', 'Attack', 'attack');
    Hud.element.append(createUtilities(), createSwitches());
}
