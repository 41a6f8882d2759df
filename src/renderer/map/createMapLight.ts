import type { LightData, Vector3 } from '../../core/files/ThreadMessages';
import type { MapLight } from './mapState';

const DEGREE = Math.PI / 180;

/** The highest brightness of surfaces under a diffuse and an ambient colour. */
export function mixEnvironment(diffuse: Vector3, ambient: Vector3): Vector3 {
    const mix = (channel: 0 | 1 | 2) => 1 - (1 - diffuse[channel]) * (1 - ambient[channel]);
    return [mix(0), mix(1), mix(2)];
}

/** Completes the light of a world file: its direction points from the surfaces to the sun. */
export function createMapLight(light: LightData): MapLight {
    const [longitude, latitude] = [light.longitude * DEGREE, light.latitude * DEGREE];
    return {
        ...light,
        env: mixEnvironment(light.diffuse, light.ambient),
        direction: [
            -Math.sin(latitude) * Math.sin(longitude),
            -Math.cos(latitude),
            -Math.sin(latitude) * Math.cos(longitude),
        ],
    };
}
