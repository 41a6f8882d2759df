/*
 * Looks up sounds for attacks and hits, by weapon type or by the job that is hit.
 */
import { WeaponAttackWaveNameTable } from '../../tables/items/WeaponAttackWaveNameTable';
import { WeaponHitWaveNameTable } from '../../tables/items/WeaponHitWaveNameTable';
import { JOBID } from '../../tables/jobs/JOBID';
import { JobHitSoundTable } from '../../tables/jobs/JobHitSoundTable';
import { getWeaponType } from './weaponTypes';

export function getWeaponSound(weapon: number): readonly string[] | undefined {
    return WeaponAttackWaveNameTable[getWeaponType(weapon, true)];
}

/** A random sound for a hit with this weapon. */
export function getWeaponHitSound(weapon: number): string | undefined {
    const sounds = WeaponHitWaveNameTable[getWeaponType(weapon, true)];
    // With three sounds, a random 0.99 gives 2.97 and so index 2, the last. An empty list gives
    // undefined.
    return sounds?.[Math.floor(Math.random() * sounds.length)];
}

export function getJobHitSound(job: number): readonly string[] {
    // Jobs without sounds of their own share the novice's.
    return JobHitSoundTable[job] ?? (JobHitSoundTable[JOBID.NOVICE] as readonly string[]);
}
