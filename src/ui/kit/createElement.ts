/** An element with its classes and, as plain text, its content. */
export function createElement<Tag extends keyof HTMLElementTagNameMap>(
    tag: Tag,
    className: string,
    text = '',
): HTMLElementTagNameMap[Tag] {
    return Object.assign(document.createElement(tag), { className, textContent: text });
}
