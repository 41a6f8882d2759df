import type { GUIComponent } from '../../ui/window/GUIComponent';
import { addSkin } from '../kit/installSheet';
import { addStyle } from './addStyle';
import listStyles from './fallbackWindow.css?raw';
import { hideRootScrollbars } from './hideRootScrollbars';
import { installReferenceLayer } from './installReferenceLayer';
import { keepFallbackWindowInView } from './keepFallbackWindowInView';
import { restyleReferencePanel } from './restyleReferencePanel';
import thumbStyles from './thumbControls.css?raw';

/** Makes a window cover the screen. */
function restyleScreen(root: ShadowRoot, window: GUIComponent): void {
    root.host.toggleAttribute('data-hvl-worldmap', true);
    installReferenceLayer();
    window.onBuilt(() => {
        addStyle(root, window.phoneLook.sheet ?? '').id = 'hvl-worldmap-style';
    });
}

/**
 * Adds a sheet as an adopted one. It overrides the window's own sheets, though these are added later, and already
 * applies when the window first measures itself.
 */
function adoptSheet(root: ShadowRoot, text: string): void {
    if (!text) return;
    const sheet = new CSSStyleSheet();
    sheet.replaceSync(text);
    root.adoptedStyleSheets.push(sheet);
}

/** Fits a window to the phone, as its `phoneLook` says. Runs for every window before its content is built. */
export function restyleWindowRoot(root: ShadowRoot, window: GUIComponent): void {
    const { form, sheet = '', takesItems = false } = window.phoneLook;
    addSkin();
    hideRootScrollbars(root);
    root.host.toggleAttribute('data-hvl-takes-items', takesItems);
    if (form === 'panel') restyleReferencePanel(root, window);
    else if (form === 'screen') restyleScreen(root, window);
    else if (form === 'own' || form === 'hud') adoptSheet(root, sheet);
    else adoptSheet(root, thumbStyles + (form === 'list' ? listStyles : '') + sheet);
    if (form === 'list') keepFallbackWindowInView(root);
    window.onBuilt(() => window.initOnPhone?.());
}
