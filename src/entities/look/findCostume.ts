import { JOBID } from '../../db/tables/jobs/JOBID';
import { MountJobTable } from '../../db/tables/jobs/MountJobTable';
import { RidingJobTable } from '../../db/tables/jobs/RidingJobTable';
import type { Entity } from '../Entity';
import { StateConsts } from './StateConsts';

const { EffectState } = StateConsts;

export const MOUNTED_STATES =
    EffectState.RIDING |
    EffectState.DRAGON1 |
    EffectState.DRAGON2 |
    EffectState.DRAGON3 |
    EffectState.DRAGON4 |
    EffectState.DRAGON5 |
    EffectState.WUGRIDER |
    EffectState.MADOGEAR;

/**
 * Finds the class that is drawn instead of the entity's own: a costume, or the job on a mount. Returns 0 if there is
 * none.
 */
export function findCostume({ _job }: Entity, effectState: number, isRiding: boolean): number {
    if (effectState & EffectState.SUMMER) return JOBID.SUMMER;
    if (effectState & EffectState.XMAS) return JOBID.XMAS;
    if (effectState & EffectState.WEDDING) return JOBID.MARRIED;
    const job = Number(_job);
    const mounted = effectState & MOUNTED_STATES ? MountJobTable[job] : undefined;
    return mounted ?? (isRiding ? RidingJobTable[job] : undefined) ?? 0;
}
