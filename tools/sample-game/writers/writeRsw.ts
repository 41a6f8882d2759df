/*
 * Writes a world file: the names of the ground and altitude files, water, light and a list of
 * placed objects. Each part is written in a fixed order with no tags around it, so every version
 * check must match what a reader of that version expects, or all later fields shift. The version
 * and build are therefore passed down to the helpers that need them. Water and light that the
 * caller leaves out are replaced by defaults.
 */
import { ByteWriter } from './ByteWriter';

export type Triple = readonly [number, number, number];

/** Lengths are in file units: a ground cell is 10 wide, heights grow downward, the map's middle is 0. */
export interface WorldWater {
    readonly level: number;
    readonly type: number;
    readonly waveHeight: number;
    readonly waveSpeed: number;
    readonly wavePitch: number;
    readonly animSpeed: number;
}

interface WorldLight {
    readonly longitude: number;
    readonly latitude: number;
    readonly diffuse: Triple;
    readonly ambient: Triple;
    readonly opacity: number;
}

export interface WorldModel {
    readonly kind: 'model';
    readonly name: string;
    /** File name below the model folder. */
    readonly file: string;
    readonly position: Triple;
    readonly rotation?: Triple;
    readonly scale?: Triple;
    readonly animSpeed?: number;
}

export interface WorldLamp {
    readonly kind: 'light';
    readonly name: string;
    readonly position: Triple;
    readonly colour: Triple;
    readonly range: number;
}

export interface WorldSound {
    readonly kind: 'sound';
    readonly name: string;
    readonly file: string;
    readonly position: Triple;
    readonly volume: number;
    readonly width: number;
    readonly height: number;
    readonly range: number;
    readonly cycle: number;
}

export interface WorldEffect {
    readonly kind: 'effect';
    readonly name: string;
    readonly position: Triple;
    readonly id: number;
    readonly delay: number;
    readonly param?: readonly [number, number, number, number];
}

/**
 * The `kind` of each member selects both its number in the file and the fields that follow.
 */
export type WorldObject = WorldModel | WorldLamp | WorldSound | WorldEffect;

interface WorldFile {
    /** The file's version, 1.2 to 2.7. Since 2.6, the ground file holds the water. */
    readonly version?: number;
    readonly build?: number;
    readonly gnd: string;
    readonly gat: string;
    readonly water?: WorldWater;
    readonly light?: WorldLight;
    readonly objects: readonly WorldObject[];
}

const STILL_POND: WorldWater = { level: 0, type: 0, waveHeight: 1, waveSpeed: 2, wavePitch: 50, animSpeed: 3 };
const DAYLIGHT: WorldLight = {
    longitude: 45,
    latitude: 45,
    diffuse: [1, 1, 1],
    ambient: [0.3, 0.3, 0.3],
    opacity: 0.5,
};
const KINDS = { model: 1, light: 2, sound: 3, effect: 4 } as const;

/**
 * The record grows with the version: 4 bytes with only the level from 1.3, 20 bytes from 1.8 and
 * 24 from 1.9. From 2.6 on nothing is written, even if the world has water.
 */
function writeWater(w: ByteWriter, water: WorldWater, version: number): void {
    if (version < 1.3 || version >= 2.6) return;
    w.f32(water.level);
    if (version >= 1.8) w.i32(water.type).f32(water.waveHeight, water.waveSpeed, water.wavePitch);
    if (version >= 1.9) w.i32(water.animSpeed);
}

/**
 * Takes 32 bytes from 1.5 and 36 from 1.7, which adds the opacity. The two angles are stored as
 * integers, the colours as floats.
 */
function writeLight(w: ByteWriter, light: WorldLight, version: number): void {
    if (version < 1.5) return;
    w.i32(light.longitude, light.latitude).f32(...light.diffuse, ...light.ambient);
    if (version >= 1.7) w.f32(light.opacity);
}

function writeModel(w: ByteWriter, model: WorldModel, version: number, build: number): void {
    // Before 1.3 a model has no name, animation speed or the zeros around it; its record starts
    // with the file name.
    if (version >= 1.3)
        w.text(model.name, 40)
            .i32(0)
            .f32(model.animSpeed ?? 1)
            .i32(0);
    if (version >= 2.6 && build >= 186) w.u8(0);
    if (version >= 2.7) w.i32(0);
    w.text(model.file, 80).text('', 80);
    w.f32(...model.position, ...(model.rotation ?? [0, 0, 0]), ...(model.scale ?? [1, 1, 1]));
}

/**
 * Models have their own layout, with a name field of 40 bytes, and leave early. The other kinds
 * share a name of 80 bytes and a position; only a sound puts its file name between the two.
 */
function writeObject(w: ByteWriter, object: WorldObject, version: number, build: number): void {
    w.i32(KINDS[object.kind]);
    if (object.kind === 'model') {
        writeModel(w, object, version, build);
        return;
    }
    w.text(object.name, 80);
    if (object.kind === 'sound') w.text(object.file, 80);
    w.f32(...object.position);
    if (object.kind === 'light') {
        // A lamp's colour is stored as three integers, unlike the colours of the world's light,
        // which are floats.
        w.i32(...object.colour).f32(object.range);
    } else if (object.kind === 'sound') {
        w.f32(object.volume).i32(object.width, object.height).f32(object.range);
        if (version >= 2.0) w.f32(object.cycle);
    } else {
        w.i32(object.id).f32(object.delay, ...(object.param ?? [0, 0, 0, 0]));
    }
}

export function writeRsw(world: WorldFile): Uint8Array<ArrayBuffer> {
    const { version = 2.1, build = 0 } = world;
    const w = new ByteWriter().text('DPSW').version(version);
    // The build is in the file only from 2.5 on. The later checks that use it also ask for 2.6 or
    // 2.7, so they depend on a build that has been written.
    if (version >= 2.5) w.i32(build);
    if (version >= 2.2) w.u8(0);
    w.text('', 40).text(world.gnd, 40).text(world.gat, 40);
    if (version >= 1.4) w.text('', 40);
    writeWater(w, world.water ?? STILL_POND, version);
    writeLight(w, world.light ?? DAYLIGHT, version);
    if (version >= 1.6) w.i32(-500, 500, -500, 500);
    if (version >= 2.7 && build >= 221) w.i32(0);
    w.i32(world.objects.length);
    for (const object of world.objects) writeObject(w, object, version, build);
    return w.finish();
}
