/*
 * Puts a headgear's effect on its wearer and takes it off again. An STR file becomes one looping
 * attachment of the wearer, while an effect table entry is started part by part through
 * `EffectManager`. Either way it goes under an id built from the wearer and the hat effect's
 * number, which is how taking off finds it. While effects are switched off in the preferences, the
 * request waits in `heldRequests` and runs from its beginning later.
 */
import { clock } from '../../core/clock';
import { EffectIds } from '../../db/tables/skills/EffectIds';
import type { Entity } from '../../entities/Entity';
import { EntityManager } from '../../entities/EntityManager';
import type { EntityId } from '../../entities/entityTypes';
import { MapPreferences } from '../../preferences/MapPreferences';
import { Renderer } from '../../renderer/frame/Renderer';
import { EFFECT_TEXTURES } from '../drawing/textureStyles';
import { EffectManager } from '../EffectManager';
import { EffectTable } from '../table/EffectTable';
import { heldRequests } from './heldRequests';

const PART_GAP_MS = 200;

/** A headgear's effect: an STR file, or else an entry of the effect table. Some fields have two names. */
export interface HatEffect {
    /** The hat effect's own number. */
    readonly effectID?: number;
    /** The entry of the effect table. */
    readonly hatEffectID?: number | null;
    readonly file?: string | null;
    readonly resourceFileName?: string | null;
    readonly xOffset?: number;
    readonly hatEffectPosX?: number;
    readonly yOffset?: number;
    /**
     * The vertical offset, used when `yOffset` is 0 or missing.
     */
    readonly hatEffectPos?: number;
    readonly isAttachedHead?: boolean;
    readonly head?: boolean;
    readonly isRenderBeforeCharacter?: boolean;
}

export interface HatEffectRequest {
    readonly Init: { readonly ownerAID: EntityId; readonly ownerEntity?: Entity | null; readonly startTick?: number };
    readonly effect: HatEffect;
}

/**
 * The id of a hat's animation. It names the hat, because two hats, or a skill of the wearer, may show the same
 * animation.
 */
const toUid = (ownerAID: EntityId, hatEffectId: number) => `hat-str-${ownerAID}-${hatEffectId}`;

/** Starts each part once, a little later than the one before it. */
function spawnParts(wearer: Entity, ownerAID: string, effectId: number, startTick: number): void {
    const { position } = wearer;
    // `ownerAID` carries the hat's id here, not the wearer's, so that `EffectManager.remove` can
    // pick out this hat's parts.
    const Init = { effectId, ownerAID, position, ownerEntity: wearer, startTick, persistent: true };
    EffectTable[effectId]?.forEach((effect, i) => {
        // With the default gap, parts 0, 1 and 2 start 0, 200 and 400 ms after `startTick`.
        const delayMs = (effect.timeBetweenDupli || PART_GAP_MS) * i;
        const Inst = { effectID: effectId, duplicateID: i, startTick: startTick + delayMs };
        EffectManager.spamEffect({ effect, Inst, Init });
    });
}

export function putOnHatEffect(request: HatEffectRequest): void {
    const { Init, effect } = request;
    const wearer = Init.ownerEntity ?? EntityManager.get(Init.ownerAID);
    if (!wearer) return;
    const { effectID, hatEffectID } = effect;
    const uid = toUid(Init.ownerAID, effectID ?? clock.now());
    const startTick = Init.startTick || Renderer.tick;
    // An earlier effect under this id goes first, even if the new one is only held.
    EffectManager.remove(null, uid);
    if (!MapPreferences.effect) {
        const held = { effectId: hatEffectID ?? EffectIds.EF_NONE, ownerAID: uid, ownerEntity: wearer, startTick };
        // A start tick of 0 falls back to `Renderer.tick` when the request runs again, so the
        // animation begins then instead of at a moment long past.
        heldRequests.add(held, () => putOnHatEffect({ effect, Init: { ...Init, startTick: 0 } }));
        return;
    }
    // A file takes precedence over the table entry. A request with neither, or with a file that
    // doesn't end in .str, starts nothing.
    const file = effect.file || effect.resourceFileName || '';
    if (!file && hatEffectID) {
        spawnParts(wearer, uid, hatEffectID, startTick);
        if (effectID !== undefined) wearer.hatEffects.add(effectID, { type: 'effect', effectTableId: hatEffectID });
    } else if (/\.str$/i.test(file)) {
        wearer.attachments.add({
            uid,
            strFile: EFFECT_TEXTURES + file.replaceAll('\\', '/'),
            head: effect.isAttachedHead || effect.head,
            repeat: true,
            xOffset: effect.xOffset || effect.hatEffectPosX || 0,
            yOffset: effect.yOffset || effect.hatEffectPos || 0,
            renderBefore: effect.isRenderBeforeCharacter,
        });
        if (effectID !== undefined) wearer.hatEffects.add(effectID, { type: 'str', uid });
    }
}

export function takeOffHatEffect(ownerAID: EntityId, hatEffectId: number): void {
    const wearer = EntityManager.get(ownerAID);
    if (!wearer) return;
    const uid = toUid(ownerAID, hatEffectId);
    // The id doesn't tell which kind was worn, so both the attachment and the effect's parts are
    // removed.
    wearer.attachments.remove(uid);
    EffectManager.remove(null, uid);
    wearer.hatEffects.remove(hatEffectId);
}
