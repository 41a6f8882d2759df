/** Replaces a list's children. If a button had the focus, the new button at the same position gets it. */
export function replaceKeepingFocus(list: HTMLElement, ...children: readonly Node[]): void {
    const at = [...list.querySelectorAll('button')].findIndex((button) => button.matches(':focus'));
    list.replaceChildren(...children);
    if (at >= 0) list.querySelectorAll('button')[at]?.focus({ preventScroll: true });
}
