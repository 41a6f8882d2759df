/** A shaking of the camera. Its strengths change their sign in every frame. */
export interface Quake {
    /** The game tick at which the shaking starts. */
    readonly startTick: number;
    readonly duration: number;
    sideQuake: number;
    latitudeQuake: number;
    zoomQuake: number;
    active: boolean;
}

interface ShakenView {
    readonly quakes: Quake[];
    readonly position: { [axis: number]: number };
    /** The vertical and horizontal angle in degrees. */
    readonly angle: number[];
    zoom: number;
}

const STRENGTH = 0.1;
const DEGREE = Math.PI / 180;

const createJitter = () => Math.random() * 5 - 2.5;

function shake(view: ShakenView, quake: Quake): void {
    const { position, angle } = view;
    const direction = angle[1] * DEGREE;
    position[0] += (createJitter() / 10 + quake.sideQuake) * Math.cos(direction) * STRENGTH;
    position[1] += (createJitter() / 10 + quake.sideQuake) * -Math.sin(direction) * STRENGTH;
    quake.sideQuake *= -1;
    view.zoom += (createJitter() / 10 + quake.zoomQuake) * STRENGTH;
    quake.zoomQuake *= -1;
    angle[0] += (createJitter() / 15 + quake.latitudeQuake) * STRENGTH;
    quake.latitudeQuake *= -1;
}

/** Moves the view by all active quakes. A quake leaves the list one frame after its end. */
export function shakeCamera(view: ShakenView, tick: number): void {
    const { quakes } = view;
    for (let i = quakes.length - 1; i >= 0; i--) {
        const quake = quakes[i];
        if (!quake.active) quakes.splice(i, 1);
        else if (quake.startTick + quake.duration <= tick) quake.active = false;
        else if (quake.startTick <= tick) shake(view, quake);
    }
}
