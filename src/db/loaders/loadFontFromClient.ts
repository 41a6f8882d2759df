/*
 * Reads two font files as data URLs and declares them as one font family for six weights, in a
 * single style element. The element is exchanged only after both files have arrived, so a failure
 * keeps the font that is already installed. Failures end in a warning, and the caller's promise
 * still resolves.
 */
import { Client } from '../../core/files/Client';

const FAMILY = 'SCDream';
const LIGHT_WEIGHTS = [100, 200, 300, 400];
const BOLD_WEIGHTS = [700, 900];

/**
 * The element that is installed now, kept so that the next successful call can remove it.
 */
let style: HTMLStyleElement | undefined;

function loadFont(path: string): Promise<string> {
    console.log(`Loading file "${path}"...`);
    return new Promise((resolve, reject) => {
        const onLoad = (content: ArrayBuffer) => {
            const reader = new FileReader();
            reader.onload = () => resolve(reader.result as string);
            reader.onerror = () => reject(reader.error);
            reader.readAsDataURL(new Blob([content], { type: 'font/opentype' }));
        };
        Client.loadFile(path, onLoad, (error) => reject(new Error(error)));
    });
}

const declareFont = (weight: number, address: string) =>
    `@font-face{font-family:"${FAMILY}";font-style:normal;font-weight:${weight};` +
    `src:url("${address}") format("opentype")}`;

/** Uses the font from the game's files, if there is one. */
export async function loadFontFromClient(folder: string): Promise<void> {
    try {
        const bold = await loadFont(`${folder}SCDream4.otf`);
        const light = await loadFont(`${folder}SCDream6.otf`);
        // From here to `append` nothing is awaited, so even overlapping calls leave just one
        // element behind.
        style?.remove();
        style = document.createElement('style');
        style.textContent = [
            ...LIGHT_WEIGHTS.map((weight) => declareFont(weight, light)),
            ...BOLD_WEIGHTS.map((weight) => declareFont(weight, bold)),
        ].join('\n');
        document.head.append(style);
    } catch {
        console.warn('[loadFontFromClient] - Failed to load client font:', folder);
    }
}
