import type { Entity } from '../Entity';

/**
 * Whether an entity is shown at all. If it isn't, its name, bars and animals must be hidden as well, or they would give
 * it away.
 */
export const isDrawn = ({ culled, effectColor }: Entity): boolean => !culled && effectColor[3] > 0;
