import { type EffectPosition, NO_END, type PartInstance, type PartOrder } from '../effectTypes';

/** Distance of the second position from the first along each axis, if the request has none. */
const OTHER_OFFSET = 5;

const copyOf = (position: EffectPosition) => [position[0], position[1], position[2]];
const delayOf = (base: number | undefined, delta = 0, copy = 0) => (base === undefined ? 0 : base + delta * copy);

/**
 * Decides where and when a copy of a part is shown. Returns undefined if the request has neither a position nor an
 * owner.
 */
export function placePart({ effect: part, Inst: copy, Init: request }: PartOrder): PartInstance | undefined {
    const { ownerEntity, otherEntity } = request;
    const position = request.position ?? ownerEntity?.position;
    if (!position) return undefined;

    const { effectID, duplicateID, noDelay, flag1 } = copy;
    const duration = part.duration ?? request.duration ?? 0;
    const delayOffset = delayOf(part.delayOffset, part.delayOffsetDelta, duplicateID);
    const delayLate = delayOf(part.delayLate, part.delayLateDelta, duplicateID);
    const startTick = copy.startTick + (noDelay ? delayOffset + delayLate : (part.delayStart ?? 0));
    return {
        effectID,
        duplicateID,
        noDelay,
        flag1,
        position: part.attachedEntity ? position : copyOf(position),
        otherPosition: request.otherPosition ??
            otherEntity?.position ?? [position[0] - OTHER_OFFSET, position[1] + OTHER_OFFSET, position[2]],
        renderBeforeEntities: part.renderBeforeEntities,
        persistent: part.repeat ?? request.persistent ?? false,
        repeatEnd: request.repeatEnd || part.repeatEnd || 0,
        repeatDelay: part.repeatDelay || request.repeatDelay || 0,
        direction: part.attachedEntity && ownerEntity ? ownerEntity.direction : 0,
        duration,
        delayOffset,
        delayLate,
        startTick,
        endTick: duration > 0 ? startTick + (noDelay ? delayOffset : 0) + duration : NO_END,
        _AlreadyRepeated: false,
    };
}
