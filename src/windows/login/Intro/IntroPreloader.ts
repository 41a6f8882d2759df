import styles from './IntroPreloader.css?raw';

const ID = 'wo-preloader';
const TEXT = 'Loading...';
const LETTER_DELAY_S = 0.08;
/** The longest wait for the end of a fade. The browser does not report it for a page that isn't drawn. */
const LONGEST_FADE_MS = 400;

let elements: { readonly overlay: HTMLElement; readonly style: HTMLElement } | undefined;

/** Creates a spinner over letters that move up and down one after another. `IntroPreloader.css` has its look. */
export function createLoadingSign(): HTMLElement {
    const sign = Object.assign(document.createElement('div'), { className: 'wo-loading-sign' });
    [...TEXT].forEach((letter, i) => {
        const span = sign.appendChild(document.createElement('span'));
        span.textContent = letter;
        span.style.animationDelay = `${i * LETTER_DELAY_S}s`;
    });
    return sign;
}

/** Covers the page until the intro screen has its picture and its fonts. */
export const IntroPreloader = {
    add(): void {
        if (document.getElementById(ID)) return;
        const style = Object.assign(document.createElement('style'), { id: `${ID}-style`, textContent: styles });
        const overlay = Object.assign(document.createElement('div'), { id: ID });
        overlay.append(createLoadingSign());
        document.head.append(style);
        document.body.append(overlay);
        elements = { overlay, style };
    },

    remove(): void {
        if (!elements) return;
        const { overlay, style } = elements;
        elements = undefined;
        const removeElements = () => {
            overlay.remove();
            style.remove();
        };
        overlay.style.opacity = '0';
        overlay.addEventListener('transitionend', removeElements);
        setTimeout(removeElements, LONGEST_FADE_MS);
    },
};
