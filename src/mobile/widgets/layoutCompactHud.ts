import { isSidewaysPhone } from '../../ui/window/isSidewaysPhone';
import { MiniMap } from '../../windows/navigation/MiniMap/MiniMap';
import { StatusIcons } from '../../windows/status/StatusIcons/StatusIcons';
import { Hud } from '../hud/Hud';
import { setStyle } from '../kit/writeChanges';
import { statusCardRect } from '../shell/installMobileHudShell';
import { DOCK_GAP_PX, placeLeftDock } from './placeLeftDock';

const UNDER_MAP_PX = 4;
const UNDER_CARD_PX = 20;
const BESIDE_CARD_PX = 7;
/** The width of the buttons beside the status card, together with the target's card. */
const ACTIONS_WIDTH_PX = 188;
/** The upper limit for the party and the pet strip while there is no status window. */
const FALLBACK_CEILING_PX = 153;
/** The Drop button stands this much further from the screen's edge than the party. */
const DROP_INDENT_PX = 6;

interface PlacedWidgets {
    readonly progression: HTMLElement;
    readonly sidebar: HTMLElement;
    readonly petStrip: HTMLElement;
}

/** The place and size of an element. Undefined when it isn't displayed. */
function measure(element: Element | null | undefined): DOMRect | undefined {
    const box = element?.getBoundingClientRect();
    return box?.height ? box : undefined;
}

/** Measures a control, unless the player has moved it. The others leave no room for a moved one. */
const measureUnmoved = (selector: string) => measure(Hud.element.querySelector(`${selector}:not(.touch-floating)`));

function setPixels(element: HTMLElement, values: Readonly<Record<string, number>>): void {
    for (const [property, value] of Object.entries(values)) setStyle(element, property, `${Math.round(value)}px`);
}

/**
 * Places the buttons of the status card beside it, or below it on a narrow screen, where the row ends at the card's
 * right edge.
 */
function placeProgression(card: DOMRect, map: DOMRect | undefined) {
    const left = card.right + BESIDE_CARD_PX;
    if (left + ACTIONS_WIDTH_PX <= (map?.left ?? window.innerWidth)) return { left, top: card.top, isBeside: true };
    return { left: card.right, top: card.bottom + UNDER_CARD_PX, isBeside: false };
}

/**
 * Places the controls whose place depends on the status card and the mini map. Everything is measured before anything
 * is written. On an upright phone the style sheets need only the height of the line under both.
 */
export function layoutCompactHud({ progression, sidebar, petStrip }: PlacedWidgets): void {
    const card = statusCardRect();
    const map = measure(MiniMap.getUI()?._host);
    const buffs = measure(StatusIcons._host);
    const drop = measureUnmoved('#touch-inventory-button');
    const actions = card?.height ? placeProgression(card, map) : undefined;
    const actionsBottom = actions?.isBeside ? actions.top + progression.offsetHeight : 0;
    const head = Math.max(card?.bottom ?? 0, map?.bottom ?? 0, buffs?.bottom ?? 0);
    const under = (cardGap: number) =>
        Math.max(
            card?.height ? card.bottom + cardGap : FALLBACK_CEILING_PX,
            actionsBottom + DOCK_GAP_PX,
            (buffs?.bottom ?? 0) + DOCK_GAP_PX,
        );
    const places = placeLeftDock({
        isLow: isSidewaysPhone(),
        ceiling: under(UNDER_CARD_PX),
        highest: under(DOCK_GAP_PX),
        floor: measureUnmoved('#joystickContainer')?.top ?? window.innerHeight,
        drop: drop && { right: drop.width + DROP_INDENT_PX, bottom: drop.bottom },
        sidebar: measure(sidebar) ?? { width: 0, height: 0 },
    });

    if (map) setPixels(Hud.element, { '--hvl-under-map': map.bottom + UNDER_MAP_PX });
    if (head) setPixels(document.documentElement, { '--hvl-under-head': head + UNDER_MAP_PX });
    if (actions) setPixels(progression, { '--left': actions.left, '--top': actions.top });
    progression.classList.toggle('hvl-under-card', actions?.isBeside === false);
    const { top, indent, room } = places.sidebar;
    setPixels(sidebar, { '--top': top, '--indent': indent, '--room': room });
    setPixels(petStrip, { '--hvl-left-dock-top': places.strip.top, '--indent': places.strip.indent });
}
