import type { GUIComponent } from '../window/GUIComponent';
import { getSceneSize } from '../window/getSceneSize';
import { standAt } from '../window/holdPlace';
import { getOwnPlace } from '../window/moveAside';
import { clampTo } from './clampTo';

/**
 * Fields of a window's stored settings that the frame manages. It uses only those that the window's defaults contain.
 */
export interface Placement {
    x?: number;
    y?: number;
    /**
     * Whether the player has dragged the window to this position. Stored only for windows that take items, which
     * otherwise stand beside the inventory. Unlike the other fields, it is stored without a default.
     */
    isPlacedByHand?: boolean;
    show?: boolean;
    /** Whether the window is folded to its title bar. */
    reduce?: boolean;
    magnet_top?: boolean;
    magnet_bottom?: boolean;
    magnet_left?: boolean;
    magnet_right?: boolean;
}

const MAGNETS = [
    ['magnet_top', 'TOP'],
    ['magnet_bottom', 'BOTTOM'],
    ['magnet_left', 'LEFT'],
    ['magnet_right', 'RIGHT'],
] as const;

/**
 * Writes a position in pixels. The window's size isn't final yet; when it is shown, it is moved fully into the screen.
 */
const toPixels = (position: unknown, sceneSize: number): string =>
    `${clampTo(Number(position), { min: 0, max: sceneSize })}px`;

export function restorePlacement(window: GUIComponent, placement: Readonly<Placement>): void {
    const { _host: host, magnet } = window;
    if (!host) return;
    if (placement.isPlacedByHand) window.isPlacedByHand = true;
    const { width, height } = getSceneSize();
    if ('x' in placement) host.style.left = toPixels(placement.x, width);
    if ('y' in placement) host.style.top = toPixels(placement.y, height);
    if ('show' in placement) host.style.display = placement.show ? '' : 'none';
    for (const [field, edge] of MAGNETS) {
        if (field in placement) magnet[edge] = Boolean(placement[field]);
    }
}

/**
 * Stores the position that was set. The window isn't measured, because a hidden one has no size, and the phone's styles
 * may have changed the size of a shown one.
 */
export function rememberPlacement(window: GUIComponent, placement: Placement, isFolded = false): void {
    const { _host: host, magnet, isPlacedByHand, phoneLook } = window;
    if (!host) return;
    if ('x' in placement && isPlacedByHand && phoneLook.takesItems) placement.isPlacedByHand = true;
    const { display } = host.style;
    const { left, top } = getOwnPlace(host);
    if ('x' in placement && left.endsWith('px')) placement.x = Math.round(Number.parseFloat(left));
    if ('y' in placement && top.endsWith('px')) placement.y = Math.round(Number.parseFloat(top));
    if ('show' in placement) placement.show = display !== 'none';
    if ('reduce' in placement) placement.reduce = isFolded;
    for (const [field, edge] of MAGNETS) {
        if (field in placement) placement[field] = magnet[edge];
    }
}

/** Saves settings. If the storage is full or forbidden, only the setting is lost. */
export function saveRecord(record: { save(): void }): void {
    record.save();
}

/** Puts a shown window in the middle of the screen. */
export function centerWindow(window: GUIComponent): void {
    standAt(window, (screen, own) => ({
        left: (screen.width - own.width) / 2,
        top: (screen.height - own.height) / 2,
    }));
}
