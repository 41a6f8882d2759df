/*
 * Builds a dialog of advice in which each row leads to the window where the player can act on it.
 * The list is made anew at each opening, because one of its texts depends on the character's base
 * level. A caller can ask for the row about cards, which is then scrolled into view.
 */
import { character } from '../../../player/status/character';
import { createElement } from '../../../ui/kit/createElement';
import { Equipment } from '../../../windows/items/Equipment/Equipment';
import { Inventory } from '../../../windows/items/Inventory/Inventory';
import { SkillList } from '../../../windows/skills/SkillList/SkillList';
import { createDialogButton } from '../../hud/createHudButton';
import { Hud } from '../../hud/Hud';
import { openWindowEntry } from '../../menus/openWindowEntry';

/**
 * The base level from which the advice on levelling changes: 39 still gets the text about monsters
 * and jobs, 40 the one about maps and quests.
 */
const SEASONED_LEVEL = 40;

interface Advice {
    readonly title: string;
    readonly text: string;
    readonly open: () => void;
    /**
     * Marks the row that `openPower('cards')` scrolls to. It also gives that row's button the card
     * icon.
     */
    readonly isAboutCards?: boolean;
}

const listAdvice = (baseLevel: number): readonly Advice[] => [
    {
        title: 'Level up',
        text:
            baseLevel < SEASONED_LEVEL
                ? 'Train against monsters close to your level, then advance your job.'
                : 'Train in level-appropriate maps and complete quests to earn Base and Job EXP.',
        // The windows are opened inside functions, so building the list opens nothing.
        open: () => openWindowEntry('map'),
    },
    {
        title: 'Learn skills',
        text: 'Spend available skill points and assign learned combat skills to your shortcuts.',
        open: () => SkillList.show(),
    },
    {
        title: 'Refine equipment',
        text: 'Visit the refinement NPC with your equipment, refining materials and zeny. Check the success chance before refining.',
        open: () => Equipment.show(),
    },
    {
        title: 'Hunt cards',
        text: 'Choose a monster with the card you need, hunt while card stamina remains, then place compatible cards into slotted equipment.',
        open: () => Inventory.show(),
        isAboutCards: true,
    },
    {
        title: 'Build your stats',
        text: 'Spend available stat points to support your weapon and chosen skills.',
        open: () => openWindowEntry('info'),
    },
    {
        title: 'Equipment and pets',
        text: 'Review your equipped gear and hatched pet skills before choosing your next upgrade.',
        open: () => Equipment.show(),
    },
];

/** Opens a panel with six ways to become stronger, each with a button that opens the right window. */
export function openPower(focus?: 'cards'): void {
    // The dialog must be open before the rows are made, since they are appended to its panel one
    // by one.
    const panel = Hud.openDialog('Power Up');
    for (const { title, text, open, isAboutCards } of listAdvice(character.figures.blvl)) {
        // Closes the dialog first, so that `closeDialog` can't act on whatever the advice opens.
        const review = () => {
            Hud.closeDialog();
            open();
        };
        // The title and the text come from the fixed list above, and the button carries the same
        // label in each row.
        const row = createElement(
            'div',
            { className: 'hvl-power-row' },
            createElement('strong', { text: title }),
            createElement('p', { text }),
            createDialogButton('Review', isAboutCards ? 'card' : 'power', review),
        );
        panel.append(row);
        // Waits until the panel has moved its rows into the part that scrolls.
        if (focus && isAboutCards) queueMicrotask(() => row.scrollIntoView({ block: 'start' }));
    }
}
