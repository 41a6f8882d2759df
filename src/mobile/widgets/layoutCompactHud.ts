import { MiniMap } from '../../windows/navigation/MiniMap/MiniMap';
import { StatusIcons } from '../../windows/status/StatusIcons/StatusIcons';
import { Hud } from '../hud/Hud';
import { setStyle } from '../kit/writeChanges';
import { statusCardRect } from '../shell/installMobileHudShell';
import { DOCK_GAP_PX, placeLeftDock } from './placeLeftDock';

const UNDER_MAP_PX = 4;
const UNDER_CARD_PX = 20;
const BESIDE_CARD_PX = 7;
/** The card's actions, and the target's card beside them. */
const ACTIONS_WIDTH_PX = 188;
/** Without a status window. */
const FALLBACK_CEILING_PX = 153;
/** Drop stands this much further from the screen's edge than the dock. */
const DROP_INDENT_PX = 6;

interface PlacedWidgets {
    readonly progression: HTMLElement;
    readonly sidebar: HTMLElement;
    readonly petStrip: HTMLElement;
}

/** Undefined for what is not displayed. */
function measure(element: Element | null | undefined): DOMRect | undefined {
    const box = element?.getBoundingClientRect();
    return box?.height ? box : undefined;
}

/** What the player has moved elsewhere is not made room for. */
const measureUnmoved = (selector: string) => measure(Hud.element.querySelector(`${selector}:not(.touch-floating)`));

function setPixels(element: HTMLElement, values: Readonly<Record<string, number>>): void {
    for (const [property, value] of Object.entries(values)) setStyle(element, property, `${Math.round(value)}px`);
}

/** Beside the card; on a screen too narrow for that, in a row that ends under its right end. */
function placeProgression(card: DOMRect, map: DOMRect | undefined) {
    const left = card.right + BESIDE_CARD_PX;
    if (left + ACTIONS_WIDTH_PX <= (map?.left ?? window.innerWidth)) return { left, top: card.top, isBeside: true };
    return { left: card.right, top: card.bottom + UNDER_CARD_PX, isBeside: false };
}

/**
 * Places what follows the status card and the mini map. All is measured before anything is written. Upright, the sheets
 * need only the line under both.
 */
export function layoutCompactHud({ progression, sidebar, petStrip }: PlacedWidgets): void {
    const card = statusCardRect();
    const map = measure(MiniMap.getUI()?._host);
    const buffs = measure(StatusIcons._host);
    const drop = measureUnmoved('#touch-inventory-button');
    const actions = card?.height ? placeProgression(card, map) : undefined;
    const actionsBottom = actions?.isBeside ? actions.top + progression.offsetHeight : 0;
    const head = Math.max(card?.bottom ?? 0, map?.bottom ?? 0, buffs?.bottom ?? 0);
    const places = placeLeftDock({
        ceiling: Math.max(
            card?.height ? card.bottom + UNDER_CARD_PX : FALLBACK_CEILING_PX,
            actionsBottom + DOCK_GAP_PX,
            (buffs?.bottom ?? 0) + DOCK_GAP_PX,
        ),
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
