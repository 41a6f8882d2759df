import { attackShapes } from './attackShapes';
import { helpShapes } from './helpShapes';
import { hinderShapes } from './hinderShapes';
import { lastingShapes } from './lastingShapes';
import { weaponShapes } from './weaponShapes';

/** All shapes. Each one builds its list of parts for any element. */
export const SHAPES = { ...attackShapes, ...weaponShapes, ...hinderShapes, ...helpShapes, ...lastingShapes };

export type ShapeName = keyof typeof SHAPES;
