import type { LoadDone } from '../../LuaTableSource';
import { LoadedTables } from '../../state/LoadedTables';
import { loadLuaTable } from '../luaLoads';

const globals = {
    InsertCheckAttendanceConfig(_name: unknown, StartDate: number, EndDate: number): number {
        Object.assign(LoadedTables.AttendanceInfo.Config, { StartDate, EndDate });
        return 1;
    },
    InsertCheckAttendanceReward(day: number, item_id: number, quantity: number): number {
        LoadedTables.AttendanceInfo.Rewards[day - 1] = { day, item_id, quantity };
        return 1;
    },
    main: undefined,
};

/** Loads the rewards for playing day after day. */
export function loadAttendanceFile(path: string, _argument: null, done: LoadDone): void {
    const load = { name: 'loadAttendanceFile', path, mountedAs: 'CheckAttendance.lub', isSilent: true };
    loadLuaTable({ ...load, globals, pass: 'main()' }, () => done());
}
