import { createButton, createElement } from '../../../ui/kit/createElement';
import type { GUIComponent } from '../../../ui/window/GUIComponent';

/**
 * Adds the controls for the tree and the list. The title bar has one small button for both; on a phone each has its
 * own.
 */
export function addSkillModes(window: GUIComponent): void {
    const toggle = window.query('.titlebar .mini');
    const buttons = ['Tree', 'List'].map((mode) =>
        createButton(mode, () => {
            const isTreeShown = window.query('.contentbig').getClientRects().length > 0;
            if (isTreeShown === (mode === 'Tree')) return;
            toggle.click();
            toggle.closest('.ui-component-root')?.scrollTo(0, 0);
        }),
    );
    toggle.before(createElement('div', { className: 'hvl-skill-modes', data: { noDrag: '' } }, ...buttons));
    for (const [selector, label] of Object.entries({
        '.footer .apply': 'Apply',
        '.footer .reset': 'Reset allocation',
    })) {
        const button = window.query(selector);
        button.textContent = button.ariaLabel = label;
    }
}
