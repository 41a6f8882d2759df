/*
 * Reads objects whose layout is described by types stored in the file itself. readFields walks a
 * type's members and the object's bytes side by side: inline members are read by recursion, and
 * the others go to readContent. References are resolved to places but not followed, so callers
 * decide what to read next. Data that runs past its section shortens the result, whereas nesting
 * that is too deep, a type that contains itself or an exhausted budget throws Gr2ParseError.
 */
import { fits, followPointer, type GR2LoadedFile } from '../container/loadGR2Sections';
import { advance, keyOf, type SectionRef } from '../container/pointers';
import { Gr2ParseError, spendMembers } from './readBudget';
import {
    checkInlineDepth,
    type GR2Member,
    type GR2Type,
    inlineTypeOf,
    memberSize,
    placeText,
    readTypeTree,
    typeSize,
} from './readTypeTree';
import { type GR2Transform, isScalarKind, readScalar, readString, readTransform } from './readValues';

/**
 * Limits the slots that are looked at, so null pointers use it up as well.
 */
const MAX_ARRAY_REFS = 256;
const MAX_COUNT = 64;

/** The content of a member. Which fields are there depends on the member's kind. */
interface FieldContent {
    readonly value?: number | string | GR2Transform;
    /**
     * Null when the pointer leads nowhere.
     */
    readonly target?: SectionRef | null;
    readonly variant_type?: SectionRef | null;
    /**
     * The count as stored in the file, not cut to any limit, so it may exceed the number of
     * element_refs.
     */
    readonly count?: number;
    readonly truncated?: boolean;
    readonly element_refs?: readonly SectionRef[];
    readonly inline?: GR2Fields;
}

export interface GR2Field extends FieldContent {
    readonly type: string;
    /** The member's offset in its section. */
    readonly offset: number;
    /**
     * The type of what the member refers to or contains. For the variant kinds, the type that
     * belongs to the target is in variant_type instead.
     */
    readonly reference_type?: SectionRef;
}

/** The members of an object by name. */
export type GR2Fields = Readonly<Record<string, GR2Field | undefined>>;

/**
 * An object together with the place it was read from, which placeOf needs to locate its members.
 */
export interface GR2Object {
    readonly ref: SectionRef;
    readonly fields: GR2Fields;
}

/** Reads a list of references, without those that lead nowhere. */
function readReferenceArray(
    loaded: GR2LoadedFile,
    target: SectionRef | null,
    count: number,
    limit: number,
): SectionRef[] {
    const refs: SectionRef[] = [];
    if (!target) return refs;
    // The limit applies to slots, not to results: of 300 slots with a limit of 256 and one null
    // among the first 256, 255 references remain. Because nulls are skipped, an index into the
    // result isn't a slot number.
    for (let i = 0; i < Math.min(count, limit); i++) {
        const slot = advance(target, i * loaded.pointerSize);
        if (!fits(loaded, slot, loaded.pointerSize)) break;
        spendMembers(loaded, 1);
        const ref = followPointer(loaded, slot);
        if (ref) refs.push(ref);
    }
    return refs;
}

/**
 * An array head is a 4-byte count directly followed by the pointer, with no padding even when
 * pointers have 8 bytes. Exactly maxArrayRefs elements don't count as truncated; one more does.
 */
function readArrayHead(loaded: GR2LoadedFile, at: SectionRef, maxArrayRefs: number) {
    const count = readScalar(loaded, at, 'uint32') ?? 0;
    return { count, target: followPointer(loaded, advance(at, 4)), truncated: count > maxArrayRefs };
}

