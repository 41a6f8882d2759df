import { PACKETVER } from '../../../core/state/PACKETVER';

/** Whether the current client date is this one (a number yyyymmdd) or later. */
export const since = (date: number): boolean => PACKETVER.value >= date;
