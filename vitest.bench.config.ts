import { defineConfig, mergeConfig } from 'vitest/config';
import base from './vitest.config';

const [node, browser] = base.test!.projects as object[];

export default defineConfig({
    test: {
        fileParallelism: false,
        projects: [mergeConfig(node, { test: { include: [] } }), mergeConfig(browser, { test: { include: [] } })],
    },
});
