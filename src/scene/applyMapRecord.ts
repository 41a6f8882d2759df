import { getMap } from '../db/lookups/maps';
import { BGM } from '../renderer/audio/BGM';
import { mapState } from '../renderer/map/mapState';

const DEFAULT_MUSIC = '01.mp3';
/** The map table stores fog distances as shares of this many world units. */
const FOG_RANGE = 240;

/** Plays the map's music and sets its fog, both from the map table. */
export function applyMapRecord(worldFile: string): void {
    const record = getMap(worldFile);
    BGM.play(record?.mp3 || DEFAULT_MUSIC);
    const { fog } = mapState;
    fog.exist = Boolean(record?.fog);
    if (!record?.fog) return;
    const { near, far, factor, color } = record.fog;
    Object.assign(fog, { near: near * FOG_RANGE, far: far * FOG_RANGE, factor, color });
}
