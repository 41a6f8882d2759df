/*
 * Builds four variants of the character window with one factory and gives them to a selector,
 * keyed by client date. Three take paged markup and the last a grid of cards. The markup and the
 * options of a variant must agree, because the layout looks up elements that just the matching
 * markup contains.
 */
import { UIVersionSelector } from '../../../ui/window/UIVersionSelector';
import { createGridMarkup, createPagedMarkup } from './charSelectMarkup';
import { createCharSelectWindow } from './createCharSelectWindow';
import gridStyles from './GridSlots.css?raw';
import pagedStyles from './PagedSlots.css?raw';

const CharSelectV1 = createCharSelectWindow({
    name: 'CharSelect',
    htmlText: createPagedMarkup({ id: 'charselect', background: 'login_interface/win_select.bmp' }),
    cssText: pagedStyles,
});

/**
 * The markup holds the reservation buttons, but `packetverGatedDelete` lets the window fall back
 * to direct deletion. Without the `deletionReservation` feature, `finaldelete` is shown for a
 * character and `delete` stays hidden.
 */
const CharSelectV2 = createCharSelectWindow({
    name: 'CharSelectV2',
    htmlText: createPagedMarkup({
        id: 'CharSelectV2',
        background: 'login_interface/win_select2.bmp',
        hasReservation: true,
    }),
    cssText: pagedStyles,
    hostHeight: 358,
    deleteReservation: true,
    packetverGatedDelete: true,
});

/**
 * `pageBalls` and `hasPageBalls` go together: with just one of them, the layout would query page
 * elements that aren't there.
 */
const CharSelectV3 = createCharSelectWindow({
    name: 'CharSelectV3',
    htmlText: createPagedMarkup({
        id: 'CharSelectV3',
        background: 'select_character/bg_select_character.bmp',
        hasReservation: true,
        hasPageBalls: true,
    }),
    cssText: pagedStyles,
    hostHeight: 358,
    deleteReservation: true,
    pageBalls: true,
});

/** The layout that the phone covers with its own character selection. */
export const CharSelectV4 = createCharSelectWindow({
    name: 'CharSelectV4',
    htmlText: createGridMarkup(),
    cssText: gridStyles,
    gridLayout: true,
    defaultMaxSlots: 15,
    deleteReservation: true,
});

/** The window with the account's characters. The player enters the game with one, creates one or deletes one. */
export const CharSelect = UIVersionSelector.getUIController(
    'CharSelect',
    {
        default: CharSelectV1,
        common: {
            20_100_720: CharSelectV2,
            20_100_728: CharSelectV1,
            20_100_803: CharSelectV2,
            20_141_016: CharSelectV3,
            20_180_124: CharSelectV4,
        },
    },
    { phase: 'char' },
);
