import { afterEach, expect, test, vi } from 'vitest';
import { Client } from '../../../core/files/Client';
import { loadServerMobileTexts } from './applyMobileTexts';
import { hideButtonTip, showButtonTip } from './buttonTip';
import { MobileUI } from './MobileUI';

afterEach(() => {
    vi.restoreAllMocks();
    MobileUI.remove();
    localStorage.clear();
});

test('a server can replace single texts, which are never read as markup', () => {
    const loadFile = vi.spyOn(Client, 'loadFile').mockReturnValue(undefined);
    MobileUI.prepare();
    const [f1, attack] = ['f1Button', 'attackButton'].map((id) => MobileUI.query(`#${id}`));
    expect([f1.dataset.tip, attack.dataset.tip]).toEqual(['Skill bar hotkey F1', 'Attack the selected target']);
    expect(MobileUI.query('#guideCloseButton').dataset.tip).toBeUndefined();

    loadFile.mockImplementation((_name, onload) => {
        onload?.(new TextEncoder().encode('TIP_attackButton = <i>Schlägt</i> zu') as never);
        return undefined;
    });
    loadServerMobileTexts();
    expect([f1.dataset.tip, attack.dataset.tip]).toEqual(['Skill bar hotkey F1', '<i>Schlägt</i> zu']);
    const rows = [...MobileUI.query('#guideBody').querySelectorAll('.guideRow')].map(({ textContent }) => textContent);
    expect(rows).toHaveLength(15);
    expect(rows.filter((row) => row?.startsWith('⚔️<i>Schlägt</i> zuAttacks'))).toHaveLength(1);
});

test('a tip stays inside the window, above its button where there is room', () => {
    vi.spyOn(Client, 'loadFile').mockReturnValue(undefined);
    MobileUI.append();
    MobileUI.ui?.show();
    const tip = MobileUI.query('#buttonTip');
    const show = (id: string) => {
        const button = MobileUI.query(`#${id}`);
        showButtonTip(button);
        return { tip: tip.getBoundingClientRect(), button: button.getBoundingClientRect() };
    };
    const corner = show('toggleUIButton');
    expect([corner.tip.left, corner.tip.top]).toEqual([8, corner.button.bottom + 8]);
    const edge = show('toggleStatusButton');
    expect([innerWidth - edge.tip.right, edge.button.top - edge.tip.bottom].map(Math.round)).toEqual([8, 8]);
    hideButtonTip();
    expect(getComputedStyle(tip).visibility).toBe('hidden');
});
