import { createElement } from '../../ui/kit/createElement';
import { makeSwipeSurface } from '../restyle/swipeScroll';

const WITH_OWN_LAYOUT = '.hvl-item-shop, .hvl-rewards-panel, .hvl-battle-pass, .silver-options, .hvl-msg-panel';
const MAX_FOOTER_BUTTONS = 2;

/** Sorts whatever is added to a panel into three parts: the header, a body that scrolls, and the main buttons. */
export function installCompactPanelLayout(panel: HTMLElement): void {
    const header = panel.querySelector('header');
    const body = createElement('div', { className: 'hvl-panel-body' });
    const footer = createElement('footer', { className: 'hvl-panel-footer' });
    makeSwipeSurface(body, { allowButtons: true });

    const arrange = () => {
        if (panel.matches(WITH_OWN_LAYOUT)) return;
        panel.classList.add('hvl-compact-panel');
        const loose = [...panel.children].filter((child) => child !== header && child !== body && child !== footer);
        const group = loose.find((child) => child.matches('.hvl-combat-actions'));
        const buttons = loose.filter((child) => child.matches('button'));
        const actions = group ? [group] : buttons.length <= MAX_FOOTER_BUTTONS ? buttons : [];
        // A text field that is moved loses the focus, so it gets the focus back.
        const focused = panel.querySelector<HTMLElement>(':focus');
        for (const child of loose) {
            if (actions.includes(child)) footer.append(child);
            else if (child.matches('p:empty:not([role])')) child.remove();
            else body.append(child);
        }
        if (!body.parentNode) panel.append(body);
        if (footer.firstChild && panel.lastChild !== footer) panel.append(footer);
        focused?.focus({ preventScroll: true });
        watch.takeRecords();
    };
    const watch = new MutationObserver(arrange);
    watch.observe(panel, { childList: true });
    queueMicrotask(arrange);
}
