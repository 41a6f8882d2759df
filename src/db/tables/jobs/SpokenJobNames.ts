import { JOBID } from './JOBID';

/** English names of jobs whose constants differ from them. */
export const SpokenJobNames: Partial<Record<number, string>> = {
    [JOBID.SWORDMAN]: 'swordsman',
    [JOBID.SUPERNOVICE]: 'super novice',
    [JOBID.XMAS]: 'christmas',
    [JOBID.KNIGHT_H]: 'lord knight',
    [JOBID.PRIEST_H]: 'high priest',
    [JOBID.WIZARD_H]: 'high wizard',
    [JOBID.BLACKSMITH_H]: 'white smith',
    [JOBID.HUNTER_H]: 'sniper',
    [JOBID.ASSASSIN_H]: 'assassin cross',
    [JOBID.CRUSADER_H]: 'paladin',
    [JOBID.MONK_H]: 'champion',
    [JOBID.SAGE_H]: 'professor',
    [JOBID.ROGUE_H]: 'stalker',
    [JOBID.ALCHEMIST_H]: 'creator',
    [JOBID.BARD_H]: 'clown',
    [JOBID.DANCER_H]: 'gypsy',
    [JOBID.LINKER]: 'soul linker',
};
