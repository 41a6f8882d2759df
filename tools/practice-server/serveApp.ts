import type { IncomingMessage, ServerResponse } from 'node:http';
import { createServer, type InlineConfig, type Plugin, type PreviewServer, preview, type ViteDevServer } from 'vite';
import type { PracticeServer } from './PracticeServer';

/** A page asks its own origin for the game's web addresses, so these are passed on. */
function passOn(server: PracticeServer): Plugin {
    const pass = ({ middlewares }: Pick<ViteDevServer | PreviewServer, 'middlewares'>) => {
        middlewares.use((request: IncomingMessage, response: ServerResponse, next: () => void) =>
            server.serveWeb(request, response, next),
        );
    };
    return { name: 'practice-server', configureServer: pass, configurePreviewServer: pass };
}

/** Switches the page's console on, which the shipped settings leave off. */
const openConsole: Plugin = {
    name: 'open-console',
    transformIndexHtml: () => [
        { tag: 'script', children: 'if (globalThis.WOConfig) WOConfig.enableConsole = true;', injectTo: 'body' },
    ],
};

/** Serves the built app. */
export function serveApp(server: PracticeServer, config: InlineConfig = {}): Promise<PreviewServer> {
    return preview({ ...config, plugins: [passOn(server), ...(config.plugins ?? [])] });
}

/** Serves the sources, and brings every change to the open pages. */
export async function serveSources(server: PracticeServer): Promise<ViteDevServer> {
    const sources = await createServer({ plugins: [passOn(server), openConsole] });
    return sources.listen();
}
