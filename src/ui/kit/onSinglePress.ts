/**
 * For a button whose press can't be taken back, or after which another button lies in its place: the second tap of a
 * double tap does nothing.
 */
export function onSinglePress(button: HTMLElement, act: () => void): void {
    button.addEventListener('click', ({ detail }) => detail <= 1 && act());
}
