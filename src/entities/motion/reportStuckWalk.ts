import type { Entity } from '../Entity';

/** A walk whose entity does something else stands still until it walks again, which should not happen. */
export function reportStuckWalk({ GID, display, action, ACTION, walk, position, objecttype }: Entity): void {
    const actionName = Object.entries(ACTION).find(([, value]) => value === action)?.[0] ?? 'UNKNOWN';
    console.warn('🚨 This character is stuck in the walking animation. Please share these details:', {
        GID,
        nome: display.name || 'N/A',
        action,
        actionName,
        walkTotal: walk.total,
        walkIndex: walk.index,
        position: [Math.round(position[0]), Math.round(position[1])],
        objecttype,
        timestamp: new Date().toISOString(),
    });
    console.trace('Stack trace of debug:');
}
