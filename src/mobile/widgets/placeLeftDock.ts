export const DOCK_GAP_PX = 8;
const STRIP_HEIGHT_PX = 44;
/** The height that the party needs for its heading and one member. */
const LEAST_ROOM_PX = 72;

/** What the party sidebar and the pet strip must not cover, in pixels of the screen. */
interface DockSurroundings {
    /** Whether the screen is so low that the pet strip stands beside the status card. */
    readonly isLow: boolean;
    /** How far down the status card and the controls around it reach. */
    readonly ceiling: number;
    /** How far up the sidebar may go on a low screen. */
    readonly highest: number;
    /** The upper edge of the joystick. If the player has moved that, it is the lower edge of the screen. */
    readonly floor: number;
    /** The Drop button, unless the player has moved it. `right` is counted from the party's left edge. */
    readonly drop?: { readonly right: number; readonly bottom: number };
    /** The size of the party sidebar; 0 while it is hidden. */
    readonly sidebar: { readonly width: number; readonly height: number };
}

interface DockPlaces {
    readonly sidebar: { readonly top: number; readonly indent: number; readonly room: number };
    readonly strip: { readonly top: number; readonly indent: number };
}

/**
 * Places Drop, the party and the pet strip below each other, or side by side on a low screen and wherever they would
 * reach the joystick.
 */
export function placeLeftDock({ isLow, ceiling, highest, floor, drop, sidebar }: DockSurroundings): DockPlaces {
    const top = Math.max(ceiling, (drop?.bottom ?? 0) + DOCK_GAP_PX);
    const room = floor - top - STRIP_HEIGHT_PX - 2 * DOCK_GAP_PX;
    if (!isLow && room >= LEAST_ROOM_PX) {
        const below = sidebar.height && Math.min(sidebar.height, room) + DOCK_GAP_PX;
        return { sidebar: { top, indent: 0, room }, strip: { top: top + below, indent: 0 } };
    }
    const indent = drop ? drop.right + DOCK_GAP_PX : 0;
    const sidebarTop = Math.max(highest, Math.min(ceiling, floor - DOCK_GAP_PX - LEAST_ROOM_PX));
    return {
        sidebar: { top: sidebarTop, indent, room: floor - sidebarTop - DOCK_GAP_PX },
        strip: { top: ceiling, indent: indent + (sidebar.width && sidebar.width + DOCK_GAP_PX) },
    };
}
