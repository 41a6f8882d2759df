import { defineConfig } from 'vite';

export default defineConfig({
    build: {
        target: 'es2023',
        chunkSizeWarningLimit: 4096,
        rolldownOptions: { input: { index: 'index.html', touchTest: 'touch-test/index.html' } },
    },
    worker: { format: 'es' },
    // Only found on demand: without this the first page that needs one reloads itself in development.
    optimizeDeps: { include: ['fflate', 'gl-matrix', 'rijndael-js', 'wasmoon-lua5.1'] },
    preview: { host: 'localhost', port: 4180 },
});
