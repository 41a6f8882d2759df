import { readFileSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { type InlineConfig, type Plugin, type PreviewServer, preview, type ViteDevServer } from 'vite';
import type { PracticeServer } from './PracticeServer';

const SETTINGS = new URL('../../public/config.js', import.meta.url);

type Answer = (request: IncomingMessage, response: ServerResponse, next: () => void) => void;

/** Lets a page's web server answer some addresses in another way. */
export function answerBefore(name: string, answer: Answer): Plugin {
    const use = ({ middlewares }: Pick<ViteDevServer | PreviewServer, 'middlewares'>) => void middlewares.use(answer);
    return { name, configureServer: use, configurePreviewServer: use };
}

/** Puts the practice server's address into the page's settings, and `more` over the others. */
export const leadTo = (findSocketProxy: () => string, more: object = {}): Plugin =>
    answerBefore('practice-settings', (request, response, next) => {
        if (request.url?.split('?')[0] !== '/config.js') return next();
        const socketProxy = JSON.stringify({ socketProxy: findSocketProxy() });
        response.writeHead(200, { 'Content-Type': 'text/javascript', 'Cache-Control': 'no-store' }).end(
            `${readFileSync(SETTINGS, 'utf8')}
            Object.assign(WOConfig, ${JSON.stringify(more)});
            Object.assign(WOConfig.servers[0], ${socketProxy});`,
        );
    });

/** Serves the built app. */
export function serveApp(server: PracticeServer, config: InlineConfig = {}): Promise<PreviewServer> {
    // A page asks its own origin for the game's web addresses, so these are passed on.
    const passOn = answerBefore('practice-server', (...asked) => server.serveWeb(...asked));
    return preview({ ...config, plugins: [passOn, ...(config.plugins ?? [])] });
}
