import { hasFeature } from '../../../core/state/features';
import { getJobClass } from '../../../db/lookups/looks/getJobClass';
import type { Entity } from '../../../entities/Entity';
import { BasicInfo } from './BasicInfo';

/** Chooses and builds the layout for the client date and the player's job. */
export function chooseBasicInfo(player: Entity | undefined): void {
    if (hasFeature('basicInfoByJob')) BasicInfo.selectUIVersionWithJob(getJobClass(Number(player?._job ?? 0)));
    else BasicInfo.selectUIVersion();
    BasicInfo.prepare();
}

/** Changes to another layout of the window if the player's new job needs it. */
export function switchBasicInfo(player: Entity): void {
    const before = BasicInfo.getUI();
    chooseBasicInfo(player);
    if (!before?.isShown || before === BasicInfo.getUI()) return;
    before.hide();
    BasicInfo.show();
}
