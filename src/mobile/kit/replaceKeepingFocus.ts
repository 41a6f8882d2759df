/** Draws a list anew; the button that takes the place of the focused one gets the focus. */
export function replaceKeepingFocus(list: HTMLElement, ...children: readonly Node[]): void {
    const at = [...list.querySelectorAll('button')].findIndex((button) => button.matches(':focus'));
    list.replaceChildren(...children);
    if (at >= 0) list.querySelectorAll('button')[at]?.focus({ preventScroll: true });
}
