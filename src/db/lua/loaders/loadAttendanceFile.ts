/*
 * Stores the attendance period and rewards, which the file's main function hands over through the
 * two Insert functions.
 */
import { LoadedTables } from '../../state/LoadedTables';
import { loadLuaTable } from '../luaLoads';

const globals = {
    InsertCheckAttendanceConfig(_name: unknown, StartDate: number, EndDate: number): number {
        Object.assign(LoadedTables.AttendanceInfo.Config, { StartDate, EndDate });
        return 1;
    },
    // Days count from 1, so day 1 goes to index 0. A repeated day replaces the earlier reward.
    InsertCheckAttendanceReward(day: number, item_id: number, quantity: number): number {
        LoadedTables.AttendanceInfo.Rewards[day - 1] = { day, item_id, quantity };
        return 1;
    },
    main: undefined,
};

/** Loads the rewards for playing day after day. */
export async function loadAttendanceFile(path: string): Promise<void> {
    const load = { name: 'loadAttendanceFile', path, mountedAs: 'CheckAttendance.lub', isSilent: true };
    await loadLuaTable({ ...load, globals, pass: 'main()' });
}
