import { expect, test } from 'vitest';
import { useSampleGame } from '../../../tools/testing/useSampleGame';
import { ConfigStore } from '../../core/state/ConfigStore';
import { PACKETVER } from '../../core/state/PACKETVER';
import { PacketRegistry } from '../../network/PacketRegistry';
import { PACKET } from '../../network/packets/PACKET';
import { startHandlerGroups } from './handlerGroups';

const { ZC } = PACKET;

useSampleGame();

test('a second server has its features, though the first had none of them', () => {
    const isHandled = () => [ZC.BANKING_CHECK, ZC.ALL_ACH_LIST].map(({ id }) => Boolean(PacketRegistry[id!]?.callback));
    PACKETVER.value = 20_250_716;
    startHandlerGroups();
    expect(isHandled()).toEqual([false, false]);
    ConfigStore.setServer({ enableBank: true, enableAchievements: true });
    startHandlerGroups();
    expect(isHandled()).toEqual([true, true]);
});
