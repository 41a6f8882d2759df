import { UIButton } from '../elements/UIButton';
import { UIImage } from '../elements/UIImage';
import { UIText } from '../elements/UIText';
import { holdTypedRest } from '../kit/holdTypedRest';
import { keepFocusFromButtons } from '../kit/keepFocusFromButtons';
import { limitTypedBytes } from '../kit/limitTypedBytes';
import { watchTaps } from '../kit/onSinglePress';
import { showTypedField } from '../kit/showTypedField';
import { watchTextFields } from '../kit/watchTextFields';
import { watchLastPresses } from './coverLastPress';
import { watchHeldPresses } from './holdBack';
import { watchPresses } from './layers';
import windowStyles from './windowStyles.css?raw';

const OVERLAY_STYLE = '.win_popup_overlay { position: fixed; inset: 0; }';

function addPageStyle(attribute: string, text: string): void {
    if (document.querySelector(`style[${attribute}]`)) return;
    const style = document.createElement('style');
    style.setAttribute(attribute, '');
    style.textContent = text;
    document.head.append(style);
}

let isStarted = false;

/** Prepares the page for windows: adds their styles and defines their custom elements. Later calls do nothing. */
export function startPageLayer(): void {
    if (isStarted) return;
    isStarted = true;
    watchTaps();
    watchPresses();
    holdTypedRest();
    keepFocusFromButtons();
    watchHeldPresses();
    watchLastPresses();
    watchTextFields();
    limitTypedBytes();
    showTypedField();
    addPageStyle('data-common', windowStyles);
    addPageStyle('data-overlay', OVERLAY_STYLE);
    customElements.define('ui-button', UIButton);
    customElements.define('ui-text', UIText);
    customElements.define('ui-image', UIImage);
}
