import { existsSync } from 'node:fs';
import { playwright } from '@vitest/browser-playwright';
import { defineConfig, type TestUserConfig } from 'vitest/config';
import { chromiumOptions } from './tools/chromiumOptions.ts';
import { oldestWebView } from './tools/oldestWebView.mjs';
import { bundleBrowserTests } from './tools/testing/bundleBrowserTests.ts';

const isLongRun = process.env.HARD_USE === 'long';

/** No test waits for this long; it only ends one that hangs. */
const SLOW_MACHINE_MS = 60_000;
const patience = {
    testTimeout: SLOW_MACHINE_MS,
    hookTimeout: SLOW_MACHINE_MS,
    expect: { poll: { timeout: SLOW_MACHINE_MS / 2 } },
};

const stories: TestUserConfig = {
    globalSetup: 'tools/stories/helper/setUpStories.ts',
    testTimeout: isLongRun ? 0 : 5 * SLOW_MACHINE_MS,
    expect: { poll: { timeout: Number(process.env.STORY_PATIENCE_MS ?? SLOW_MACHINE_MS) } },
    // On an overloaded machine, a story may miss a moment that it needs. A real fault makes it fail twice.
    retry: process.env.CI ? 1 : 0,
    // Each story has its own browser and server. So stories run last, and leave some cores to these.
    maxWorkers: '75%',
    sequence: { groupOrder: 1 },
};
/** What is also tested in the oldest web view, where that is installed: the phone's styles, HUD and touches. */
const inOldestWebView = {
    test: {
        ...stories,
        name: 'oldest web view',
        include: ['tools/stories/{styleSheets,phoneHud,fingers}.story.test.ts'],
        env: { CHROMIUM_PATH: oldestWebView },
    },
};

export default defineConfig({
    test: {
        // What a test logs is only seen when it fails. The long runs tell their figures.
        reporters: [isLongRun ? 'default' : 'minimal'],
        silent: isLongRun ? false : 'passed-only',
        projects: [
            {
                test: {
                    name: 'node',
                    ...patience,
                    environment: 'node',
                    include: ['{src,tools}/**/*.test.ts'],
                    exclude: ['**/*.browser.test.ts', '**/*.story.test.ts'],
                },
            },
            { test: { ...stories, name: 'stories', include: ['tools/stories/**/*.story.test.ts'] } },
            ...(existsSync(oldestWebView) ? [inOldestWebView] : []),
            {
                plugins: [bundleBrowserTests()],
                worker: { format: 'es' },
                // The folder in which `takeShot` may write.
                server: { fs: { allow: ['.', process.env.VITE_SHOTS ?? '.'] } },
                optimizeDeps: {
                    include: [
                        'gl-matrix',
                        'fflate',
                        'bson',
                        'gifuct-js',
                        'jpeg-js',
                        'modern-screenshot',
                        'rijndael-js',
                        'wasmoon-lua5.1',
                    ],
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
