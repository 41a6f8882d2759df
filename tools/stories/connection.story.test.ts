import { deflateSync } from 'node:zlib';
import { expect } from 'vitest';
import { packet } from '../practice-server/PacketWriter';
import { recovery } from '../practice-server/subjects/presence/recovery';
import { story } from './helper/story';

const ANSWERED_RIGHTLY = 2;

story('the phone app outlasts a lost connection and a planned restart', async (stage) => {
    const rowan = await stage.play('Rowan', { screen: 'phoneSideways', isPhoneApp: true });
    const { canResume, goDown, restart } = stage.world.use(recovery);
    const notice = rowan.page.locator('#hvl-recovery');
    await expect.poll(() => canResume(rowan.player)).toBe(true);

    // A captcha that is under way must be there to answer when the connection is back.
    const picture = deflateSync(Buffer.from('BM'));
    rowan.player.send(packet(0x0a58, 8).u16(picture.length).u32(1), packet(0x0a59, -1).u32(1).bytes(picture));
    await rowan.page.locator('#CaptchaAnswer').waitFor();

    const comeUp = goDown();
    rowan.player.connection?.close();
    await notice.getByText('reconnecting').waitFor();
    comeUp();
    await notice.waitFor({ state: 'detached' });
    await rowan.untilOnMap();
    await rowan.page.locator('#CaptchaAnswer').waitFor();
    rowan.player.send(packet(0x0a5d, 6).i32(ANSWERED_RIGHTLY));
    await rowan.press('#WinMSG .btn');
    await rowan.page.locator('#CaptchaAnswer').waitFor({ state: 'detached' });
    await rowan.walkTo([46, 45]);

    const comeBack = restart();
    await notice.getByText('after server restart').waitFor();
    await rowan.shoot('restart');
    comeBack();
    await notice.waitFor({ state: 'detached' });
    await rowan.untilOnMap();
    await rowan.walkTo([44, 46]);
});
