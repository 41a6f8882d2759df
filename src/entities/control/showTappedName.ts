import { after } from '../../core/after';
import { spans } from '../../core/state/spans';
import type { Entity } from '../Entity';
import { EntityManager } from '../EntityManager';

/** How long the name stays after a tap: long enough to read it together with the party and the guild. */
const READ_MS = 2000;

interface Tapped {
    unit: Entity | undefined;
    stopTimer: (() => void) | undefined;
}

/** The unit that a finger has just left. */
const tapped = spans.map.keep<Tapped>(() => ({ unit: undefined, stopTimer: undefined }));

function hideName(): void {
    const { unit, stopTimer } = tapped;
    stopTimer?.();
    tapped.unit = undefined;
    const isPointedAt = unit === EntityManager.getOverEntity() || unit === EntityManager.getFocusEntity();
    if (!isPointedAt) unit?.display.remove();
}

/** Shows a unit's name for a while after a tap, which is too short to read it. */
export function showTappedName(unit: Entity): void {
    hideName();
    const { display } = unit;
    if (display.load === display.TYPE.COMPLETE) display.add();
    tapped.unit = unit;
    tapped.stopTimer = after(READ_MS, spans.map.bind(hideName));
}

/** Whether the unit was tapped a moment ago, so that its name is still wanted when it comes. */
export const wasJustTapped = (unit: Entity): boolean => tapped.unit === unit;
