/*
 * Reads the type definitions that a file carries and works out how many bytes their members take.
 * A type is a run of 32-byte definitions closed by one of kind END, and readTypeTree returns it as
 * a flat list in which contained types are only references. Whoever needs the contained members
 * resolves them with inlineTypeOf and another call to readTypeTree, as typeSize does here. Results
 * aren't cached between calls, so reading the same type again is charged to the file's budget
 * again.
 */
import { fits, followPointer, type GR2LoadedFile } from '../container/loadGR2Sections';
import { advance, hex, keyOf, readU32InRange, type SectionRef } from '../container/pointers';
import { Gr2ParseError, spendMembers } from './readBudget';
import { readString, TRANSFORM_BYTES } from './readValues';

/**
 * Bounds the recursion both when objects are read and when types are measured.
 */
const MAX_INLINE_DEPTH = 64;
/**
 * A type without an end marker is cut off here without an error.
 */
const MAX_MEMBERS = 512;
/** The size of a member's definition, the same in files with 64-bit pointers. */
const MEMBER_BYTES = 32;
/**
 * Pointers inside definitions have this size whatever the file's pointerSize is, so the field
 * offsets in readMember are constants.
 */
const MEMBER_POINTER_BYTES = 4;
const END = 0;

/**
 * The size of a member is the sum of its pointers, its fixed bytes and its elements. Only the
 * elements are multiplied by the member's width.
 */
interface MemberKind {
    readonly name: string;
    readonly pointers?: number;
    readonly bytes?: number;
    /** The size of one element, for members that are numbers or lists of them. */
    readonly elementBytes?: number;
}

/** The kinds of members by their number in the file. */
const MEMBER_KINDS: readonly MemberKind[] = [
    { name: 'end' },
    { name: 'inline' },
    { name: 'reference', pointers: 1 },
    { name: 'reference_to_array', pointers: 1, bytes: 4 },
    { name: 'array_of_references', pointers: 1, bytes: 4 },
    { name: 'variant_reference', pointers: 2 },
    { name: 'unsupported', pointers: 1 },
    { name: 'reference_to_variant_array', pointers: 2, bytes: 4 },
    { name: 'string', pointers: 1 },
    { name: 'transform', bytes: TRANSFORM_BYTES },
    { name: 'real32', elementBytes: 4 },
    { name: 'int8', elementBytes: 1 },
    { name: 'uint8', elementBytes: 1 },
    { name: 'binormal_int8', elementBytes: 1 },
    { name: 'normal_uint8', elementBytes: 1 },
    { name: 'int16', elementBytes: 2 },
    { name: 'uint16', elementBytes: 2 },
    { name: 'binormal_int16', elementBytes: 2 },
    { name: 'normal_uint16', elementBytes: 2 },
    { name: 'int32', elementBytes: 4 },
    { name: 'uint32', elementBytes: 4 },
    { name: 'real16', elementBytes: 2 },
    { name: 'empty_reference', pointers: 1 },
];

/**
 * The table is indexed by position, so its order must stay as it is. A number beyond its end still
 * gives a kind: 23 becomes "type_23" and takes the space of one pointer, which lets the members
 * after it be read.
 */
export const kindOf = (memberType: number): MemberKind =>
    MEMBER_KINDS[memberType] ?? { name: `type_${memberType}`, pointers: 1 };

export interface GR2Member {
    readonly memberType: number;
    readonly memberTypeName: string;
    readonly name: string;
    readonly referenceType: SectionRef | null;
    /**
     * The number of elements, at least 1, since a stored 0 is read as 1.
     */
    readonly arrayWidth: number;
    readonly extra: readonly number[];
    /** The definition's offset in its section. */
    readonly offset: number;
}

export type GR2Type = readonly GR2Member[];

/**
 * The definition's fields lie 4 bytes apart: kind at 0, name at 4, type at 8, width at 12 and the
 * extra numbers from 16. An unreadable or empty name becomes "member_" with the member's index, so
 * that the field can still be found.
 */
function readMember(loaded: GR2LoadedFile, at: SectionRef, index: number): GR2Member {
    const u32 = (offset: number) =>
        readU32InRange(loaded.sectionsFixed[at.section], at.offset + offset, loaded.file.header.byte_reversed);
    const pointer = (offset: number) => followPointer(loaded, advance(at, offset), MEMBER_POINTER_BYTES);
    return {
        memberType: u32(0),
        memberTypeName: kindOf(u32(0)).name,
        name: readString(loaded, pointer(4)) || `member_${index}`,
        referenceType: pointer(8),
        arrayWidth: u32(12) || 1,
        extra: [16, 20, 24].map(u32),
        offset: at.offset,
    };
}

export function readTypeTree(loaded: GR2LoadedFile, type: SectionRef, { maxMembers = MAX_MEMBERS } = {}): GR2Type {
    const members: GR2Member[] = [];
    // The bounds test comes before each definition is read, so a type that runs into the end of
    // its section keeps the members before that point.
    for (let at = type; members.length < maxMembers && fits(loaded, at, MEMBER_BYTES); at = advance(at, MEMBER_BYTES)) {
        const member = readMember(loaded, at, members.length);
        if (member.memberType === END) break;
        members.push(member);
    }
    spendMembers(loaded, members.length);
    return members;
}

/** The size of a member without the members that it contains. */
export function memberSize({ memberType, arrayWidth }: GR2Member, pointerSize: number): number {
    const { pointers = 0, bytes = 0, elementBytes = 0 } = kindOf(memberType);
    return pointers * pointerSize + bytes + elementBytes * arrayWidth;
}

/**
 * Also null for an inline member whose type pointer leads nowhere; it is then handled as an
 * ordinary member of size 0.
 */
export const inlineTypeOf = (member: GR2Member) => (member.memberTypeName === 'inline' ? member.referenceType : null);

export const placeText = ({ section, offset }: SectionRef) => `at section ${section} offset ${hex(offset)}`;

/**
 * Depths 0 to 63 pass, which allows 64 levels of nesting; the 65th throws.
 */
export function checkInlineDepth(depth: number, at: SectionRef): void {
    if (depth < MAX_INLINE_DEPTH) return;
    throw new Gr2ParseError(`inline nesting exceeds MAX_INLINE_DEPTH (${MAX_INLINE_DEPTH}) ${placeText(at)}`);
}

/** The size of an object with these members, including all that they contain. */
export function typeSize(loaded: GR2LoadedFile, members: GR2Type): number {
    // Remembers each contained type for the length of one call. Without it, types that each
    // contain the next one 20 times would need 20 times more work per level.
    const sizes = new Map<number, number>();
    const measureInline = (type: SectionRef, depth: number): number => {
        const known = sizes.get(keyOf(type));
        if (known !== undefined) return known;
        checkInlineDepth(depth, type);
        // While its own members are measured, a type that contains itself counts as 0.
        sizes.set(keyOf(type), 0);
        const size = measure(readTypeTree(loaded, type), depth + 1);
        sizes.set(keyOf(type), size);
        return size;
    };
    // Adds up the members in order without padding, the same way that readFields advances through
    // an object, so the two must stay in step.
    const measure = (list: GR2Type, depth: number): number =>
        list.reduce((sum, member) => {
            const inlined = inlineTypeOf(member);
            return sum + (inlined ? measureInline(inlined, depth) : memberSize(member, loaded.pointerSize));
        }, 0);
    return measure(members, 0);
}
