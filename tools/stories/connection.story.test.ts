import { expect } from 'vitest';
import { recovery } from '../practice-server/subjects/presence/recovery';
import { story } from './helper/story';

story('the phone app outlasts a lost connection and a planned restart', async (stage) => {
    const rowan = await stage.play('Rowan', { screen: 'phoneSideways', isPhoneApp: true });
    const { canResume, goDown, restart } = stage.world.use(recovery);
    const notice = rowan.page.locator('#hvl-recovery');
    await expect.poll(() => canResume(rowan.player)).toBe(true);

    const comeUp = goDown();
    rowan.player.connection?.close();
    await notice.getByText('reconnecting').waitFor();
    comeUp();
    await notice.waitFor({ state: 'detached' });
    await rowan.untilOnMap();
    await rowan.walkTo([46, 45]);

    const comeBack = restart();
    await notice.getByText('after server restart').waitFor();
    await rowan.shoot('restart');
    comeBack();
    await notice.waitFor({ state: 'detached' });
    await rowan.untilOnMap();
    await rowan.walkTo([44, 46]);
});
