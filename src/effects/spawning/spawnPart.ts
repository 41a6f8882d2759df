import { spans } from '../../core/state/spans';
import { Sound } from '../../renderer/audio/Sound';
import { Renderer } from '../../renderer/frame/Renderer';
import { TickTimers } from '../../renderer/frame/TickTimers';
import { CylinderEffect } from '../bands/CylinderEffect';
import { Effect2D } from '../billboards/Effect2D';
import { Effect3D } from '../billboards/Effect3D';
import { EffectManager } from '../EffectManager';
import { drawVariant } from '../effectMath';
import type { EffectObject, EffectPosition, EffectSpawn, PartOrder } from '../effectTypes';
import { RsmEffect } from '../models/RsmEffect';
import { QuadHornEffect } from '../spikes/QuadHornEffect';
import { TrailEffect } from '../spikes/TrailEffect';
import { createStrEffect } from '../str/createStrEffect';
import { WaterfallEffect } from '../waterfalls/WaterfallEffect';
import { placePart } from './placePart';
import { spawnSprEffect } from './spawnSprEffect';

/** The sound counts from the copy's own start, whatever delays its picture. */
function scheduleSound({ effect: { wav, rand, delayWav = 0 }, Inst }: PartOrder, position: EffectPosition): void {
    if (!wav) return;
    const file = `${drawVariant(rand)(wav)}.wav`;
    const play = spans.map.bind(() => Sound.playPosition(file, position));
    TickTimers.setTimeout(play, Inst.startTick + delayWav - Renderer.tick);
}

/** The object that draws the part, for the kinds that the manager keeps. */
function createObject({ effect, Inst, Init }: EffectSpawn): EffectObject | undefined {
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
            return undefined;
    }
}

/** Places one copy of a part, and starts it in the way of its kind. */
export function spawnPart(order: PartOrder): void {
    const Inst = placePart(order);
    if (!Inst) return;
    scheduleSound(order, Inst.position);

    const { effect, Init } = order;
    if (effect.type === 'SPR') {
        spawnSprEffect({ effect, Inst, Init });
    } else if (effect.type === 'FUNC') {
        if (!effect.attachedEntity || Init.ownerEntity) effect.func?.call(EffectManager, { effect, Inst, Init });
    } else {
        const spawn = { effect, Inst, Init };
        const object = createObject(spawn);
        if (object) EffectManager.add(object, spawn);
    }
}
