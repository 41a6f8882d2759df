import { getReputeGroupList, getReputeInfo } from '../../db/lookups/contents';
import type { ReputeInfo } from '../../db/state/contentRecords';

export const POINTS_A_LIGHT = 1000;

/** The player's reputation points, by the id of the town or people. */
type ReputeState = ReadonlyMap<number, number>;

function isReputeVisible({ Invisible }: ReputeInfo, points: number): boolean {
    return Invisible === 'VISIBLE_EXIST' ? points !== 0 : Invisible !== 'VISIBLE_FALSE';
}

/** The ids of a group's towns and peoples, which the table holds either as a list or as a map. */
export const listGroupMembers = (groupId: number): number[] =>
    Object.values(getReputeGroupList(groupId) ?? {}).map(Number);

/** The ids of the towns and peoples that the player may see and that pass a test, in ascending order. */
export function listReputes(state: ReputeState, isWanted: (id: number, record: ReputeInfo) => boolean): number[] {
    return Object.entries(getReputeInfo()).flatMap(([key, record]) => {
        const id = Number(key);
        return record && isReputeVisible(record, state.get(id) ?? 0) && isWanted(id, record) ? id : [];
    });
}
