import { transformSync } from 'esbuild';
import { defineConfig, type Plugin } from 'vite';

/** Rewrites the style sheets that windows import as text for older web views, which don't know nested rules. */
const lowerWindowStyles: Plugin = {
    name: 'lower-window-styles',
    apply: 'build',
    transform: {
        filter: { id: /\.css\?raw$/ },
        handler(code) {
            const text: string = JSON.parse(code.slice(code.indexOf('"'), code.lastIndexOf('"') + 1));
            const lowered = transformSync(text, { loader: 'css', minify: true, target: 'chrome109' });
            return { code: `export default ${JSON.stringify(lowered.code)}`, map: { mappings: '' } };
        },
    },
};

export default defineConfig({
    plugins: [lowerWindowStyles],
    build: {
        target: 'es2023',
        // An operator may keep gigabytes of game files in the output folder.
        emptyOutDir: false,
        chunkSizeWarningLimit: 4096,
        rolldownOptions: { input: { index: 'index.html', touchTest: 'touch-test/index.html' } },
    },
    worker: { format: 'es' },
    // Names the packages that are first found when a page needs them. In development, that page would then reload
    // itself.
    optimizeDeps: { include: ['fflate', 'gl-matrix', 'rijndael-js', 'wasmoon-lua5.1'] },
    preview: { host: 'localhost', port: 4180 },
});
