import { Session } from '../../../core/state/Session';
import { SpriteRenderer } from '../../sprites/SpriteRenderer';
import { resetSprite } from './resetSprite';
import { getWeatherTexture } from './weatherTextures';

const PURPLE = [0.5, 0, 0.5, 0.15] as const;
/** The overlay's size in sprite pixels, large enough for the whole view. */
const SIZE = 4000;

let isPoisoned = false;

const draw = () => SpriteRenderer.render(false);

/** Tints the view while the character is poisoned. */
export const PoisonOverlay = {
    isActive: (): boolean => isPoisoned,

    /** Starts or ends the effect, which continues on the next map. */
    setActive(isActive: boolean): void {
        isPoisoned = isActive;
    },

    /** Draws the effect. The sprite program must be bound. */
    render(gl: WebGL2RenderingContext): void {
        const player = Session.Entity?.position;
        if (!isPoisoned || !player) return;
        resetSprite();
        const { image, position, color, size } = SpriteRenderer;
        image.texture = getWeatherTexture(gl, 'white');
        position[0] = player[0];
        position[1] = player[1];
        position[2] = player[2];
        color.set(PURPLE);
        size.fill(SIZE);
        SpriteRenderer.runWithDepth(false, false, true, draw);
    },
};
