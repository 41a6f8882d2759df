import { defineConfig } from 'vite';

export default defineConfig({
    build: { target: 'es2023', chunkSizeWarningLimit: 4096 },
    worker: { format: 'es' },
    preview: { host: 'localhost', port: 4180 },
});
