/*
 * Creates the character-creation window in four layouts, which share one window class and differ
 * only in their markup, styles and options. All four are built and registered with UIManager as
 * soon as this module loads. The first two have no races, so they name their own hair arrows; the
 * last two set hasRace and get their hair controls from the race chooser. UIVersionSelector
 * receives the four windows and makes the exported CharCreate from them.
 */
import { UIVersionSelector } from '../../../ui/window/UIVersionSelector';
import styles from './CharCreate.css?raw';
import gridStyles from './CharCreatev4.css?raw';
import { ARROWS_MARKUP, GRIDS_MARKUP, SMALL_MARKUP, STATS_MARKUP } from './charCreateMarkup';
import { createCharCreateWindow } from './createCharCreateWindow';

/**
 * One colour arrow is enough to reach every colour, because stepWithin goes from 9 back to 0.
 */
const CharCreatev1 = createCharCreateWindow({
    name: 'CharCreate',
    htmlText: STATS_MARKUP,
    cssText: styles,
    hasStats: true,
    hairArrows: [
        { selector: '.left', type: 'head', value: -1 },
        { selector: '.right', type: 'head', value: 1 },
        { selector: '.up', type: 'headpalette', value: 1 },
    ],
});

const CharCreatev2 = createCharCreateWindow({
    name: 'CharCreatev2',
    htmlText: SMALL_MARKUP,
    cssText: styles,
    hostWidth: 150,
    hostHeight: 286,
    hairArrows: [
        { selector: '.styleleft', type: 'head', value: -1 },
        { selector: '.styleright', type: 'head', value: 1 },
        { selector: '.colorleft', type: 'headpalette', value: -1 },
        { selector: '.colorright', type: 'headpalette', value: 1 },
    ],
});

/**
 * ARROWS_MARKUP has no element with the class "cancel", so the default selector can't serve here
 * and the close button has to be named.
 */
const CharCreatev3 = createCharCreateWindow({
    name: 'CharCreatev3',
    htmlText: ARROWS_MARKUP,
    cssText: styles,
    hostHeight: 358,
    hasRace: true,
    nameInputEvent: 'click',
    cancelSelectors: ['.close'],
});

/** The layout for which the phone has its own look. */
export const CharCreatev4 = createCharCreateWindow({
    name: 'CharCreatev4',
    htmlText: GRIDS_MARKUP,
    cssText: gridStyles,
    hostWidth: 794,
    hostHeight: 422,
    hasRace: true,
    gridHairstyle: true,
    cancelSelectors: ['.cancel', '.return'],
});

/** The window in which the player chooses the name and the look of a new character. */
export const CharCreate = UIVersionSelector.getUIController(
    'CharCreate',
    {
        default: CharCreatev1,
        common: { 20_120_307: CharCreatev2, 20_151_001: CharCreatev3, 20_180_124: CharCreatev4 },
    },
    { phase: 'char' },
);
