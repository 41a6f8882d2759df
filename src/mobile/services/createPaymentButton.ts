import { createElement, type ElementOptions } from '../../ui/kit/createElement';
import { onSinglePress } from '../../ui/kit/onSinglePress';

/**
 * Creates a button that spends or moves tokens. It ignores the second tap of a double tap, which may have been meant
 * for another button.
 */
export function createPaymentButton(text: string, action: () => void, options: ElementOptions = {}): HTMLButtonElement {
    const button = createElement('button', { text, ...options });
    onSinglePress(button, action);
    return button;
}
