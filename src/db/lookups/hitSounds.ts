/*
 * Finds the sounds of attacks and hits, by the weapon's type or by the job.
 */
import { JOBID } from '../tables/JOBID';
import { JobHitSoundTable } from '../tables/JobHitSoundTable';
import { WeaponAttackWaveNameTable } from '../tables/WeaponAttackWaveNameTable';
import { WeaponHitWaveNameTable } from '../tables/WeaponHitWaveNameTable';
import { getWeaponType } from './weaponTypes';

export function getWeaponSound(weapon: number): readonly string[] | undefined {
    return WeaponAttackWaveNameTable[getWeaponType(weapon, true)];
}

/** One of the sounds that a hit with the weapon makes. */
export function getWeaponHitSound(weapon: number): string | undefined {
    const sounds = WeaponHitWaveNameTable[getWeaponType(weapon, true)];
    // Rounding down keeps the index below the length. A type without sounds, or with an empty
    // list, gives undefined.
    return sounds?.[Math.floor(Math.random() * sounds.length)];
}

export function getJobHitSound(job: number): readonly string[] {
    // Jobs without an entry of their own sound like a novice, so the novice's entry must exist.
    return JobHitSoundTable[job] ?? (JobHitSoundTable[JOBID.NOVICE] as readonly string[]);
}
