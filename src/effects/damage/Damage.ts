/*
 * Keeps the list of numbers and messages that float over entities and draws it once per frame.
 * `add` turns an amount into a `DamageNumber`, coloured by its kind and built from the current
 * skin's glyphs or message pictures, and appends it to the list. `render` later walks this list,
 * drops what has outlived its time, draws what has begun and plays its sound. `init` has to come
 * first, because without a context and a loaded skin `add` only warns.
 */
import type { ReadonlyMat4 } from 'gl-matrix';
import { listen } from '../../core/listen';
import { getJobHitSound, getWeaponHitSound } from '../../db/lookups/looks/hitSounds';
import type { Entity } from '../../entities/Entity';
import { ObjectTypes } from '../../entities/entityTypes';
import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';
import { MapPreferences } from '../../preferences/MapPreferences';
import { Sound } from '../../renderer/audio/Sound';
import { EffectBudget } from '../../renderer/frame/EffectBudget';
import { SpriteRenderer } from '../../renderer/sprites/SpriteRenderer';
import type { Fog } from '../../renderer/sprites/SpriteView';
import { EffectManager } from '../EffectManager';
import { DamageNumber, drawNumber, type NewestTotals } from './DamageNumber';
import { type DamageSkin, DamageSkins, type MessagePicture } from './DamageSkins';
import { DamageType } from './DamageType';
import { toGlyphs } from './toGlyphs';

const { HEAL, MISS, DAMAGE, ENEMY, COMBO, COMBO_FINAL, SP, CRIT, ENDURE, COMBO_B } = DamageType;

const HIDDEN_SKIN = 3;
const MAX_NUMBERS = 96;
/**
 * A final total floats for all of this time. Others vanish after 0.15 of it, which is 450 ms.
 */
const TOTAL_LIFETIME_MS = 3000;
const EF_HIT2 = 1;
const ENDURE_SOUND = 'player_metal.wav';

const YELLOW = [0.9, 0.9, 0.15, 1] as const;
/** Colours by kind. If a number has several kinds, the first match counts. */
const COLORS = [
    { type: SP, color: [0.13, 0.19, 0.75, 1] },
    { type: HEAL, color: [0, 1, 0, 1] },
    { type: ENEMY, color: [1, 0, 0, 1] },
    { type: COMBO, color: YELLOW },
    { type: CRIT, color: YELLOW },
    { type: COMBO_B, color: [1, 1, 1, 1] },
] as const;
const NO_SCALE = [1, 1] as const;
/**
 * Only red, green and blue take effect, because drawing replaces the alpha with the fade.
 */
const BURST_COLOR = [0.66, 0.66, 0.66, 1] as const;
const BURST_SCALE = 0.6;
const BURST_OFFSET = [0, -6] as const;

/** The numbers that float over entities which are hit or healed. */
class FloatingNumbers {
    readonly TYPE = DamageType;
    private readonly skins = new DamageSkins();
    /** The skin of the last number added. */
    private skin: DamageSkin | undefined;
    /** The floating numbers, oldest first. */
    private readonly numbers: DamageNumber[] = [];
    /**
     * Filled while drawing, not by `add`. A total replaces an older one only once it has been
     * drawn itself.
     */
    private readonly newestTotals: NewestTotals = new Map();
    private gl: WebGL2RenderingContext | undefined;
    /** The tick of the current frame. */
    private tick = 0;

    /** Called after every map load. Loads only what is still missing. */
    init(gl: WebGL2RenderingContext): void {
        // `init` runs repeatedly with the same context, which must not register a second listener.
        if (this.gl !== gl) {
            this.gl = gl;
            listen(gl.canvas, 'webglcontextrestored', () => this.contextRestored(gl));
        }
        this.skins.load(gl);
    }

    /** `weapon` is a weapon type or item id, for the sound of the hit; `type` combines bits of `DamageType`. */
    add(amount: number, entity: Entity, tick: number, weapon?: number, type?: number): void {
        const choice = DamageSkins.toIndex(GraphicsPreferences.damageSkin || 0);
        // Leaves before the skin is looked up, so hidden numbers cause no warning.
        if (choice === HIDDEN_SKIN) return;
        const skin = this.skins.get(choice);
        if (!skin || !this.gl) {
            console.warn('Damage::add() - No Damage Skin Loaded.');
            return;
        }
        // Its scale applies to everything that floats, including numbers added under an earlier
        // skin.
        this.skin = skin;
        const { miss } = skin.msg;
        const isReady = skin.glyphs.frames[0] && miss && skin.msgBlue.miss;
        if (amount < 0 || !isReady) return;

        // Rounds down before the check for a miss, so 0.7 becomes 0 and counts as one.
        const value = Math.floor(amount);
        const isPlayer = entity.objecttype === ObjectTypes.TYPE_PC;
        // Without a type, the amount decides: 12 on a player gives DAMAGE | ENEMY, and 0 on a
        // monster gives MISS. A given type is kept even for 0, so an empty heal remains a HEAL.
        const kinds = (type || (value ? DAMAGE : MISS)) | (isPlayer ? ENEMY : 0);
        // Without its last total, an attack would seem to do less damage than it did. The limit counts by the time of
        // the hit, because a slow frame adds the numbers of several hits.
        if (!(kinds & COMBO_FINAL) && !EffectBudget.allow('damage', Number(entity.GID), tick)) return;
        const number = new DamageNumber(entity, tick, kinds);
        // Has to run before the number itself is pushed. It may push a burst, which lies behind
        // the number only because it comes earlier in the list.
        this.paint(number, skin);
        if (value === 0) {
            if (MapPreferences.miss) this.pushMessage(number, miss);
            return;
        }
        number.sprite = skin.glyphs;
        number.glyphs = toGlyphs(value, this.skins.hasSuffixes).map((glyph) => skin.glyphs.frames[glyph]);
        // The unscaled total width, from which drawing finds the left edge of the centred row.
        for (const { width } of number.glyphs) number.width += width;
        // Only stored here, because the tick may still lie ahead. The sound is played when the
        // number is first drawn.
        number.soundFile = this.findHitSound(entity, weapon);
        this.push(number);
    }

