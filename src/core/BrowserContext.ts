const OUTDATED = 'Your web browser need to be updated, it does not support';
const WEBGL_HELP = 'https://get.webgl.org/webgl2/';

/** Whether the canvas can give a WebGL 2 context. Nothing is drawn. */
function hasWebGL2(): boolean {
    const canvas = document.createElement('canvas');
    return ['webgl2', 'experimental-webgl2'].some((name) => {
        try {
            const context = canvas.getContext(name, { powerPreference: 'high-performance' });
            // A page may have only a few contexts, so this one is given up at once.
            (context as WebGL2RenderingContext | null)?.getExtension('WEBGL_lose_context')?.loseContext();
            return context !== null;
        } catch (error) {
            console.error(`BrowserContext::checkSupport() - "${name}" failed`, error);
            return false;
        }
    });
}

/** Tests for module workers: a platform that knows them reads the option `type` when it starts a worker. */
function hasModuleWorkers(): boolean {
    let isKindAsked = false;
    const options = {
        get type(): WorkerType {
            isKindAsked = true;
            return 'module';
        },
    };
    try {
        new Worker('data:text/javascript,', options).terminate();
    } catch (error) {
        console.warn('BrowserContext::checkSupport() - The trial worker failed', error);
    }
    return isKindAsked;
}

/** Wraps a slow test, which isn't run again once it has succeeded. */
function testOnce(isMet: () => boolean): () => boolean {
    let isProven = false;
    return () => {
        isProven ||= isMet();
        return isProven;
    };
}

const hasDragAndDrop = () => {
    const element = document.createElement('div');
    return 'draggable' in element || ('ondragstart' in element && 'ondrop' in element);
};
const has2DCanvas = () => document.createElement('canvas').getContext('2d') !== null;
const hasFileApi = () => ['File', 'FileList', 'FileReader'].every((name) => name in globalThis);
const hasFloatViews = () => typeof DataView !== 'undefined' && 'getFloat64' in DataView.prototype;

/** What the game needs of the browser, checked in this order. The messages are markup. */
const REQUIREMENTS: readonly [isMet: () => boolean, message: string][] = [
    [hasDragAndDrop, `${OUTDATED} Drag 'nd Drop features.`],
    [has2DCanvas, `${OUTDATED} &lt;canvas&gt; element.`],
    [() => 'WebGL2RenderingContext' in globalThis, `${OUTDATED} WebGL2 3D graphics.`],
    [
        testOnce(hasWebGL2),
        'Your web browser OR your Graphics Card OR Drivers need to be updated, it does not support WebGL2 3D ' +
            `graphics.<br/>\nFor more informations check <a href="${WEBGL_HELP}" target="_blank">${WEBGL_HELP}</a>`,
    ],
    [testOnce(hasModuleWorkers), `${OUTDATED} Threads (Web Worker API).`],
    [hasFileApi, `${OUTDATED} File API.`],
    [hasFloatViews, `${OUTDATED} File API (DataView).`],
];

/** The browser or app that the page runs in, and whether it can run the game. */
export const BrowserContext = {
    Is: {
        /** Whether another window opened the page. */
        POPUP: Boolean(globalThis.opener),
        /** Whether the page runs inside a frame of another page. */
        FRAME: globalThis.top !== globalThis.self,
    },

    isFullScreen(): boolean {
        return Boolean(document.fullscreenElement);
    },

    requestFullScreen(): void {
        // Some web views have no full screen at all.
        if (!document.fullscreenEnabled || this.isFullScreen()) return;
        document.documentElement.requestFullscreen().catch((error: unknown) => {
            console.warn('[BrowserContext] Full screen was refused', error);
        });
    },

    cancelFullScreen(): void {
        if (this.isFullScreen()) document.exitFullscreen();
    },

    /** Throws a message for the player, as markup, when the browser lacks something that the game needs. */
    checkSupport(): void {
        const missing = REQUIREMENTS.find(([isMet]) => !isMet());
        if (missing) throw missing[1];
    },
};
