import { createElement, type ElementOptions } from '../../ui/kit/createElement';

/** A button that moves tokens. It ignores the second tap of a double tap, which may have been meant for another. */
export function createPaymentButton(text: string, action: () => void, options: ElementOptions = {}): HTMLButtonElement {
    const button = createElement('button', { text, ...options });
    button.addEventListener('click', ({ detail }) => detail <= 1 && action());
    return button;
}
