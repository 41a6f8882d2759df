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

/** Shows what the character brings along to a map server. */
export function showPlayerFigures(player: Entity): void {
    BasicInfo.update('blvl', player.clevel);
    BasicInfo.update('jlvl', player.joblevel);
    BasicInfo.update('zeny', player.money);
    BasicInfo.update('name', player.display.name);
    BasicInfo.update('job', player._job);
}

/** After the player's own job has changed, which may call for the other layout. */
export function switchBasicInfo(player: Entity): void {
    const before = BasicInfo.getUI();
    chooseBasicInfo(player);
    if (!before || before === BasicInfo.getUI()) {
        BasicInfo.update('job', player._job);
        return;
    }
    // The server tells again only what has changed.
    const { figures, __active: wasShown } = before;
    showPlayerFigures(player);
    BasicInfo.update('jlvl', figures.jlvl);
    for (const kind of ['hp', 'sp', 'bexp', 'jexp', 'weight'] as const) {
        BasicInfo.update(kind, figures[kind].value, figures[kind].max);
    }
    if (player.life.ap_max > -1) BasicInfo.update('ap', Math.max(player.life.ap, 0), player.life.ap_max);
    before.remove();
    if (wasShown) BasicInfo.append();
}
