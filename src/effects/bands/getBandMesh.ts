import type { StaticMesh } from '../drawing/EffectStore';
import { createMesh, createStrip } from '../drawing/meshes';

const DEFAULT_SIDES = 20;

const meshes = new Map<string, StaticMesh>();

/**
 * Returns the mesh of a wall along `sides` of the `totalSides` steps of a circle. Its picture stands upright, and is
 * repeated `repeats` times.
 */
export function getBandMesh(totalSides = DEFAULT_SIDES, sides = totalSides, repeats = 1): StaticMesh {
    const key = `${totalSides} ${sides} ${repeats}`;
    let mesh = meshes.get(key);
    if (!mesh) {
        const steps = Math.min(sides, totalSides);
        const floats = createStrip(steps, (step, rim) => {
            const angle = (step / totalSides) * 2 * Math.PI;
            return [Math.sin(angle), Math.cos(angle), rim, (step / steps) * repeats, 1 - rim];
        });
        mesh = createMesh({ aPosition: 3, aTextureCoord: 2 }, floats);
        meshes.set(key, mesh);
    }
    return mesh;
}
