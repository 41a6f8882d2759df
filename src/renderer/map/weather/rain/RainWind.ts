import { Camera } from '../../../camera/Camera';

const STRENGTH = 0.14;
const STRENGTH_VARIATION = 0.06;
const SWING = 0.55;
const DEGREE = Math.PI / 180;
const SPEED_UNIT_MS = 25;

/** The wind during rain. It blows mostly across the screen, whatever the camera's direction. */
export class RainWind {
    /** The wind's speed, in cells per 25 ms. */
    xTick = 0;
    yTick = 0;

    update(tick: number): void {
        const time = tick * 0.00012;
        const strength = STRENGTH + STRENGTH_VARIATION * Math.sin(time * 2.3);
        const direction = SWING * Math.sin(time * 1.1);
        const across = Math.cos(direction) * strength;
        const away = Math.sin(direction) * strength * 0.35;
        const view = (Camera.angle[1] || 0) * DEGREE;
        this.xTick = across * Math.cos(view) + away * Math.sin(view);
        this.yTick = away * Math.cos(view) - across * Math.sin(view);
    }

    get xMs(): number {
        return this.xTick / SPEED_UNIT_MS;
    }

    get yMs(): number {
        return this.yTick / SPEED_UNIT_MS;
    }
}
