import type { RsmModel } from '../../Loaders/models/RsmModel';

const TEXTURE_FOLDER = 'data\\texture\\';
const FLOATS_PER_VERTEX = 9;
const FLOATS_PER_FACE = 3 * FLOATS_PER_VERTEX;

export type PlacedModel = RsmModel & { filename: string };

/** All vertices on the map with the same texture and opacity. */
interface Run {
    readonly filename: string;
    readonly alpha: number;
    size: number;
    offset: number;
    cursor: number;
}

/** A range of vertices to draw, whose texture isn't loaded yet. */
export interface DrawRun {
    readonly filename: string;
    readonly vertOffset: number;
    readonly vertCount: number;
}

interface MergedModels {
    readonly buffer: Float32Array<ArrayBuffer>;
    readonly runs: DrawRun[];
}

const textureName = (model: RsmModel, texture: number) => `${TEXTURE_FOLDER}${model.textures[texture]}`;
const runKey = (model: RsmModel, texture: number) => `${model.alpha} ${textureName(model, texture)}`;
const isTarga = (run: Run) => /\.tga$/i.test(run.filename);

/** Sorts by drawing order: textures with an alpha channel last, and more opaque vertices first. */
function compareRuns(a: Run, b: Run): number {
    const byKind = Number(isTarga(a)) - Number(isTarga(b)) || b.alpha - a.alpha;
    if (byKind !== 0 || a.filename === b.filename) return byKind;
    return a.filename < b.filename ? -1 : 1;
}

function measureRuns(models: readonly PlacedModel[]): Map<string, Run> {
    const runs = new Map<string, Run>();
    const grow = (model: RsmModel, texture: number, floats: number) => {
        const key = runKey(model, texture);
        const run = runs.get(key);
        if (run) {
            run.size += floats;
            return;
        }
        const filename = textureName(model, texture);
        runs.set(key, { filename, alpha: model.alpha, size: floats, offset: 0, cursor: 0 });
    };
    for (const model of models) {
        for (const node of model.nodes) {
            const faces = new Map(node.textures.map((texture) => [texture, 0]));
            for (const { texid } of node.faces) {
                const texture = node.textures[texid];
                faces.set(texture, (faces.get(texture) ?? 0) + 1);
            }
            for (const [texture, count] of faces) {
                grow(model, texture, count * FLOATS_PER_FACE * model.instances.length);
            }
        }
    }
    return runs;
}

/** Gives each group of vertices its place in the buffer. Returns the buffer's length. */
function placeRuns(sorted: readonly Run[]): number {
    let length = 0;
    for (const run of sorted) {
        run.offset = run.cursor = length;
        length += run.size;
    }
    return length;
}

function copyModel(model: PlacedModel, runs: ReadonlyMap<string, Run>, buffer: Float32Array): void {
    for (const node of model.nodes) {
        for (const instance of model.instances) {
            for (const [texture, mesh] of Object.entries(node.compile(instance))) {
                const run = runs.get(runKey(model, Number(texture)));
                if (!run || run.cursor + mesh.length > run.offset + run.size) {
                    throw new Error(`Model mesh size mismatch: ${model.filename}`);
                }
                buffer.set(mesh, run.cursor);
                run.cursor += mesh.length;
            }
        }
    }
}

/**
 * Joins neighbouring groups of one texture into one draw call. Their opacity may differ, since each vertex holds its
 * own.
 */
function joinRuns(sorted: readonly Run[]): DrawRun[] {
    const joined: { filename: string; vertOffset: number; vertCount: number }[] = [];
    for (const { filename, offset, size } of sorted) {
        const previous = joined.at(-1);
        const vertCount = size / FLOATS_PER_VERTEX;
        if (previous?.filename === filename) previous.vertCount += vertCount;
        else joined.push({ filename, vertOffset: offset / FLOATS_PER_VERTEX, vertCount });
    }
    return joined;
}

/** Merges every copy of every model into one vertex buffer, sorted for drawing. */
export function mergeStaticModels(models: readonly PlacedModel[], onModel: (done: number) => void): MergedModels {
    const runs = measureRuns(models);
    const sorted = [...runs.values()].sort(compareRuns);
    const buffer = new Float32Array(placeRuns(sorted));
    models.forEach((model, index) => {
        copyModel(model, runs, buffer);
        onModel(index + 1);
    });
    return { buffer, runs: joinRuns(sorted) };
}
