import type { BinaryReader } from '../../core/bytes/BinaryReader';
import type { LightData, MapEffect, MapSound, Vector3, WaterData, WorldData } from '../../core/files/ThreadMessages';
import { openFile, readVersion, skipBytes } from '../openFile';

const MAGIC = 'DPSW';
/** The length of one world unit in the file's units. */
const UNIT = 5;
const WATER_FRAMES = 32;
const MODEL = 1;
const LIGHT = 2;
const SOUND = 3;
const EFFECT = 4;

interface WorldFiles {
    buildnumber: number | null;
    ini: string;
    gnd: string;
    gat: string;
    src: string | null;
}

interface GroundBounds {
    top: number;
    bottom: number;
    left: number;
    right: number;
}

interface ModelPlacement {
    name: string | null;
    animType: number;
    animSpeed: number;
    blockType: number;
    UnknownByte: number;
    UnknownByte2: number;
    filename: string;
    nodename: string;
    position: Vector3;
    /** The rotation in degrees. */
    rotation: Vector3;
    scale: Vector3;
}

interface PointLight {
    name: string;
    pos: Vector3;
    color: Vector3;
    range: number;
}

const readVector = (r: BinaryReader): Vector3 => [r.readFloat(), r.readFloat(), r.readFloat()];
const readScaledVector = (r: BinaryReader): Vector3 => [
    r.readFloat() / UNIT,
    r.readFloat() / UNIT,
    r.readFloat() / UNIT,
];

const readFiles = (r: BinaryReader, version: number, build: number | null): WorldFiles => ({
    buildnumber: build,
    ini: r.readBinaryString(40),
    gnd: r.readBinaryString(40),
    gat: r.readBinaryString(40),
    src: version >= 1.4 ? r.readBinaryString(40) : null,
});

/** The settings of a world file without water. */
const createDryWater = (): WaterData => ({
    level: 0,
    type: 0,
    waveHeight: 0,
    waveSpeed: 0,
    wavePitch: 0,
    animSpeed: 0,
    splitWidth: 0,
    splitHeight: 0,
    images: Array(WATER_FRAMES).fill(null),
});

const readWater = (r: BinaryReader, version: number): WaterData => ({
    level: version >= 1.3 ? r.readFloat() / UNIT : 0,
    type: version >= 1.8 ? r.readLong() : 0,
    waveHeight: version >= 1.8 ? r.readFloat() / UNIT : 1,
    waveSpeed: version >= 1.8 ? r.readFloat() : 2,
    wavePitch: version >= 1.8 ? r.readFloat() : 50,
    animSpeed: version >= 1.9 ? r.readLong() : 3,
    splitWidth: 0,
    splitHeight: 0,
    images: Array(WATER_FRAMES).fill(null),
});

const readLight = (r: BinaryReader, version: number): LightData => ({
    longitude: version >= 1.5 ? r.readLong() : 45,
    latitude: version >= 1.5 ? r.readLong() : 45,
    diffuse: version >= 1.5 ? readVector(r) : [1, 1, 1],
    ambient: version >= 1.5 ? readVector(r) : [0, 0, 0],
    opacity: version >= 1.7 ? r.readFloat() : 1,
    direction: [0, 0, 0],
});

const readBounds = (r: BinaryReader): GroundBounds => ({
    top: r.readLong(),
    bottom: r.readLong(),
    left: r.readLong(),
    right: r.readLong(),
});

const readModel = (r: BinaryReader, version: number, build: number): ModelPlacement => ({
    name: version >= 1.3 ? r.readBinaryString(40) : null,
    animType: version >= 1.3 ? r.readLong() : 0,
    animSpeed: version >= 1.3 ? r.readFloat() : 1,
    blockType: version >= 1.3 ? r.readLong() : 0,
    UnknownByte: version >= 2.6 && build >= 186 ? r.readUChar() : 0,
    UnknownByte2: version >= 2.7 ? r.readLong() : 0,
    filename: r.readBinaryString(80),
    nodename: r.readBinaryString(80),
    position: readScaledVector(r),
    rotation: readVector(r),
    scale: readScaledVector(r),
});

const readPointLight = (r: BinaryReader): PointLight => ({
    name: r.readBinaryString(80),
    pos: readScaledVector(r),
    color: [r.readLong(), r.readLong(), r.readLong()],
    range: r.readFloat(),
});

const readSound = (r: BinaryReader, version: number): MapSound => ({
    name: r.readBinaryString(80),
    file: r.readBinaryString(80),
    pos: readScaledVector(r),
    vol: r.readFloat(),
    width: r.readLong(),
    height: r.readLong(),
    range: r.readFloat(),
    cycle: version >= 2.0 ? r.readFloat() : 0,
});

const readEffect = (r: BinaryReader): MapEffect => ({
    name: r.readBinaryString(80),
    pos: readScaledVector(r),
    id: r.readLong(),
    delay: r.readFloat() * 10,
    param: [r.readFloat(), r.readFloat(), r.readFloat(), r.readFloat()],
});

/**
 * The world file: the names of the map's ground and altitude files, its water and light, and the objects placed on it.
 */
export class RSW {
    version = 0;
    files: WorldFiles = { buildnumber: null, ini: '', gnd: '', gat: '', src: null };
    ground: GroundBounds = { top: -500, bottom: 500, left: -500, right: 500 };
    water = createDryWater();
    light: LightData = {
        longitude: 45,
        latitude: 45,
        diffuse: [1, 1, 1],
        ambient: [0, 0, 0],
        opacity: 1,
        direction: [0, 0, 0],
    };
    models: ModelPlacement[] = [];
    lights: PointLight[] = [];
    sounds: MapSound[] = [];
    effects: MapEffect[] = [];

    constructor(buffer?: ArrayBuffer | Uint8Array) {
        if (buffer) this.load(buffer);
    }

    load(buffer: ArrayBuffer | Uint8Array): void {
        const r = openFile(buffer, 'RSW');
        const magic = r.readBinaryString(4);
        if (magic !== MAGIC) throw new Error(`RSW::load() - Invalid header "${magic}", must be "${MAGIC}"`);

        const version = readVersion(r);
        const build = version >= 2.5 ? r.readLong() : null;
        if (version >= 2.2) skipBytes(r, 1);
        this.version = version;
        this.files = readFiles(r, version, build);
        // Since version 2.6, the water is stored in the ground file instead.
        this.water = version < 2.6 ? readWater(r, version) : createDryWater();
        this.light = readLight(r, version);
        if (version >= 1.6) this.ground = readBounds(r);
        if (version >= 2.7 && build !== null && build >= 221) skipBytes(r, r.readLong() * 4);
        this.readObjects(r, build ?? 0);
    }

    private readObjects(r: BinaryReader, build: number): void {
        const count = r.readLong();
        for (let i = 0; i < count; i++) {
            const kind = r.readLong();
            if (kind === MODEL) this.models.push(readModel(r, this.version, build));
            else if (kind === LIGHT) this.lights.push(readPointLight(r));
            else if (kind === SOUND) this.sounds.push(readSound(r, this.version));
            else if (kind === EFFECT) this.effects.push(readEffect(r));
        }
    }

    /** The parts of the world file that the page needs, without the placed models, which are sent separately. */
    compile(): WorldData {
        return { water: this.water, light: this.light, sound: this.sounds, effect: this.effects };
    }
}
