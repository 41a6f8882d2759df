/*
 * Draws one animated sprite as a fading particle, from two files that share a path. The owner
 * calls load first, then sets the renderer's position and calls draw for each particle. The
 * particle's age selects both the animation frame and the opacity, and drawLayer passes each layer
 * on through the shared fields of SpriteRenderer. No particle is stored here, so one instance can
 * serve a whole weather.
 */
import { Client } from '../../../core/files/Client';
import type { ActLayer, CompiledActions } from '../../../Loaders/sprites/ACT';
import type { CompiledSprite } from '../../../Loaders/sprites/SPR';
import { SpriteRenderer } from '../../sprites/SpriteRenderer';

const DEFAULT_DELAY_MS = 150;
const TRUE_COLOUR = 1;
const AS_RGBA = { to_rgba: true };

/** How long a particle is visible, including the times for fading in and out. */
export interface ParticleLife {
    readonly lifeMs: number;
    readonly fadeInMs: number;
    readonly fadeOutMs: number;
}

function drawLayer(spr: CompiledSprite, layer: ActLayer, size: number, alpha: number): void {
    if (layer.index < 0) return;
    const isTrueColour = layer.spr_type === TRUE_COLOUR;
    // The index of a true-colour layer counts from old_rgba_index: with an index of 2 and an
    // offset of 5, frame 7 is drawn.
    const frame = spr.frames[layer.index + (isTrueColour ? spr.old_rgba_index : 0)];
    if (!frame) return;
    const { image, color } = SpriteRenderer;
    const isIndexed = !isTrueColour && spr.rgba_index !== 0;
    image.texture = frame.texture ?? null;
    image.palette = isIndexed ? (spr.texture ?? null) : null;
    image.size[0] = frame.width * 2;
    image.size[1] = frame.height * 2;
    image.spr = spr;
    image.frame = frame;
    SpriteRenderer.palette = isIndexed ? spr.palette : null;
    SpriteRenderer.size[0] = frame.width * layer.scale[0] * size * (layer.is_mirror ? -1 : 1);
    SpriteRenderer.size[1] = frame.height * layer.scale[1] * size;
    SpriteRenderer.offset.set(layer.pos);
    SpriteRenderer.angle = layer.angle;
    color.set(layer.color);
    // This must follow the line above, which overwrites the alpha left by the previous layer.
    // Otherwise the factors would pile up from layer to layer.
    color[3] *= alpha;
    SpriteRenderer.render(false);
}

/** The look of many small things that fall from the sky. */
export class ParticleSprite {
    readonly life: ParticleLife;
    private readonly sprFile: string;
    private readonly actFile: string;
    private spr: CompiledSprite | undefined;
    private act: CompiledActions | undefined;

    constructor(path: string, life: ParticleLife) {
        this.life = life;
        this.sprFile = `${path}.spr`;
        this.actFile = `${path}.act`;
    }

    /** Returns whether the files have loaded. Must be called in every frame, because unused files are freed. */
    load(): boolean {
        this.spr = Client.loadFile<CompiledSprite>(this.sprFile, undefined, undefined, AS_RGBA);
        this.act = Client.loadFile<CompiledActions>(this.actFile);
        return this.spr !== undefined && this.act !== undefined;
    }

    /** Draws a particle at `SpriteRenderer.position`. */
    draw(ageMs: number, size: number, opacity = 1): void {
        const action = this.act?.actions[0];
        if (!this.spr || !action || action.animations.length === 0) return;
        // The animation repeats: with 4 frames of 150 ms, an age of 700 ms gives step 4 and thus
        // frame 0. A delay of 0 falls back to the default.
        const frame = Math.floor(ageMs / Math.max(action.delay || DEFAULT_DELAY_MS, 1)) % action.animations.length;
        const alpha = this.getVisibility(ageMs) * opacity;
        SpriteRenderer.zIndex = 0;
        for (const layer of action.animations[frame].layers) drawLayer(this.spr, layer, size, alpha);
    }

    private getVisibility(ageMs: number): number {
        const { lifeMs, fadeInMs, fadeOutMs } = this.life;
        // With a life of 8000 ms, a fade-in of 250 and a fade-out of 1600, the result is 0.4 at
        // 100 ms, 1 in the middle and 0.5 at 7200 ms.
        if (ageMs < fadeInMs) return ageMs / fadeInMs;
        return Math.min(1, Math.max(0, (lifeMs - ageMs) / fadeOutMs));
    }
}
