/*
 * Reads a model file into a tree of nodes, measures it, and turns it into triangles for the places
 * where it stands. `load` picks one of two readers by version; both fill the same fields and hand
 * the raw nodes to `setNodes`, after which the bounding box is computed. `createInstance` needs
 * that box and the main node, so it has to come after loading. Compiling then runs through all
 * nodes and instances, and yields no meshes while there are no instances.
 */
import { mat4, type ReadonlyVec3 } from 'gl-matrix';
import type { BinaryReader } from '../../core/bytes/BinaryReader';
import type { Vector3 } from '../../core/files/ThreadMessages';
import { openFile, skipBytes } from '../openFile';
import { Box } from './Box';
import { type RsmMesh, SHADING } from './NodeMesh';
import type { RsmPositionKey } from './RsmKeyframes';
import { RsmNode } from './RsmNode';
import {
    type RsmNodeData,
    readClassicNode,
    readList,
    readLongString,
    readRsm2Node,
    readShortName,
    readVector,
} from './readRsmNode';

const MAGIC = 'DPSM';
/**
 * Accepted just like the first signature; the version bytes alone choose the layout.
 */
const OTHER_MAGIC = 'DPSX';
const RESERVED_BYTES = 16;

interface RsmVolumeBox {
    size: Vector3;
    pos: Vector3;
    rot: Vector3;
    flag: number;
}

/** The position, size and rotation (in degrees) of a copy of the model on a map. */
interface RsmPlacement {
    readonly position: ReadonlyVec3;
    readonly rotation: ReadonlyVec3;
    readonly scale: ReadonlyVec3;
}

/**
 * The keys of each mesh are indices into `textures`, so the two have to stay together.
 */
interface CompiledRsm {
    readonly meshes: RsmMesh[];
    readonly textures: string[];
}

const toRadians = (degrees: number) => (degrees * Math.PI) / 180;

const readModelKey = (r: BinaryReader): RsmPositionKey => ({
    frame: r.readLong(),
    px: r.readFloat(),
    py: r.readFloat(),
    pz: r.readFloat(),
    Data: r.readFloat(),
});

const readVolumeBox = (r: BinaryReader, version: number): RsmVolumeBox => ({
    size: readVector(r),
    pos: readVector(r),
    rot: readVector(r),
    flag: version >= 1.3 ? r.readLong() : 0,
});

/** A 3D model file in either of its two layouts: a tree of nodes with triangles, textures and key frames. */
export class RsmModel {
    static readonly SHADING = SHADING;
    static readonly Box = Box;
    static readonly Node = RsmNode;

    version = 0;
    animLen = 0;
    shadeType: number = SHADING.NONE;
    /** Opacity from 0 to 1. */
    alpha = 1;
    /**
     * Stays undefined for files before version 2.2, which don't store it.
     */
    frameRatePerSecond?: number;
    textures: string[] = [];
    nodes: RsmNode[] = [];
    /**
     * Set by `load`; a model created without bytes has none until then.
     */
    main_node!: RsmNode;
    posKeyframes: RsmPositionKey[] = [];
    volumebox: RsmVolumeBox[] = [];
    /** One matrix for each place on the map where the model stands. */
    instances: mat4[] = [];
    box = new Box();
    private isAnimated = false;

    constructor(bytes?: ArrayBuffer | Uint8Array) {
        if (bytes) this.load(bytes);
    }

    load(bytes: ArrayBuffer | Uint8Array): void {
        const r = openFile(bytes, 'RSM');
        const magic = r.readBinaryString(4);
        if (magic !== MAGIC && magic !== OTHER_MAGIC) {
            throw new Error(`RSM::load() - Incorrect header "${magic}", must be "${MAGIC}"`);
        }
        const major = r.readChar();
        const minor = r.readChar();
        this.version = major + minor / 10;
        // Only 2.2 and later 2.x files use the second layout. Version 3.0 goes to `loadClassic`,
        // which is why that method also has branches for 2.2 and up.
        if (major === 2 && minor >= 2) this.loadRsm2(r, minor);
        else this.loadClassic(r);
        this.calcBoundingBox();
    }

    private loadClassic(r: BinaryReader): void {
        const { version } = this;
        this.animLen = r.readLong();
        this.shadeType = r.readLong();
        this.alpha = version >= 1.4 ? r.readUChar() / 255 : 1;
        let mainName: string | undefined;
        if (version < 2.2) {
            skipBytes(r, RESERVED_BYTES);
            this.textures = readList(r, readShortName);
            mainName = readShortName(r);
        } else {
            this.frameRatePerSecond = r.readFloat();
            if (version < 2.3) this.textures = readList(r, readLongString);
            // The names aren't kept, but they must be read so that the reader stands at the nodes.
            readList(r, readLongString); // names of the root nodes
        }
        // Nodes that name their textures add to `textures` while they are read, so the list from
        // the file has to be in place first.
        this.setNodes(readList(r, () => readClassicNode(r, version, (name) => this.toTextureIndex(name))));
        // If several nodes share the name, the last one wins. From version 2.2 on `mainName` is
        // undefined, so the first node is taken.
        this.main_node = this.nodes.findLast((node) => node.name === mainName) ?? this.nodes[0];
        if (version < 1.6) this.posKeyframes = readList(r, readModelKey);
        // Some files end before the number of volume boxes.
        if (r.length - r.tell() >= 4) this.volumebox = readList(r, () => readVolumeBox(r, version));
    }

