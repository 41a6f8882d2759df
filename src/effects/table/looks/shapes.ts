import { attackShapes } from './attackShapes';
import { helpShapes } from './helpShapes';
import { lastingShapes } from './lastingShapes';

/** All shapes. Each one builds its list of parts for any element. */
export const SHAPES = { ...attackShapes, ...helpShapes, ...lastingShapes };

export type ShapeName = keyof typeof SHAPES;
