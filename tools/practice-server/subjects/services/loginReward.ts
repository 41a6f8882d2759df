import { subject } from '../../Subject';
import type { Player } from '../../world/Player';
import { dialogs, type Talk } from '../townsfolk/dialogs';
import { calendar } from './calendar';

async function offerReward(talk: Talk): Promise<void> {
    talk.cutIn('hvl_daily_01', 4);
    await talk.next('^2255aa[Daily Login Rewards]^000000', `Welcome back, ${talk.player.name}.`);
    await talk.menu('Claim', 'Later');
    await talk.close('Your reward waits under Rewards in the menu.');
}

/** The conversation with which the server greets a login until the first claim, where the settings ask for it. */
export const loginReward = subject((world) => {
    if (!world.settings.greetsWithReward) return {};
    const herald = world.spawn({ name: 'Herald', cell: [40, 47], talk: world.use(dialogs).script(offerReward) });
    const ungreeted = new Set<Player>();
    // Players who come back after a lost connection are greeted too.
    world.entered.on((player) => world.use(calendar).calendarOf(player).claimed > 0 || ungreeted.add(player));
    world.ready.on((player) => ungreeted.delete(player) && herald.talk?.(player, herald));
    return {};
});
