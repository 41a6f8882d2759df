/*
 * Builds the dialog for starting and stopping an automatic fight. The choices live in the
 * `AutoBattle` object, not in the panel, so they are still there when it is opened again. Tapping
 * a monster starts a fight with it at once, while the Start button uses the kind chosen before.
 * Changes of mode or activity come back through `onChange` and redraw the buttons; a new radius
 * isn't announced that way, so the slider refills the list itself.
 */
import type { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import { getPlayer } from '../../../entities/getPlayer';
import { createButton, createElement } from '../../../ui/kit/createElement';
import { Hud } from '../../hud/Hud';
import { replaceKeepingFocus } from '../../kit/replaceKeepingFocus';
import { setAttribute, setText } from '../../kit/writeChanges';
import { monsterPortrait } from '../../portraits/monsterPortrait';
import { nearbySpecies, type Species } from '../../portraits/nearbySpecies';
import { ALL_MONSTERS, type AutoBattle, MAX_RADIUS_CELLS, MODES, type MonsterKind } from './AutoBattle';

const createSpan = (className: string, text: string) => createElement('span', { className, text });

function start(battle: AutoBattle, kind?: MonsterKind): void {
    // The panel closes only if the request was sent, so after a failure the player can try again.
    // Without a kind, `battle.start` falls back to its current one.
    if (battle.start(kind)) Hud.closeDialog();
}

/**
 * Without a species this is the row for all monsters, which has no portrait, level or count.
 */
function createRow(battle: AutoBattle, species?: Species): HTMLElement {
    const { id, name } = species ?? ALL_MONSTERS;
    // Compared by id, because each row passes on a new object with the id and name.
    const isChosen = id === battle.kind.id;
    const options = { className: 'hvl-monster-row', attributes: { 'aria-pressed': isChosen } };
    const row = createButton('', () => start(battle, { id, name }), options);
    if (species) monsterPortrait(species, row.appendChild(createElement('img', { className: 'hvl-mob-portrait' })));
    if (species?.lv) row.append(createSpan('hvl-mob-lv', `Lv.${species.lv}`));
    row.append(createSpan('hvl-mob-name', name));
    if (species) row.append(createSpan('hvl-mob-count', `×${species.count}`));
    if (isChosen) row.append(createSpan('hvl-mob-active', 'Selected'));
    return row;
}

function fillList(list: HTMLElement, battle: AutoBattle): void {
    const entities: Entity[] = [];
    EntityManager.forEach((entity) => void entities.push(entity));
    const rows = nearbySpecies(entities, getPlayer(), battle.radius).map((species) => createRow(battle, species));
    if (rows.length === 0)
        rows.push(createElement('p', { className: 'hvl-combat-empty', text: 'No nearby monsters.' }));
    // The row for all monsters always comes first, so a fight can be started even when no monster
    // is nearby.
    replaceKeepingFocus(list, createRow(battle), ...rows);
}

function createModeRow(battle: AutoBattle): HTMLElement {
    const row = createElement('div', { className: 'hvl-combat-modes' }, createElement('span', { text: 'Mode' }));
    for (const mode of ['auto', 'semi'] as const) {
        const { name, description } = MODES[mode];
        const options = { className: 'hvl-check', title: description, data: { mode } };
        row.append(createButton(name, () => battle.setMode(mode), options));
    }
    return row;
}

function createRadiusRow(battle: AutoBattle, onChange: () => void): HTMLElement {
    const attributes = { type: 'range', min: 1, max: MAX_RADIUS_CELLS, value: battle.radius };
    const slider = createElement('input', { attributes });
    const value = createElement('output', { text: String(battle.radius) });
    slider.addEventListener('input', () => {
        // Moving the slider from 14 to 6 stores 6 and lists only what `nearbySpecies` finds with
        // that radius. The server gets the new value with the next start; a fight that is already
        // running isn't told.
        battle.radius = slider.valueAsNumber;
        value.textContent = slider.value;
        onChange();
    });
    return createElement('label', { className: 'hvl-combat-radius' }, 'Radius ', slider, value);
}

/** Opens the panel in which the player chooses monster, mode and radius. */
export function openCombatPanel(battle: AutoBattle, openSkills: () => void): void {
    const panel = Hud.openDialog('Auto-Battle');
    panel.classList.add('hvl-combat-panel');
    const list = createElement('div', { className: 'hvl-monster-list' });
    const refresh = () => fillList(list, battle);
    const modes = createModeRow(battle);
    const modeHelp = createElement('p', { className: 'hvl-combat-help' });
    const stop = createButton('Stop', () => battle.stop(), { className: 'hvl-combat-stop' });
    panel.append(
        createElement('p', {
            className: 'hvl-combat-help',
            text: 'Tap a monster to start. Swipe the list for more targets.',
        }),
        list,
        createElement(
            'div',
            { className: 'hvl-combat-head' },
            createButton('Change Skills ›', openSkills, { className: 'hvl-change-skills' }),
        ),
        modes,
        modeHelp,
        createRadiusRow(battle, refresh),
        createElement(
            'div',
            { className: 'hvl-combat-actions' },
            createButton('Refresh', refresh),
            stop,
            createButton('Start', () => start(battle), { className: 'hvl-combat-start' }),
        ),
    );

    // Here `stop.disabled` still holds the state from the previous call, so it must be read before
    // it is set. When a fight ends, the button is still enabled while `isActive` is already false,
    // and the list is refilled. A mere change of mode leaves the list alone: during a fight
    // `isActive` is true, and without one the button is already disabled.
    const showState = () => {
        for (const button of modes.querySelectorAll('button')) {
            setAttribute(button, 'aria-pressed', button.dataset.mode === battle.mode);
        }
        setText(modeHelp, MODES[battle.mode].description);
        // The list is filled when the panel opens, and again when a fight has ended.
        if (!list.firstChild || (!stop.disabled && !battle.isActive)) refresh();
        stop.disabled = !battle.isActive;
    };
    showState();
    // `battle` outlives the panel, so the subscription is tied to the open dialog. Otherwise each
    // opening would leave behind a listener that goes on updating a closed panel.
    Hud.dialogs.whileOpen.add(battle.onChange(showState));
}
