import { CylinderEffect } from './bands/CylinderEffect';
import { Effect2D } from './billboards/Effect2D';
import { Effect3D } from './billboards/Effect3D';
import type { EffectPart, FuncPart, SprPart } from './EffectPart';
import type { EffectObject, EffectSpawn } from './effectTypes';
import { RsmEffect } from './models/RsmEffect';
import { QuadHornEffect } from './spikes/QuadHornEffect';
import { TrailEffect } from './spikes/TrailEffect';
import { createStrEffect } from './str/createStrEffect';
import { WaterfallEffect } from './waterfalls/WaterfallEffect';

/** The kinds of parts that are drawn by an object of their own, or only play their sound. */
type PartWithObject = Exclude<EffectPart, SprPart | FuncPart>;

/** Creates the object that draws a part, by the part's kind. */
export function createPartObject({ effect, Inst, Init }: EffectSpawn<PartWithObject>): EffectObject | undefined {
    switch (effect.type) {
        case 'STR':
            return createStrEffect(effect, Inst);
        case 'CYLINDER':
            return new CylinderEffect(effect, Inst);
        case '2D':
            return new Effect2D(effect, Inst, Init);
        case '3D':
            return new Effect3D(effect, Inst, Init);
        case 'RSM':
        case 'RSM2':
            return new RsmEffect({ effect, Inst });
        case 'WATERFALL':
            return new WaterfallEffect(effect, Inst);
        case 'QuadHorn':
            return new QuadHornEffect(effect, Inst);
        case 'TRAIL':
            return new TrailEffect(effect, Inst, Init);
        default:
            return drawNothing(effect.type);
    }
}

/** The type of the argument makes the compiler report each kind of part that has no object above. */
const drawNothing = (_type: undefined): undefined => undefined;
