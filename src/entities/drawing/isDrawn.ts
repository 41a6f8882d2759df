import type { Entity } from '../Entity';

/** Whether an entity is shown at all. What belongs to it would give away one that is not. */
export const isDrawn = ({ culled, effectColor }: Entity): boolean => !culled && effectColor[3] > 0;
