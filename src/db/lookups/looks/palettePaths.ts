import { Client } from '../../../core/files/Client';
import { MemoryManager } from '../../../core/files/MemoryManager';
import { GraphicsDevice } from '../../../core/gl/GraphicsDevice';
import { JOBID } from '../../tables/jobs/JOBID';
import { SEX_NAMES } from '../archiveNames';
import { getHeadFile } from './bodyPaths';
import { jobNames } from './jobNames';

const BODY_PALETTES = 'data/palette/\xB8\xF6'; // 몸
const HEAD = '\xB8\xD3\xB8\xAE'; // 머리
const HEAD_PALETTES = `data/palette/${HEAD}/${HEAD}`;
const DORAM_HEAD_PALETTES = `data/palette/\xB5\xB5\xB6\xF7\xC1\xB7/${HEAD}/${HEAD}`; // 도람족

/** Doram jobs whose heads have their own palettes. The other Doram jobs use those of human heads. */
const JOBS_WITH_DORAM_HEAD_PALETTES: readonly number[] = [JOBID.DO_SUMMONER, JOBID.DO_SUMMONER_B];

/** A test whether mounted jobs have palettes. Its result is outdated once the game's files have changed. */
interface Probe {
    isStale: boolean;
}

const mountPalettes = { exist: undefined as boolean | undefined, probe: undefined as Probe | undefined };

/** The path of a palette file, with its extension; null for a job without palettes. */
export function getBodyPalPath(job: number, palette: number, sex: number): string | null {
    const name = jobNames.getPalette(job);
    if (job === JOBID.NOVICE || !name) return null;
    const end = name.startsWith('costume_1/') ? '_1' : '';
    return `${BODY_PALETTES}/${name}_${SEX_NAMES[sex]}_${palette}${end}.pal`;
}

export function getHeadPalPath(hair: number, palette: number, job: number, sex: number): string {
    const isDoramHead = JOBS_WITH_DORAM_HEAD_PALETTES.includes(job);
    const start = isDoramHead ? DORAM_HEAD_PALETTES : HEAD_PALETTES;
    return `${start}${getHeadFile(hair, sex, isDoramHead)}_${SEX_NAMES[sex]}_${palette}.pal`;
}

const getProbeFile = () => getBodyPalPath(JOBID.PIG_CREATOR, 1, 0) as string;

/**
 * Whether the game's files have palettes for mounted jobs. Undefined while this isn't known; then `onDecided` is called
 * when it is, and the caller must ask again.
 */
export function hasMountPalettes(onDecided?: () => void): boolean | undefined {
    if (mountPalettes.exist !== undefined) return mountPalettes.exist;
    mountPalettes.probe ??= { isStale: false };
    const { probe } = mountPalettes;
    const decide = (exist: boolean) => {
        if (mountPalettes.probe === probe) {
            mountPalettes.probe = undefined;
            if (probe.isStale) MemoryManager.remove(GraphicsDevice.gl, getProbeFile());
            else mountPalettes.exist = exist;
        }
        onDecided?.();
    };
    const onError = () => {
        decide(false);
        if (probe.isStale) return;
        // If the file arrives after all, it was never missing: only the connection had failed.
        Client.loadFile(getProbeFile(), () => {
            mountPalettes.exist = true;
            onDecided?.();
        });
    };
    Client.loadFile(getProbeFile(), () => decide(true), onError);
    return mountPalettes.exist;
}

/** Forgets whether mounted jobs have palettes, because the game's files may have changed. */
export function forgetMountPalettes(): void {
    if (mountPalettes.probe) mountPalettes.probe.isStale = true;
    else if (mountPalettes.exist !== undefined) MemoryManager.remove(GraphicsDevice.gl, getProbeFile());
    mountPalettes.exist = undefined;
}
