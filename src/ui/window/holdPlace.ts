import { clampToScreen } from './clampToScreen';
import { isLaidOut } from './elementStyle';
import {
    type Edges,
    findPlaceBeside,
    fitInto,
    type Neighbourhood,
    overlap,
    type Point,
    SIDES,
    type Side,
    type Size,
    SLACK_PX,
} from './findPlaceBeside';
import type { GUIComponent } from './GUIComponent';
import { moveAside, moveBack } from './moveAside';
import { windowArea } from './windowArea';

/**
 * Where a window stands. The rule is applied again whenever the screen is turned, a keyboard opens or a size changes,
 * until the player drags the window.
 */
export interface PlaceRule extends Neighbourhood {
    /**
     * The window's upper left corner on a screen of that size. Without this function, the window always stands beside
     * its partner.
     */
    readonly at?: (screen: Size, own: Size) => Point;
    /** The partner: another window that must be in sight together with this one while it is shown. */
    readonly partner?: () => GUIComponent | undefined;
    /** Whether the window lies in the lower part of its partner when there is no room beside it. */
    readonly isPartOfPartner?: boolean;
}

/** The shown windows that have a partner. */
const followers = new Set<GUIComponent>();

/** The part of the screen that an on-screen keyboard and a bar at the lower edge leave free. */
function getVisibleArea(): Edges & Size {
    const { offsetLeft: left = 0, offsetTop: top = 0 } = window.visualViewport ?? {};
    const { width = innerWidth, height: fullHeight = innerHeight } = window.visualViewport ?? {};
    const height = Math.min(fullHeight, windowArea.height - top);
    return { left, top, width, height, right: left + width, bottom: top + height };
}

const toStyle = ({ left, top }: Point) => ({ left: `${left}px`, top: `${top}px` });

function findPartner({ placeRule }: GUIComponent): GUIComponent | undefined {
    const partner = placeRule?.partner?.();
    return partner?.isShown ? partner : undefined;
}

/** Puts a window into its own place, or as near to it as the screen allows. */
function standAlone(window: GUIComponent): void {
    const { _host: host, placeRule, isPlacedByHand, isDraggable, magnet } = window;
    // A hidden window can't be measured. One with a transform has been moved for the field that the player types into.
    if (!host || !isLaidOut(host) || host.style.transform) return;
    const area = getVisibleArea();
    if (placeRule?.at && !isPlacedByHand) {
        const own = host.getBoundingClientRect();
        Object.assign(host.style, toStyle(fitInto(area, placeRule.at(area, own), own)));
    } else if (isDraggable) {
        // The scene takes its new size later than the page. Until then, a keyboard would cover the window.
        clampToScreen(host, innerWidth, windowArea.height, magnet);
    }
}

/** Moves the partner to the edge of the screen, if there is room for both then. */
function makeRoom(
    partner: HTMLElement,
    own: Size,
    area: Edges & Size,
    { sides = SIDES, gap = 0 }: Neighbourhood,
): void {
    const box = partner.getBoundingClientRect();
    const [x, y] = [own.width + gap, own.height + gap];
    const rooms: Readonly<Record<Side, Edges>> = {
        left: { ...area, left: area.left + x },
        right: { ...area, right: area.right - x },
        above: { ...area, top: area.top + y },
        below: { ...area, bottom: area.bottom - y },
    };
    const room = sides
        .map((side) => rooms[side])
        .find(({ left, top, right, bottom }) => {
            return right - left >= box.width - SLACK_PX && bottom - top >= box.height - SLACK_PX;
        });
    if (room) moveAside(partner, toStyle(fitInto(room, box, box)));
}

/** If there is no room for both, the partner's upper edge stays in sight, where it can be closed. */
function findPlaceOver(own: Size, partner: DOMRect, area: Edges, { isPartOfPartner }: PlaceRule): Point {
    const middle = partner.left + (partner.width - own.width) / 2;
    const place = isPartOfPartner
        ? { left: middle, top: partner.bottom - own.height }
        : { left: partner.left, top: area.bottom };
    return fitInto(area, place, own);
}

function standBeside(window: GUIComponent, partner: GUIComponent): void {
    const { _host: host, placeRule: rule, isPlacedByHand } = window;
    if (!host || !rule || !partner._host || isPlacedByHand || !isLaidOut(host) || host.style.transform) return;
    const area = getVisibleArea();
    const { width, height } = host.getBoundingClientRect();
    const own = { width, height };
    const measurePartner = () => partner._host!.getBoundingClientRect();
    if (rule.at) {
        const { left, top } = fitInto(area, rule.at(area, own), own);
        if (!overlap({ left, top, right: left + width, bottom: top + height }, measurePartner())) return;
    }
    let place = findPlaceBeside(own, measurePartner(), area, rule);
    if (!place && !partner.isPlacedByHand) {
        makeRoom(partner._host, own, area, rule);
        place = findPlaceBeside(own, measurePartner(), area, rule);
    }
    Object.assign(host.style, toStyle(place ?? findPlaceOver(own, measurePartner(), area, rule)));
}

/** Puts a window into its place on the present screen, and with it all windows that stand beside it. */
export function holdPlace(window: GUIComponent): void {
    const partner = findPartner(window);
    if (partner) {
        holdPlace(partner);
        return;
    }
    standAlone(window);
    for (const follower of followers) {
        // The elements are compared, because a window with several layouts is represented by a second object.
        if (findPartner(follower)?._host !== window._host) continue;
        standAlone(follower);
        standBeside(follower, window);
    }
}

/** Puts a window into a place that depends on the screen, wherever the player has dragged it before. */
export function standAt(window: GUIComponent, at: NonNullable<PlaceRule['at']>): void {
    window.placeRule = { ...window.placeRule, at };
    window.isPlacedByHand = false;
    window._fixPositionOverflow();
}

/** Makes a window move with its partner for as long as it is shown. Returns a function that ends this. */
export function joinPartner(window: GUIComponent): () => void {
    const partner = window.placeRule?.partner?.();
    if (!partner) return () => {};
    followers.add(window);
    const moves = new MutationObserver(() => partner.isShown && standBeside(window, partner));
    if (!window.placeRule?.at && partner._host) moves.observe(partner._host, { attributeFilter: ['style'] });
    return () => {
        moves.disconnect();
        followers.delete(window);
        // The partner may have been moved to make room for this window. It now returns to its own place.
        if (partner._host) moveBack(partner._host);
        holdPlace(partner);
    };
}