    render(gl: WebGL2RenderingContext, modelView: ReadonlyMat4, projection: ReadonlyMat4, fog: Fog, tick: number) {
        if (this.numbers.length === 0) return;
        SpriteRenderer.bind3DContext(gl, modelView, projection, fog);
        // `SpriteRenderer` is shared, so values left by earlier drawing are reset before the
        // numbers use it.
        SpriteRenderer.shadow = 1;
        SpriteRenderer.angle = 0;
        const { image } = SpriteRenderer;
        image.palette = image.spr = image.frame = null;
        this.tick = tick;
        SpriteRenderer.beginBatch(gl);
        SpriteRenderer.runWithDepth(false, false, true, this.drawNumbers);
        SpriteRenderer.endBatch();
        SpriteRenderer.depth = 0;
        SpriteRenderer.unbind(gl);
    }

    /**
     * Empties what belongs to the fight but keeps the context and the skins, so the next `init`
     * has less to load.
     */
    free(): void {
        this.newestTotals.clear();
        EffectBudget.reset();
        this.numbers.length = 0;
    }

    mobileStats(): { numbers: number; combos: number; limit: number } {
        return { numbers: this.numbers.length, combos: this.newestTotals.size, limit: MAX_NUMBERS };
    }

    /**
     * An arrow function, because it is handed over as a callback and still needs `this`.
     */
    private readonly drawNumbers = (): void => {
        const { numbers, tick } = this;
        const scale = this.skin?.Scale ?? NO_SCALE;
        // The index moves on only when a number stays. After a removal, the next number already
        // sits at `i`.
        for (let i = 0; i < numbers.length; ) {
            const number = numbers[i];
            if (number.startTick + number.delay < tick) {
                numbers.splice(i, 1);
                continue;
            }
            if (number.startTick <= tick) {
                // The place in the list serves as depth, which gives each number of a frame a
                // different one.
                SpriteRenderer.depth = i;
                drawNumber(number, tick, scale, this.newestTotals);
                this.playSound(number);
            }
            i++;
        }
    };

    /** Colours the number by its kind, and puts the burst behind a critical hit. */
    private paint(number: DamageNumber, skin: DamageSkin): void {
        // The steps below follow this first match, not all bits. CRIT | ENEMY matches ENEMY, so a
        // critical hit on a player is red and gets no burst.
        const match = COLORS.find(({ type }) => number.type & type);
        if (!match) return;
        const { entity, startTick } = number;
        number.color = match.color;
        if (match.type === COMBO) number.delay = TOTAL_LIFETIME_MS;
        // The burst takes over the number's type so that it floats along the same path.
        if (match.type === COMBO_B)
            this.addBurst(new DamageNumber(entity, startTick, number.type), skin.msgBlue.critbg);
        if (match.type !== CRIT) return;
        this.addBurst(new DamageNumber(entity, startTick, CRIT), skin.msg.critbg);
        const { GID, position } = entity;
        EffectManager.spam({ effectId: EF_HIT2, ownerAID: GID, position, startTick, persistent: false });
    }

    private addBurst(burst: DamageNumber, picture: MessagePicture | undefined): void {
        if (!picture) return;
        burst.color = BURST_COLOR;
        burst.offset = BURST_OFFSET;
        this.pushMessage(burst, picture, BURST_SCALE);
    }

    private pushMessage(number: DamageNumber, { texture, canvas }: MessagePicture, scale = 1): void {
        number.texture = texture;
        number.width = canvas.width * scale;
        number.height = canvas.height * scale;
        this.push(number);
    }

    private push(number: DamageNumber): void {
        // A full list loses its oldest entry, even if that one is still visible.
        while (this.numbers.length >= MAX_NUMBERS) this.numbers.shift();
        this.numbers.push(number);
    }

    private findHitSound(entity: Entity, weapon: number | undefined): string | undefined {
        // A player's sound depends on the job and ignores the weapon. Anyone else is silent unless
        // a weapon is given.
        if (entity.objecttype === ObjectTypes.TYPE_PC) return getJobHitSound(Number(entity._job))[0];
        return weapon === undefined ? undefined : getWeaponHitSound(weapon);
    }

    private playSound(number: DamageNumber): void {
        const { soundFile, type, entity } = number;
        // Heals, misses and running totals are silent, so DAMAGE | COMBO plays nothing.
        if (!soundFile || !(type & (DAMAGE | CRIT)) || type & (COMBO | COMBO_B)) return;
        if (type & ENDURE) Sound.playPosition(ENDURE_SOUND, entity.position);
        Sound.playPosition(soundFile, entity.position);
        // The number is drawn again on later frames, and this keeps them from repeating the sound.
        number.soundFile = undefined;
    }

    /** Drops the floating numbers, whose textures were lost with the old context. */
    private contextRestored(gl: WebGL2RenderingContext): void {
        this.numbers.length = 0;
        this.skins.contextRestored(gl);
    }
}

export const Damage = new FloatingNumbers();
