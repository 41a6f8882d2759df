import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { chromiumOptions } from './tools/chromiumOptions';

/** No test waits for this long; it only ends one that hangs. */
const SLOW_MACHINE_MS = 60_000;
const patience = {
    testTimeout: SLOW_MACHINE_MS,
    hookTimeout: SLOW_MACHINE_MS,
    expect: { poll: { timeout: SLOW_MACHINE_MS / 2 } },
};

export default defineConfig({
    test: {
        projects: [
            {
                test: {
                    name: 'node',
                    ...patience,
                    environment: 'node',
                    include: ['{src,tools}/**/*.test.ts'],
                    exclude: ['**/*.browser.test.ts'],
                },
            },
            {
                worker: { format: 'es' },
                optimizeDeps: {
                    include: ['gl-matrix', 'fflate', 'bson', 'gifuct-js', 'modern-screenshot', 'wasmoon-lua5.1'],
                },
                test: {
                    name: 'browser',
                    ...patience,
                    include: ['src/**/*.browser.test.ts'],
                    browser: {
                        enabled: true,
                        headless: true,
                        screenshotFailures: false,
                        provider: playwright({ launchOptions: chromiumOptions }),
                        instances: [{ browser: 'chromium' }],
                    },
                },
            },
        ],
    },
});
