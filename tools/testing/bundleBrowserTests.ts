import { readdirSync, readFileSync } from 'node:fs';
import { join, posix, resolve } from 'node:path';
import { build, type Plugin, type Rolldown } from 'vite';

// Each browser test has its own page, so that tests can't influence each other. Loading well over a thousand modules
// one by one for each page would take longer than the tests, so they are bundled once for a run.

const SUFFIX = '.browser.test.ts';
const BASE = '/browser-tests/';
const TYPES: Record<string, string> = {
    js: 'text/javascript',
    png: 'image/png',
    svg: 'image/svg+xml',
    wasm: 'application/wasm',
};
/** With this header, the browser keeps the files and their compiled code. */
const KEPT = { 'Cache-Control': 'max-age=31536000,immutable' };

/** Puts the style sheets that modules import into the page, as in the app. */
const showStyles: Plugin = {
    name: 'show-styles',
    enforce: 'pre',
    async resolveId(source, importer) {
        if (!source.endsWith('.css')) return;
        const sheet = await this.resolve(source, importer);
        return sheet && `\0shown:${sheet.id}.js`;
    },
    load(id) {
        if (!id.startsWith('\0shown:')) return;
        const sheet = JSON.stringify(`${id.slice('\0shown:'.length, -'.js'.length)}?inline`);
        return `import text from ${sheet};
            const style = document.createElement('style');
            style.textContent = text;
            document.head.append(style);`;
    },
};

async function bundle(root: string): Promise<Map<string, Rolldown.OutputChunk | Rolldown.OutputAsset>> {
    const paths = readdirSync(join(root, 'src'), { recursive: true, encoding: 'utf8' });
    const all = paths.map((path) => `src/${path.replaceAll('\\', '/')}`).filter((path) => path.endsWith(SUFFIX));
    // Tests that were chosen in another way than by their path are served module by module.
    const named = all.filter((path) => process.argv.includes(path));
    const tests = named.length > 0 ? named : all;
    const result = await build({
        configFile: false,
        root,
        base: BASE,
        publicDir: false,
        logLevel: 'error',
        plugins: [showStyles],
        worker: { format: 'es' },
        build: {
            write: false,
            minify: false,
            sourcemap: true,
            target: 'esnext',
            assetsInlineLimit: 0,
            modulePreload: false,
            reportCompressedSize: false,
            rolldownOptions: {
                input: Object.fromEntries(tests.map((path) => [path, path])),
                external: ['vitest', 'vitest/browser'],
                output: {
                    entryFileNames: '[name].js',
                    sourcemapPathTransform: (source, map) => resolve(map, '..', source),
                    // All modules are in one file, but a test runs only those that it imports.
                    strictExecutionOrder: true,
                    codeSplitting: { groups: [{ name: 'game', minShareCount: 2 }] },
                },
            },
        },
    });
    const { output } = result as Rolldown.RolldownOutput;
    return new Map(output.map((file) => [`${BASE}${file.fileName}`, file]));
}

/** Bundles the tests for runs that end. A run that watches the sources serves them one by one. */
export function bundleBrowserTests(): Plugin {
    let root = '';
    let isWatching = false;
    let bundled: ReturnType<typeof bundle> | undefined;
    const find = async (path: string) => {
        bundled ??= bundle(root);
        return (await bundled).get(path);
    };
    return {
        name: 'bundle-browser-tests',
        enforce: 'pre',
        configResolved(config) {
            root = config.root;
            isWatching = config.server.watch !== null;
        },
        resolveId(id, importer) {
            if (id.startsWith(BASE)) return id;
            if (id.startsWith('.') && importer?.startsWith(BASE)) return posix.join(importer, '..', id);
        },
        async load(id) {
            const [path] = id.split('?');
            if (path.startsWith(BASE)) {
                const file = await find(path);
                return file?.type === 'chunk' ? { code: file.code, map: file.map } : undefined;
            }
            // Mocks only work in modules that are served one by one.
            if (isWatching || !path.endsWith(SUFFIX) || readFileSync(path, 'utf8').includes('vi.mock(')) return;
            const bundledPath = `${BASE}${path.slice(root.length + 1)}.js`;
            // If a file can't be bundled, all are served one by one, so that only this file's test fails.
            const isBundled = await find(bundledPath).catch(() => false);
            return isBundled ? `import '${bundledPath}';` : undefined;
        },
        configureServer(server) {
            server.middlewares.use(async (request, response, next) => {
                const [path] = request.url!.split('?');
                if (!path.startsWith(BASE)) return next();
                const file = await find(path);
                if (!file) return next();
                // The server resolves the imports, and keeps the source map for the positions of errors.
                const body = file.type === 'chunk' ? (await server.transformRequest(request.url!))!.code : file.source;
                response.writeHead(200, { ...KEPT, 'Content-Type': TYPES[path.split('.').at(-1)!] }).end(body);
            });
        },
    };
}
