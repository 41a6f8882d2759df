import { attackShapes } from './attackShapes';
import { helpShapes } from './helpShapes';
import { lastingShapes } from './lastingShapes';

/** What an effect does, as lists of parts for any element. */
export const SHAPES = { ...attackShapes, ...helpShapes, ...lastingShapes };

export type ShapeName = keyof typeof SHAPES;
