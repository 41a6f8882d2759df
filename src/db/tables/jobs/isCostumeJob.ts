import { JOBID } from './JOBID';

/** Whether a job id means the second outfit of a job. */
export const isCostumeJob = (job: number): boolean =>
    job > JOBID.COSTUME_SECOND_JOB_START && job < JOBID.COSTUME_SECOND_JOB_END;
