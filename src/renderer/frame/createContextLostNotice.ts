/**
 * Builds a dark, centred overlay from plain elements with inline styles, so it needs no style
 * sheet. The element is returned without being attached: the caller puts it on the page and can
 * use it again.
 */
const NOTICE_STYLE = {
    position: 'fixed',
    inset: '0',
    zIndex: '10000',
    display: 'flex',
    flexDirection: 'column',
    alignItems: 'center',
    justifyContent: 'center',
    textAlign: 'center',
    color: 'white',
    background: 'rgba(0, 0, 0, 0.85)',
};

/**
 * The text is set with `textContent`, so it is not parsed as markup.
 */
function createLine(tag: string, text: string, style: Partial<CSSStyleDeclaration> = {}): HTMLElement {
    const line = document.createElement(tag);
    line.textContent = text;
    Object.assign(line.style, style);
    return line;
}

/** A message that covers the window while the graphics context is lost. */
export function createContextLostNotice(): HTMLElement {
    const notice = document.createElement('div');
    Object.assign(notice.style, NOTICE_STYLE);
    notice.append(
        createLine('h1', 'Graphics Context Lost', { color: '#ff6b6b' }),
        createLine('p', 'The browser lost connection to the GPU.'),
        createLine('p', 'Attempting to restore automatically...', { fontSize: '0.8em', opacity: '0.8' }),
    );
    return notice;
}
