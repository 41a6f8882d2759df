import { defineConfig } from 'vite';
import { lowerStartPage } from './tools/lowerStartPage.ts';
import { lowerWindowStyles, OLDEST_TARGET } from './tools/lowerWindowStyles.ts';

export default defineConfig({
    plugins: [lowerWindowStyles, lowerStartPage],
    build: {
        target: 'es2023',
        cssTarget: [OLDEST_TARGET, 'safari16'],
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