function readContent(loaded: GR2LoadedFile, member: GR2Member, at: SectionRef, maxArrayRefs: number): FieldContent {
    const kind = member.memberTypeName;
    const second = advance(at, loaded.pointerSize);
    switch (kind) {
        case 'reference':
        case 'empty_reference':
            return { target: followPointer(loaded, at) };
        case 'string': {
            const target = followPointer(loaded, at);
            return { value: readString(loaded, target), target };
        }
        case 'reference_to_array':
            return readArrayHead(loaded, at, maxArrayRefs);
        case 'array_of_references': {
            const head = readArrayHead(loaded, at, maxArrayRefs);
            return { ...head, element_refs: readReferenceArray(loaded, head.target, head.count, maxArrayRefs) };
        }
        case 'variant_reference':
            return { variant_type: followPointer(loaded, at), target: followPointer(loaded, second) };
        case 'reference_to_variant_array':
            // The type pointer comes first, then the array head. With 8-byte pointers the count is
            // at 8 and the target at 12, which makes the 20 bytes that memberSize gives.
            return { variant_type: followPointer(loaded, at), ...readArrayHead(loaded, second, maxArrayRefs) };
        case 'transform':
            return { value: readTransform(loaded, at) };
        default:
            // Only the first element of a number list is read; the rest can be reached through the
            // field's offset. Kinds that aren't in SCALARS, such as normal_uint8, get a field
            // without a value.
            return isScalarKind(kind) ? { value: readScalar(loaded, at, kind) } : {};
    }
}

/** Reads the members of an object. `path` holds the types that contain this one, outermost first. */
function readFields(
    loaded: GR2LoadedFile,
    members: GR2Type,
    start: SectionRef,
    maxArrayRefs: number,
    path: readonly number[],
): GR2Fields {
    // An object without a prototype, so that a member may be called "__proto__".
    const fields: Record<string, GR2Field> = Object.create(null);
    // The extra 1 makes objects without members cost something too. Otherwise, wide nests of empty
    // types would be free.
    spendMembers(loaded, members.length + 1);
    let at = start;
    for (const member of members) {
        let size = memberSize(member, loaded.pointerSize);
        // Later members have no known place once one doesn't fit, so the rest are left out. An
        // inline member has size 0 here, and its own members are checked in the recursion.
        if (!fits(loaded, at, size)) break;
        let content: FieldContent;
        const inlined = inlineTypeOf(member);
        if (inlined) {
            checkInlineDepth(path.length, at);
            // The path holds only enclosing types, so a type may occur twice side by side. The
            // outermost type isn't in it, so one that contains itself is entered once more before
            // this throws.
            if (path.includes(keyOf(inlined))) {
                const type = `[${inlined.section}, ${inlined.offset}]`;
                throw new Gr2ParseError(`self-referential inline type ${type} ${placeText(at)}`);
            }
            const type = readTypeTree(loaded, inlined);
            content = { inline: readFields(loaded, type, at, maxArrayRefs, [...path, keyOf(inlined)]) };
            // The full size is used even if the inner read stopped early. With the 0 from
            // memberSize, the next member would be read from the same bytes as the inline object.
            size = typeSize(loaded, type);
        } else {
            content = readContent(loaded, member, at, maxArrayRefs);
        }
        const reference = member.referenceType && { reference_type: member.referenceType };
        // A later member with the same name replaces the earlier one.
        fields[member.name] = { type: member.memberTypeName, offset: at.offset, ...reference, ...content };
        at = advance(at, size);
    }
    return fields;
}

/** Reads an object's members, as far as they lie inside the section. */
export const readObject = (
    loaded: GR2LoadedFile,
    members: GR2Type,
    ref: SectionRef,
    { maxArrayRefs = MAX_ARRAY_REFS } = {},
) => readFields(loaded, members, ref, maxArrayRefs, []);

/**
 * Without limits, a count of 100 gives 64 objects, and maxArrayRefs follows maxCount rather than
 * MAX_ARRAY_REFS.
 */
export function readObjectArray(
    loaded: GR2LoadedFile,
    target: SectionRef | null | undefined,
    count: number,
    elementType: SectionRef | null | undefined,
    { maxCount = MAX_COUNT, maxArrayRefs = maxCount }: { maxCount?: number; maxArrayRefs?: number } = {},
): GR2Object[] {
    if (!target || !elementType || count === 0) return [];
    const members = readTypeTree(loaded, elementType);
    const size = typeSize(loaded, members);
    // Objects of size 0 would all lie at the same place, so none are returned.
    if (size === 0) return [];
    // The number of objects isn't reduced at the section's end. Those beyond it just lack the
    // fields that don't fit.
    return Array.from({ length: Math.min(count, maxCount) }, (_, i) => {
        const ref = advance(target, i * size);
        return { ref, fields: readObject(loaded, members, ref, { maxArrayRefs }) };
    });
}
