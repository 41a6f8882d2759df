/*
 * Splits the interleaved bytes of a mesh's vertex array into separate lists of positions, normals,
 * texture coordinates and bone weights. The vertex layout isn't fixed: readVertices gets the
 * member list of the array's variant type, and layComponents turns it into byte offsets and a
 * stride. One bounds check and one charge to the budget cover the whole array before any vertex is
 * read. After that every reader works on the same DataView, little-endian, without checks of its
 * own.
 */
import { fits, type GR2LoadedFile } from '../container/loadGR2Sections';
import { viewOf } from '../container/pointers';
import { spendMembers, spendValues } from '../objects/readBudget';
import type { GR2Field } from '../objects/readObject';
import { type GR2Type, kindOf, readTypeTree } from '../objects/readTypeTree';
import { isScalarKind, SCALARS } from '../objects/readValues';

/** The size that an element of a vertex is taken to have when it isn't a number. */
const OTHER_ELEMENT_BYTES = 4;

/**
 * One member of the vertex type. The offset is in bytes from the start of a vertex, while the
 * width counts elements.
 */
export interface VertexComponent {
    readonly name: string;
    readonly offset: number;
    readonly width: number;
    readonly memberType: number;
}

export interface VertexWeight {
    /** An index into the mesh's bone bindings. */
    readonly boneIndex: number;
    /**
     * Not normalised over the vertex: weights that were dropped leave the sum short, and integer
     * kinds are kept as stored.
     */
    readonly weight: number;
}

/** The parts of a mesh's vertices. Each list has an entry for every vertex, or is empty. */
export interface GR2Vertices {
    readonly vertexCount: number;
    readonly vertexStride: number;
    readonly components: readonly VertexComponent[];
    readonly positions: readonly (readonly number[])[];
    readonly normals: readonly (readonly number[])[];
    readonly uvs: readonly (readonly number[])[];
    readonly vertexWeights: readonly (readonly VertexWeight[])[];
}

const elementBytesOf = (memberType: number) => kindOf(memberType).elementBytes ?? OTHER_ELEMENT_BYTES;

/**
 * Places the members one after another without padding, so each offset is the sum of the sizes
 * before it. With three real32, four normal_uint8 and four uint8 elements, the offsets are 0, 12
 * and 16 and the stride is 20.
 */
function layComponents(members: GR2Type) {
    let stride = 0;
    const components = members.map(({ name, arrayWidth: width, memberType }): VertexComponent => {
        const offset = stride;
        stride += width * elementBytesOf(memberType);
        return { name, offset, width, memberType };
    });
    return { components, stride };
}

/**
 * Float weights are capped at 1, and the normal kinds are scaled to 0–1, so a normal_uint8 of 102
 * gives 102 / 255 = 0.4. Plain uint16 and uint8 come back unscaled. Any other kind gives 0, which
 * readWeights drops.
 */
function readWeight(view: DataView, at: number, memberType: number): number {
    switch (kindOf(memberType).name) {
        case 'real32':
            return Math.min(view.getFloat32(at, true), 1);
        case 'normal_uint16':
            return view.getUint16(at, true) / 0xffff;
        case 'normal_uint8':
            return view.getUint8(at) / 0xff;
        case 'uint16':
            return view.getUint16(at, true);
        case 'uint8':
            return view.getUint8(at);
        default:
            return 0;
    }
}

/**
 * Only integer kinds from SCALARS can be an index. The -1 for the rest fails the range test in
 * readWeights, so such a weight is left out instead of being bound to bone 0.
 */
function readBoneIndex(view: DataView, at: number, memberType: number): number {
    const kind = kindOf(memberType).name;
    return isScalarKind(kind) && kind !== 'real32' ? view[SCALARS[kind].getter](at, true) : -1;
}

function readWeights(
    view: DataView,
    start: number,
    weights: VertexComponent,
    indices: VertexComponent,
    bindingCount: number,
): VertexWeight[] {
    const list: VertexWeight[] = [];
    const place = ({ offset, memberType }: VertexComponent, k: number) =>
        start + offset + k * elementBytesOf(memberType);
    // Weights and indices pair up by position, so the narrower component sets the number of pairs.
    // Stored weights 102, 17, 51, 0 with indices 1, 0, 2, 0 and two bindings give bone 1 with 0.4
    // and bone 0 with about 0.067: the third index is out of range and the fourth weight is 0.
    for (let k = 0; k < Math.min(weights.width, indices.width); k++) {
        const weight = readWeight(view, place(weights, k), weights.memberType);
        const boneIndex = readBoneIndex(view, place(indices, k), indices.memberType);
        if (weight > 0 && boneIndex >= 0 && boneIndex < bindingCount) list.push({ boneIndex, weight });
    }
    return list;
}

/** Reads the vertices of a variant array. Undefined when there are none, or when they lie outside their section. */
export function readVertices(
    loaded: GR2LoadedFile,
    field: GR2Field | undefined,
    bindingCount: number,
): GR2Vertices | undefined {
    // A count of 0 ends here too, so a result has at least one vertex.
    if (!field?.variant_type || !field.target || !field.count) return undefined;
    const { target, count } = field;
    const { components, stride } = layComponents(readTypeTree(loaded, field.variant_type));
    // Vertices without any bytes are refused, because any number of them would seem to fit into the section.
    if (stride === 0 || !fits(loaded, target, count * stride)) return undefined;
    // Charged before the lists are built, so that a huge count fails early. Two vertices of 20
    // bytes cost 2 + 40 / 16 = 4.5 members.
    spendMembers(loaded, count);
    spendValues(loaded, count * stride);

    const view = viewOf(loaded.sectionsOriginal[target.section]);
    const mapVertices = <Value>(read: (start: number) => Value) =>
        Array.from({ length: count }, (_, vertex) => read(target.offset + vertex * stride));
    // Takes the first component that matches the name, is real32 and is wide enough; extra
    // elements are ignored. The width test also keeps the reads inside the vertex, which the
    // bounds check relies on.
    const readAttribute = (isNamed: (name: string) => boolean, length: number) => {
        const found = components.find(
            ({ name, width, memberType }) => isNamed(name) && width >= length && kindOf(memberType).name === 'real32',
        );
        if (!found) return [];
        return mapVertices((start) =>
            Array.from({ length }, (_, i) => view.getFloat32(start + found.offset + 4 * i, true)),
        );
    };
    // With duplicate names the last component counts here, unlike in readAttribute, which takes
    // the first.
    const weights = components.findLast(({ name }) => name === 'BoneWeights');
    const indices = components.findLast(({ name }) => name === 'BoneIndices');
    // The weights list is empty without both components or without bindings. Otherwise it has an
    // entry per vertex, which may itself be an empty list.
    return {
        vertexCount: count,
        vertexStride: stride,
        components,
        positions: readAttribute((name) => name === 'Position', 3),
        normals: readAttribute((name) => name === 'Normal', 3),
        uvs: readAttribute((name) => name.startsWith('TextureCoordinates'), 2),
        vertexWeights:
            weights && indices && bindingCount > 0
                ? mapVertices((start) => readWeights(view, start, weights, indices, bindingCount))
                : [],
    };
}
