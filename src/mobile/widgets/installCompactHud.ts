import { MobileUI } from '../../controls/touch/MobileUI/MobileUI';
import { listen } from '../../core/listen';
import { Session } from '../../core/state/Session';
import { storedChoice, storedFlag } from '../../core/state/StoredValue';
import { getPlayer } from '../../entities/getPlayer';
import { EntityDialog } from '../../entities/overlays/EntityDialog';
import { createElement } from '../../ui/kit/createElement';
import { oncePerFrame } from '../../ui/kit/oncePerFrame';
import { PvPCount } from '../../windows/events/pvp/PvPCount';
import { PvPTimer } from '../../windows/events/pvp/PvPTimer';
import { ItemObtain } from '../../windows/items/ItemObtain/ItemObtain';
import { MapName } from '../../windows/navigation/MapName/MapName';
import { MiniMap } from '../../windows/navigation/MiniMap/MiniMap';
import { Navigation } from '../../windows/navigation/Navigation/Navigation';
import { QuestWindow } from '../../windows/quests/Quest/QuestWindow';
import { SkillTargetSelection } from '../../windows/skills/SkillTargetSelection/SkillTargetSelection';
import { BasicInfo } from '../../windows/status/BasicInfo/BasicInfo';
import { closeMobileChat } from '../chat/mobileChat';
import { createDialogButton, createHudButton } from '../hud/createHudButton';
import { Hud } from '../hud/Hud';
import { type HudEntry, HudServices } from '../hud/HudServices';
import { everyWhileVisible } from '../kit/everyWhileVisible';
import { installSheet } from '../kit/installSheet';
import { ServiceCommands } from '../kit/ServiceCommands';
import { setAttribute, setHidden, setLabel } from '../kit/writeChanges';
import { GameMenu, SUPPORT_ENTRY } from '../menus/GameMenu';
import { MENU_SHEET_CLASS } from '../menus/installModernMobileMenu';
import { joinNoticeColumn } from '../notices/joinNoticeColumn';
import styles from './compactHud.css?raw';
import { installTouchLoot } from './installTouchLoot';
import { layoutCompactHud } from './layoutCompactHud';
import { PartySidebar } from './PartySidebar';
import { PetControls } from './PetControls';

declare global {
    interface WindowEventMap {
        /** Opens the dialog that asks the server to send the map again. */
        'hvl-open-unstuck': Event;
    }
}

const TICK_MS = 1000;
/** The windows that only tell something, by their places in the column of notices. */
const TELLING_WINDOWS = {
    map: MapName,
    route: Navigation,
    rank: PvPCount,
    time: PvPTimer,
    loot: ItemObtain,
    quests: QuestWindow,
};
const LEFT_MODE_KEY = 'hvl-mobile-left-hud';
const LEFT_HIDDEN_RULE = 'body.hvl-left-hud-hidden > :is(#BasicInfoV4, #BasicInfoV5, #StatusIcons, #ChatBox)';
const UNSTUCK_TEXT =
    'Refresh the map and resync your position with the server. This does not teleport you or use an item.';

function openUnstuckDialog(): void {
    const refresh = () => Hud.command(ServiceCommands.refresh) && Hud.closeDialog();
    Hud.openDialog('Unstuck', UNSTUCK_TEXT).append(createDialogButton('Refresh position', 'settings', refresh));
}

function installUnstuck(): void {
    Hud.rail.append(
        createHudButton({ id: 'hvl-unstuck', label: 'Unstuck', icon: 'unstuck', action: openUnstuckDialog }),
    );
    listen(window, 'hvl-open-unstuck', openUnstuckDialog);
}

function addGroup(name: string, entries: readonly HudEntry[]): HTMLElement {
    const group = createElement(
        'div',
        { id: name, className: name },
        ...entries.map((entry) => createHudButton(entry)),
    );
    Hud.element.append(group);
    return group;
}

function mirrorMenuSheet(): void {
    Hud.element.classList.toggle(MENU_SHEET_CLASS, document.body.classList.contains(MENU_SHEET_CLASS));
}

