import { spans } from '../../core/state/spans';
import { Sound } from '../../renderer/audio/Sound';
import { Renderer } from '../../renderer/frame/Renderer';
import { TickTimers } from '../../renderer/frame/TickTimers';
import { createPartObject } from '../createPartObject';
import { EffectManager } from '../EffectManager';
import { drawVariant } from '../effectMath';
import { type EffectPosition, NO_END, type PartOrder } from '../effectTypes';
import { attachSprite } from './attachSprite';
import { placePart } from './placePart';

/** The sound counts from the copy's own start, whatever delays its picture. */
function scheduleSound({ effect: { wav, rand, delayWav = 0 }, Inst }: PartOrder, position: EffectPosition): void {
    if (!wav) return;
    const file = `${drawVariant(rand)(wav)}.wav`;
    const play = spans.map.bind(() => Sound.playPosition(file, position));
    TickTimers.setTimeout(play, Inst.startTick + delayWav - Renderer.tick);
}

/** Starts one copy of a part at its place on the map: as a sprite, as a function, or as an object that is drawn. */
export function spawnPart(order: PartOrder): void {
    const Inst = placePart(order);
    if (!Inst) return;
    scheduleSound(order, Inst.position);

    const { effect, Init } = order;
    if (effect.type === 'SPR') {
        const sprite = attachSprite({ effect, Inst, Init });
        // The sprite repeats by itself, and the effect ends with its attachment.
        EffectManager.add(sprite, { effect, Inst: { ...Inst, endTick: NO_END, _AlreadyRepeated: true }, Init });
    } else if (effect.type === 'FUNC') {
        if (!effect.attachedEntity || Init.ownerEntity) effect.func?.call(EffectManager, { effect, Inst, Init });
    } else {
        const spawn = { effect, Inst, Init };
        const object = createPartObject(spawn);
        if (object) EffectManager.add(object, spawn);
    }
}
