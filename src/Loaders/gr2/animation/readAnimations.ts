/*
 * Builds plain animation records from the root object of a loaded file. The track groups are read
 * first and put into a map by name; each animation then yields a list of group names, which is
 * resolved through that map. Names, placeholders included, are thus the only link between the two
 * lists, and animations that name the same group share one object.
 */
import type { GR2LoadedFile } from '../container/loadGR2Sections';
import { advance } from '../container/pointers';
import { type GR2Options, limitsOf } from '../gr2Limits';
import { numberOf, placeOf, readElements, readReferenced, readRoot, textOf } from '../objects/followFields';
import type { GR2Field, GR2Fields, GR2Object } from '../objects/readObject';
import { readScalar } from '../objects/readValues';
import { type GR2Curve, readCurve } from './readCurve';

const MAX_REFS = 64;

export interface GR2TransformTrack {
    readonly index: number;
    /** The name of the bone that this track moves. */
    readonly name: string;
    readonly flags: number;
    readonly orientationCurve: GR2Curve | null;
    readonly positionCurve: GR2Curve | null;
    readonly scaleShearCurve: GR2Curve | null;
}

export interface GR2TrackGroup {
    readonly index: number;
    readonly name: string;
    /**
     * The three counts come from the fields themselves, not from the lists below, which are read
     * with a limit. A count can therefore differ from the length of its list.
     */
    readonly vectorTrackCount: number;
    readonly transformTrackCount: number;
    readonly textTrackCount: number;
    readonly accumulationFlags: number;
    readonly loopTranslation: number;
    readonly vectorTrackNames: readonly string[];
    readonly transformTracks: readonly GR2TransformTrack[];
}

export interface GR2Animation {
    readonly index: number;
    readonly name: string;
    /** The animation's length in seconds. */
    readonly duration: number;
    readonly timeStep: number;
    readonly oversampling: number;
    readonly defaultLoopCount: number;
    readonly flags: number;
    readonly trackGroupNames: readonly string[];
    /** The track groups of `trackGroupNames`, without those that the file's own list lacks. */
    readonly trackGroups: readonly GR2TrackGroup[];
}

function readTrack(loaded: GR2LoadedFile, track: GR2Object, index: number): GR2TransformTrack {
    const { ref, fields } = track;
    // A member that the track doesn't have gives null here, without any attempt to read a curve.
    const curveOf = (name: string) => (fields[name] ? readCurve(loaded, placeOf(track, name)) : null);
    // Without a `Flags` field, the flags are taken from 4 bytes after the start of the track, and
    // a failed read gives 0. An empty name counts as missing, so such a track at index 2 is called
    // `TransformTrack_2`.
    return {
        index,
        name: textOf(fields.Name) || `TransformTrack_${index}`,
        flags: readScalar(loaded, fields.Flags ? placeOf(track, 'Flags') : advance(ref, 4), 'int32') ?? 0,
        orientationCurve: curveOf('OrientationCurve'),
        positionCurve: curveOf('PositionCurve'),
        scaleShearCurve: curveOf('ScaleShearCurve'),
    };
}

/**
 * Groups and the animations' references to them must both get their names here. If the
 * placeholders differed, unnamed groups could no longer be found in the map.
 */
const groupName = (fields: GR2Fields, index: number) => textOf(fields.Name) || `TrackGroup_${index}`;

const readTrackGroup = (loaded: GR2LoadedFile, fields: GR2Fields, index: number, maxTracks: number): GR2TrackGroup => ({
    index,
    name: groupName(fields, index),
    vectorTrackCount: fields.VectorTracks?.count ?? 0,
    transformTrackCount: fields.TransformTracks?.count ?? 0,
    textTrackCount: fields.TextTracks?.count ?? 0,
    accumulationFlags: numberOf(fields.AccumulationFlags),
    loopTranslation: numberOf(fields.LoopTranslation),
    vectorTrackNames: readElements(loaded, fields.VectorTracks, maxTracks, MAX_REFS).map(
        (track, i) => textOf(track.fields.Name) || `Track_${i}`,
    ),
    transformTracks: readElements(loaded, fields.TransformTracks, maxTracks, MAX_REFS).map((track, i) =>
        readTrack(loaded, track, i),
    ),
});

/**
 * Without a type for the references, only their number is used: two entries give `TrackGroup_0`
 * and `TrackGroup_1`, the names of unnamed groups at these positions in the root's list. A missing
 * list gives no names.
 */
function readGroupNames(loaded: GR2LoadedFile, list: GR2Field | undefined): string[] {
    if (!list?.reference_type) return list?.element_refs?.map((_, i) => groupName({}, i)) ?? [];
    return readReferenced(loaded, list, MAX_REFS, 0).map(({ fields }, i) => groupName(fields, i));
}

export function readAnimations(loaded: GR2LoadedFile, options: GR2Options = {}): GR2Animation[] {
    const { maxTrackGroups, maxTracksPerGroup, maxAnimations } = limitsOf(options);
    // One limit has to serve both lists of the root, so the larger one is passed.
    const root = readRoot(loaded, Math.max(maxTrackGroups, maxAnimations));
    const groups = readReferenced(loaded, root.TrackGroups, maxTrackGroups, maxTracksPerGroup).map(({ fields }, i) =>
        readTrackGroup(loaded, fields, i, maxTracksPerGroup),
    );
    // When several groups have the same name, the last one replaces the others in the map.
    const groupsByName = new Map(groups.map((group) => [group.name, group]));
    return readReferenced(loaded, root.Animations, maxAnimations, MAX_REFS).map(({ fields }, index) => {
        const trackGroupNames = readGroupNames(loaded, fields.TrackGroups);
        return {
            index,
            name: textOf(fields.Name) || `Animation_${index}`,
            duration: numberOf(fields.Duration),
            timeStep: numberOf(fields.TimeStep),
            oversampling: numberOf(fields.Oversampling),
            defaultLoopCount: numberOf(fields.DefaultLoopCount),
            flags: numberOf(fields.Flags),
            trackGroupNames,
            trackGroups: trackGroupNames.flatMap((name) => groupsByName.get(name) ?? []),
        };
    });
}
