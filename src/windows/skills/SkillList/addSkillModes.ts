import { createButton, createElement } from '../../../ui/kit/createElement';
import type { GUIComponent } from '../../../ui/window/GUIComponent';

/**
 * Adds the controls for the tree and the list. The title bar has one small button for both; on a phone each has its
 * own.
 */
export function addSkillModes(window: GUIComponent): void {
    const toggle = window.query('.titlebar .mini');
    const tree = window.query('.contentbig');
    const isShown = (mode: string) => tree.hidden === (mode === 'List');
    const buttons = ['Tree', 'List'].map((mode) =>
        createButton(mode, () => {
            if (isShown(mode)) return;
            toggle.click();
            toggle.closest('.ui-component-root')?.scrollTo(0, 0);
        }),
    );
    const showMode = () => {
        for (const button of buttons) button.ariaPressed = String(isShown(button.textContent));
    };
    new MutationObserver(showMode).observe(tree, { attributeFilter: ['hidden'] });
    showMode();
    toggle.before(createElement('div', { className: 'hvl-skill-modes', data: { noDrag: '' } }, ...buttons));
    for (const [selector, label] of Object.entries({
        '.footer .apply': 'Apply',
        '.footer .reset': 'Reset allocation',
    })) {
        const button = window.query(selector);
        button.textContent = button.ariaLabel = label;
    }
}
