import { transformSync } from 'esbuild';
import type { Plugin } from 'vite';

/** The oldest web view in which the start page was tried. The game itself needs a newer one. */
export const START_PAGE_TARGET = 'chrome74';

/** Rewrites the start page's scripts for old web views, so that "Play" can tell their players what is missing. */
export const lowerStartPage: Plugin = {
    name: 'lower-start-page',
    apply: 'build',
    generateBundle(_options, bundle) {
        const lowered = new Set<string>();
        const lower = (fileName: string): void => {
            const chunk = bundle[fileName];
            if (chunk?.type !== 'chunk' || lowered.has(fileName)) return;
            lowered.add(fileName);
            const options = { target: START_PAGE_TARGET, charset: 'utf8', minifyWhitespace: true } as const;
            chunk.code = transformSync(chunk.code, options).code;
            chunk.imports.forEach(lower);
        };
        for (const chunk of Object.values(bundle)) {
            if (chunk.type === 'chunk' && chunk.isEntry && chunk.name === 'index') lower(chunk.fileName);
        }
    },
};
