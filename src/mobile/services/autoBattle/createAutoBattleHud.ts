/*
 * Joins the automatic fight's state to the HUD: a menu entry, a shortcut, a stop button, the
 * target card and the experience popup. One `AutoBattle` and one `AutoSkills` are shared by all of
 * them. Taps go through these objects to the server as chat commands, and the server's replies
 * come back through `consume`, which updates the same objects. Menu entry and shortcut are
 * registered at once, while the parts on the overlay wait until the mobile UI is first shown.
 */
import { MobileUI } from '../../../controls/touch/MobileUI/MobileUI';
import { onTap } from '../../../controls/touch/recognizePress';
import { clock } from '../../../core/clock';
import { listen } from '../../../core/listen';
import { Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import { readServiceReply } from '../../../player/chat/readServiceReply';
import { createElement } from '../../../ui/kit/createElement';
import { createHudButton } from '../../hud/createHudButton';
import { Hud } from '../../hud/Hud';
import { type HudEntry, HudServices } from '../../hud/HudServices';
import { everyWhileVisible } from '../../kit/everyWhileVisible';
import { installSheet } from '../../kit/installSheet';
import { setHidden, setLabel, setText } from '../../kit/writeChanges';
import { AutoBattle, MODES } from './AutoBattle';
import { AutoSkills } from './AutoSkills';
import styles from './autoBattle.css?raw';
import { ExperiencePopup } from './ExperiencePopup';
import { openCombatPanel } from './openCombatPanel';
import { openSkillsPanel } from './openSkillsPanel';
import { TargetCard } from './TargetCard';

const CARD_MS = 250;
const STOP_LABEL = 'Stop Auto-Battle';
const ENTRY = { label: 'Semi-Auto', icon: 'semi' };

interface AutoBattleHud {
    openCombat(): void;
    openSkills(): void;
    stopCombat(): void;
    isActive(): boolean;
    /** Called when the server has stopped the fight without telling so in the chat. */
    noteStopped(): void;
    /** Handles a reply. False for notices about a fight, which stay in the chat. */
    consume(text: string): boolean;
}

function createStopPill(battle: AutoBattle): HTMLElement {
    const title = 'Stop the requested Auto-Battle session';
    const pill = createElement('button', { className: 'hvl-combat-status', label: STOP_LABEL, title, hidden: true });
    // The button starts hidden and without text. The first change fills in both, so it needs no
    // state of its own.
    battle.onChange(() => {
        setText(pill, `${MODES[battle.mode].name} · Stop`);
        setHidden(pill, !battle.isActive);
    });
    return onTap(pill, () => battle.stop());
}

/** Describes the shortcut for automatic fights. While the server is fighting, it ends the fight. */
function describeShortcut(battle: AutoBattle, openCombat: () => void): HudEntry {
    const showState = (button: HTMLElement) => {
        setText(button.querySelector('.hvl-label') ?? button, battle.isActive ? 'Cancel' : ENTRY.label);
        setLabel(button, battle.isActive ? STOP_LABEL : ENTRY.label);
    };
    return {
        ...ENTRY,
        id: 'hvl-semi-auto',
        // `isActive` is read at the tap, so one entry can both open the panel and end the fight.
        action: () => (battle.isActive ? battle.stop() : openCombat()),
        onButton: (button) => battle.onChange(() => showState(button)),
    };
}

function addToOverlay(battle: AutoBattle, openCombat: () => void): void {
    installSheet(Hud.root, 'hvl-combat-style', styles);
    const card = new TargetCard();
    const popup = new ExperiencePopup();
    Hud.element.append(createStopPill(battle), card.element, popup.element);
    const autoAttack = createHudButton({ ...ENTRY, id: 'touch-autobattle', action: openCombat });
    autoAttack.ariaLabel = 'Semi-Auto monster selection';
    // The new button takes the place of the one that has the same id. If there is none, it isn't
    // added anywhere.
    Hud.root.getElementById(autoAttack.id)?.replaceWith(autoAttack);
    listen<WindowEventMap['hvl-exp-gain']>(window, 'hvl-exp-gain', ({ detail }) =>
        popup.add(detail.varID, detail.amount),
    );
    // This timer also runs without the overlay, which is already gone when the player has left the game.
    everyWhileVisible(CARD_MS, () => {
        // Outside the game no fight can be running, so the flag is cleared here. Repeating this at
        // each tick is harmless, since `setActive` emits only when the value changes.
        if (!Session.Playing) battle.setActive(false);
        card.update();
    });
}

/** Adds the controls by which the server fights for the player. Called once, before the HUD is built. */
export function createAutoBattleHud(): AutoBattleHud {
    const battle = new AutoBattle(Hud);
    spans.map.onEnd(() => battle.forgetTarget());
    const skills = new AutoSkills(Hud.command, () => clock.frameTime());
    // The two panels lead to each other. `openSkills` is declared only on the next line, which
    // works because it is read when the panel opens and not here.
    const openCombat = () => openCombatPanel(battle, openSkills);
    const openSkills = (): void => openSkillsPanel(skills, openCombat);

    HudServices.menuEntries.push({ ...ENTRY, action: openCombat });
    HudServices.combatShortcuts.push(describeShortcut(battle, openCombat));
    // The wait ends at the first showing. Otherwise each later one would add another set of
    // elements, another listener and another timer.
    const stopWaiting = MobileUI.onShown(() => {
        stopWaiting();
        addToOverlay(battle, openCombat);
    });

    function consume(text: string): boolean {
        const reply = readServiceReply(text);
        if (reply?.kind === 'autoBattleNotice') battle.hear(reply);
        else if (reply?.kind === 'autoSkills') skills.add(reply);
        else if (reply?.kind === 'autoSkillsEnd') skills.end();
        // True ends the routing of the line, which suits the skill lists, as they are only data. A
        // notice gives false although `battle` has already used it, so the router goes on and the
        // text can still appear in the chat.
        return reply?.kind === 'autoSkills' || reply?.kind === 'autoSkillsEnd';
    }

    return {
        openCombat,
        openSkills,
        consume,
        stopCombat: () => battle.stop(),
        isActive: () => battle.isActive,
        // Sends nothing, unlike `stopCombat`, which asks the server to stop and keeps the flag if
        // the request couldn't be sent.
        noteStopped: () => battle.setActive(false),
    };
}