function showSitting(): void {
    const player = getPlayer();
    const isSitting = player !== undefined && player.action === player.ACTION.SIT;
    const button = MobileUI.query('#insButton');
    setLabel(button, isSitting ? 'Stand' : 'Sit');
    setAttribute(button, 'data-control-label', isSitting ? 'Stand' : 'Sit');
    button.classList.toggle('hvl-sitting', isSitting);
}

function setLeftHidden(isHidden: boolean): void {
    document.body.classList.toggle('hvl-left-hud-hidden', isHidden);
    Hud.element.classList.toggle('hvl-left-widgets-hidden', isHidden);
    if (isHidden) closeMobileChat();
}

/**
 * Adds the game menu, looting by holding the Loot button, and the controls along the edges, and keeps them up to date.
 */
export function installCompactHud(): void {
    installSheet(Hud.root, 'hvl-hud-compact', styles);
    installSheet(document, 'hvl-left-visibility-style', `${LEFT_HIDDEN_RULE} { display: none !important; }`);
    Hud.element.classList.add('hvl-reference-hud');
    const utilities = Hud.element.querySelector('.touch-utilities');
    utilities?.classList.toggle('hvl-group-hidden', storedFlag('hvl-mobile-utilities-hidden').get());
    installTouchLoot();
    installUnstuck();
    const party = new PartySidebar();
    const pet = new PetControls();
    const menu = new GameMenu(() => pet.openPetDialog());
    HudServices.openGameMenu = () => menu.setOpen(true);
    const support = { ...SUPPORT_ENTRY, id: 'hvl-support-setup', title: 'Auto Support setup' };
    addGroup('hvl-combat-shortcuts', [...HudServices.combatShortcuts, support]);
    const progression = addGroup('hvl-progression-actions', HudServices.progressionActions);
    listen(window, 'hvl-native-menu-visibility', mirrorMenuSheet);
    mirrorMenuSheet();

    const leftMode = storedChoice(LEFT_MODE_KEY, ['full', 'party', 'hidden']).get();
    const layout = () => layoutCompactHud({ progression, sidebar: party.element, petStrip: pet.element });
    const layoutSoon = oncePerFrame(layout);

    function update(isPlaying: boolean): void {
        setLeftHidden(isPlaying && leftMode === 'hidden');
        setHidden(party.element, !isPlaying || leftMode !== 'full');
        setHidden(progression, !isPlaying || leftMode === 'hidden');
        setHidden(pet.element, !isPlaying);
        setHidden(menu.toggle, !isPlaying);
        if (!isPlaying) {
            menu.setOpen(false);
            return;
        }
        layout();
        menu.showState();
        showSitting();
    }

    EntityDialog.listWritings = () =>
        [
            ...Hud.element.children,
            ...Hud.element.querySelectorAll('#touch-skills > .assigned'),
            ...[QuestWindow, BasicInfo.getUI(), MiniMap.getUI()].map((window) => window?._host),
            SkillTargetSelection.isShown ? SkillTargetSelection.query('.name') : undefined,
        ].flatMap((part) => {
            const area = part?.getBoundingClientRect();
            return area?.height ? area : [];
        });
    for (const [name, window] of Object.entries(TELLING_WINDOWS)) {
        window.onBuilt(() => window._host && joinNoticeColumn(name as keyof typeof TELLING_WINDOWS, window._host));
    }
    // The pet strip stands under the sidebar, so it moves when the sidebar's size changes.
    new ResizeObserver(layoutSoon).observe(party.element);
    MobileUI.onShown(() => {
        const tick = () => update(Session.Playing);
        tick();
        // Waits a frame, until the windows that are added after the overlay are on the page too.
        requestAnimationFrame(() => MobileUI.isShown && tick());
        MobileUI.whileShown.add(everyWhileVisible(TICK_MS, tick));
        MobileUI.whileShown.add(listen(window, 'resize', layoutSoon));
    });
    MobileUI.onHidden(() => update(false));
}
