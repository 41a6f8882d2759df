import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { findChromium } from './tools/findChromium.mjs';

// WebGL 2 in software, so that pictures are the same on every machine; the rest keeps Chromium off the network.
const BROWSER_ARGS = [
    '--use-angle=swiftshader',
    '--enable-unsafe-swiftshader',
    '--ignore-gpu-blocklist',
    '--autoplay-policy=no-user-gesture-required',
    '--disable-background-networking',
    '--disable-component-update',
    '--disable-quic',
    '--disable-sync',
];

/** No test waits for this long; it only ends one that hangs. */
const SLOW_MACHINE_MS = 60_000;

export default defineConfig({
    test: {
        projects: [
            {
                test: {
                    name: 'node',
                    testTimeout: SLOW_MACHINE_MS,
                    hookTimeout: SLOW_MACHINE_MS,
                    expect: { poll: { timeout: SLOW_MACHINE_MS / 2 } },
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
                    testTimeout: SLOW_MACHINE_MS,
                    hookTimeout: SLOW_MACHINE_MS,
                    expect: { poll: { timeout: SLOW_MACHINE_MS / 2 } },
                    include: ['src/**/*.browser.test.ts'],
                    browser: {
                        enabled: true,
                        headless: true,
                        screenshotFailures: false,
                        provider: playwright({
                            launchOptions: { executablePath: findChromium(), args: BROWSER_ARGS },
                        }),
                        instances: [{ browser: 'chromium' }],
                    },
                },
            },
        ],
    },
});