    /** Reads the second layout. The volume boxes at its end are not needed. */
    loadRsm2(r: BinaryReader, minor: number): void {
        this.animLen = r.readLong();
        this.shadeType = r.readLong();
        this.alpha = r.readUChar() / 255;
        this.frameRatePerSecond = r.readFloat();
        const fileTextures = minor <= 2 ? readList(r, readLongString) : [];
        // A copy, because `toTextureIndex` may add to `textures` while `fileTextures` must keep
        // matching the indices in the file.
        this.textures = [...fileTextures];
        const rootNames = readList(r, readLongString);
        const readTexture = () =>
            this.toTextureIndex(minor <= 2 ? (fileTextures[r.readLong()] ?? '') : readLongString(r));
        this.setNodes(readList(r, () => readRsm2Node(r, minor, readTexture)));
        // The order of the root names decides, not that of the nodes; names without a node are
        // passed over.
        const rootName = rootNames.find((name) => this.nodes.some((node) => node.name === name));
        this.main_node = this.nodes.find((node) => node.name === rootName) ?? this.nodes[0];
    }

    private setNodes(nodes: RsmNodeData[]): void {
        // Both loaders fall back on `nodes[0]`, so an empty list has to stop here.
        if (nodes.length === 0) throw new Error('RSM::load() - Model contains no nodes');
        this.nodes = nodes.map(
            (data) => new RsmNode(this, nodes.length === 1 || data.absoluteTransform === true, data),
        );
    }

    /** The place of a texture in `textures`, to which a new name is added. */
    private toTextureIndex(name: string): number {
        // Equal names share one place, so faces that use them end up under the same texture index.
        const index = this.textures.indexOf(name);
        return index < 0 ? this.textures.push(name) - 1 : index;
    }

    calcBoundingBox(): void {
        // Shared by all the calls below, so that a node already measured isn't measured again.
        const done = new Set<RsmNode>();
        this.main_node.calcBoundingBox(mat4.create(), done);
        this.box = new Box();
        for (const node of this.nodes) {
            // A node that ignores its parent's transform isn't measured with its parent, so it is measured here.
            if (node.absoluteTransform && !done.has(node)) node.calcBoundingBox(mat4.create(), done);
            // An unmeasured box runs from Infinity to -Infinity; including those corners would
            // stretch the model's box without limit.
            if (node.box.isEmpty()) continue;
            this.box.include(node.box.max as Vector3);
            this.box.include(node.box.min as Vector3);
        }
        // A model without vertices would otherwise stand infinitely far away.
        if (this.box.isEmpty()) this.box.include([0, 0, 0]);
        this.box.measure();
    }

    /** Places a copy on a map whose ground is `width` × `height` tiles. */
    createInstance({ position, rotation, scale }: RsmPlacement, width: number, height: number): void {
        // Ground tiles are 2 units wide, so `width` and `height` are half the map's extent, and
        // positions count from its middle. Position (1, 2, 3) on 10 × 20 tiles becomes (11, 2,
        // 23).
        const matrix = mat4.fromTranslation(mat4.create(), [position[0] + width, position[1], position[2] + height]);
        // Each step is multiplied on the right, so a vertex meets them in reverse: scale first,
        // then the turns about y, x and z, and the translation last. Another order would tilt
        // models differently.
        mat4.rotateZ(matrix, matrix, toRadians(rotation[2]));
        mat4.rotateX(matrix, matrix, toRadians(rotation[0]));
        mat4.rotateY(matrix, matrix, toRadians(rotation[1]));
        mat4.scale(matrix, matrix, scale);
        // Here too the last line acts first: a vertex is shifted by the box and the main node's
        // offset before it is flipped. This includes version 3.0, though `loadClassic` reads it.
        if (this.version >= 2.2) {
            mat4.scale(matrix, matrix, this.main_node.flip);
            mat4.translate(matrix, matrix, this.main_node.offset);
            mat4.translate(matrix, matrix, [0, this.box.range[1], 0]);
            mat4.translate(matrix, matrix, this.box.offset as Vector3);
        }
        this.instances.push(matrix);
    }

    hasAnimation(): boolean {
        // Only a positive answer is remembered; otherwise the nodes are asked again on the next
        // call.
        this.isAnimated ||= this.nodes.some((node) => node.hasAnimation());
        return this.isAnimated;
    }

    /** Creates the triangles of every node for every instance. */
    compile(): CompiledRsm {
        return this.compileNodes((node, instance) => node.compile(instance));
    }

    compileAtFrame(frame: number): CompiledRsm {
        // A length of 0 is passed on as 1, so nodes never get an empty animation span.
        return this.compileNodes((node, instance) => node.compileAtFrame(instance, frame, this.animLen || 1));
    }

    private compileNodes(compile: (node: RsmNode, instance: mat4) => RsmMesh): CompiledRsm {
        // The meshes are ordered by node, and within a node by instance: with two instances, the
        // second node starts at index 2.
        const meshes = this.nodes.flatMap((node) => this.instances.map((instance) => compile(node, instance)));
        return { meshes, textures: this.textures };
    }
}
