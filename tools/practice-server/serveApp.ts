import { type InlineConfig, type PreviewServer, preview } from 'vite';
import type { PracticeServer } from './PracticeServer';

/** Serves the built app. A page asks its own origin for the game's web addresses, so these are passed on. */
export function serveApp(server: PracticeServer, config: InlineConfig = {}): Promise<PreviewServer> {
    const passOn = {
        name: 'practice-server',
        configurePreviewServer({ middlewares }: PreviewServer) {
            middlewares.use((request, response, next) => server.serveWeb(request, response, next));
        },
    };
    return preview({ ...config, plugins: [passOn, ...(config.plugins ?? [])] });
}
