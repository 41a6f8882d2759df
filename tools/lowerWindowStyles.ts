import { transformSync } from 'esbuild';
import type { Plugin } from 'vite';

/** The oldest web views that can play the game, see `oldestWebView.mjs`. */
export const OLDEST_TARGET = 'chrome109';

/** Rewrites a style sheet for these web views, which don't know nested rules, for example. */
export const lowerStyles = (text: string): string =>
    transformSync(text, { loader: 'css', minify: true, target: OLDEST_TARGET }).code;

/** Does so with the sheets that windows import as text. Vite only does it with those of the page. */
export const lowerWindowStyles: Plugin = {
    name: 'lower-window-styles',
    apply: 'build',
    transform: {
        filter: { id: /\.css\?raw$/ },
        handler(code) {
            const text: string = JSON.parse(code.slice(code.indexOf('"'), code.lastIndexOf('"') + 1));
            return { code: `export default ${JSON.stringify(lowerStyles(text))}`, map: { mappings: '' } };
        },
    },
};
