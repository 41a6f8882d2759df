import { PACKETVER } from '../../../core/state/PACKETVER';

/** Whether the client date in force is this one (a yyyymmdd number) or a later one. */
export const since = (date: number): boolean => PACKETVER.value >= date;
