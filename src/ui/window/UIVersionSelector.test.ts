import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ConfigStore } from '../../core/state/ConfigStore';
import { PACKETVER } from '../../core/state/PACKETVER';
import { GUIComponent } from './GUIComponent';
import { UIManager } from './UIManager';
import { UIVersionSelector } from './UIVersionSelector';

class Bag extends GUIComponent {
    items = 0;
    onUse?(item: number): void;
    count(): string {
        return `${this.name} ${this.items}`;
    }
}

const [early, late, renewal] = ['BagV0', 'BagV1', 'BagV2'].map((name) => UIManager.addComponent(new Bag(name)));

beforeEach(() => {
    vi.spyOn(console, 'log').mockImplementation(() => {});
});

afterEach(() => {
    PACKETVER.value = 0;
    ConfigStore.set('renewal', undefined);
});

const at = (date: number, isRenewal: boolean, descriptor: Parameters<typeof UIVersionSelector.selectUIVersion>[1]) => {
    PACKETVER.value = date;
    ConfigStore.set('renewal', isRenewal);
    return UIVersionSelector.selectUIVersion('Bag', descriptor).name;
};

test('the newest layout for the client date is chosen, and one of a game mode only if it is newer', () => {
    const same = { default: early, common: { 20_100_101: late }, re: { 20_100_101: renewal } };
    const later = { default: early, common: { 20_100_101: late }, re: { 20_100_102: renewal } };
    expect([at(0, true, same), at(20_091_231, true, same), at(20_100_101, true, same)]).toEqual([
        'BagV0',
        'BagV0',
        'BagV1',
    ]);
    expect([at(20_110_101, true, later), at(20_110_101, false, later)]).toEqual(['BagV2', 'BagV1']);
});

test('properties that are set on the public window are also set on the chosen layout', () => {
    const controller = UIVersionSelector.getUIController('Purse', { default: early, common: { 20_100_101: late } });
    const use = vi.fn();
    controller.onUse = use;
    expect(controller.onUse).toBe(use);
    expect(controller.getUI()).toBeUndefined();

    PACKETVER.value = 20_120_101;
    UIVersionSelector.selectAll();
    expect(UIManager.getComponent('Purse')).toBe(late);
    expect(late.onUse).toBe(use);

    controller.items = 3;
    const { count } = controller;
    expect(count()).toBe('BagV1 3');
    controller.selectUIVersionDefault();
    expect([controller.name, early.items]).toEqual(['BagV0', 3]);
});

test('when a window has its own function to choose a layout, that function is called', () => {
    const controller = UIVersionSelector.getUIController('Sack', { default: early });
    const choose = vi.fn(controller.selectUIVersion);
    controller.selectUIVersion = choose;
    UIVersionSelector.selectAll();
    expect(choose).toHaveBeenCalledTimes(1);
    expect(UIVersionSelector.getUIAlias('Sack')).toBe('BagV0');
});
