import { type Browser, chromium } from 'playwright';
import type { PreviewServer } from 'vite';
import { chromiumOptions } from '../../chromiumOptions';
import { PracticeServer } from '../../practice-server/PracticeServer';
import { serveApp } from '../../practice-server/serveApp';
import type { PracticeSettings } from '../../practice-server/settings';
import { actAsPhoneApp } from './actAsPhoneApp';
import { paintSeldom } from './paintSeldom';
import { preparePage } from './preparePage';
import { PATIENCE_MS, Visitor } from './Visitor';

export const SCREENS = {
    desktop: { width: 1280, height: 800, hasTouch: false },
    phone: { width: 360, height: 640, hasTouch: true },
    /** A taller phone, on which more of the map is free between the controls. */
    tallPhone: { width: 390, height: 844, hasTouch: true },
    phoneSideways: { width: 640, height: 360, hasTouch: true },
};

/** The scene is drawn in software, so it gets few pixels and few frames. Windows are as sharp as usual. */
const CHEAP_GRAPHICS = { _version: 1.1, quality: 50, fpslimit: 10 };

interface VisitOptions {
    readonly screen?: keyof typeof SCREENS | (typeof SCREENS)['desktop'];
    /** Whether the page runs as in the phone app: over TCP, with the sample game as an archive. */
    readonly isPhoneApp?: boolean;
    /** Settings that replace those of `WOConfig`. */
    readonly config?: object;
    /** Settings that replace those of the graphics preferences. */
    readonly graphics?: Readonly<Record<string, unknown>>;
    /** Initial content of local storage. */
    readonly storage?: Readonly<Record<string, string>>;
    /** For benchmarks: leaves the console off, as in the shipped app, and doesn't watch the page's texts. */
    readonly isTimed?: boolean;
    /** Whether every frame of the scene is painted. Otherwise it is one a second, and each one for a screenshot. */
    readonly isPainted?: boolean;
}

/** The built app, a practice server of its own and a browser. It notes whatever goes wrong on them. */
export class Stage {
    readonly server: PracticeServer;
    readonly visitors: Visitor[] = [];
    private readonly seenFaults = new Set<string>();
    private readonly tolerated: RegExp[] = [];
    private socketProxy = '';
    private app?: PreviewServer;
    private browser?: Browser;

    constructor(settings: Partial<PracticeSettings> = {}) {
        // Requests of rare windows have no answer, which is no fault.
        const report = (line: string) => (line.endsWith('is unknown') ? console.warn(line) : this.seenFaults.add(line));
        this.server = new PracticeServer({ wildlife: false, report, ...settings });
    }

    get world() {
        return this.server.world;
    }

    /** The practice server's own port, where its web addresses have another origin than the app. */
    get serverOrigin(): string {
        return this.socketProxy.replace('ws:', 'http:');
    }

    async open(): Promise<void> {
        const outDir = process.env.STORY_APP;
        if (!outDir) throw new Error('The app has not been built for the stories');
        this.socketProxy = await this.server.listen();
        const preview = { host: '127.0.0.1', port: 0 };
        this.app = await serveApp(this.server, { configFile: false, logLevel: 'error', build: { outDir }, preview });
        this.browser = await chromium.launch(chromiumOptions);
    }

    async close(): Promise<void> {
        await this.browser?.close();
        await this.app?.close();
        await this.server.close();
    }

    /** Opens the start page for a new visitor. */
    async visit(options: VisitOptions = {}): Promise<Visitor> {
        const { screen = 'desktop', isPhoneApp, config, graphics, storage, isTimed, isPainted = isTimed } = options;
        const { hasTouch, ...viewport } = typeof screen === 'string' ? SCREENS[screen] : screen;
        const page = await this.browser!.newPage({ viewport, hasTouch, isMobile: hasTouch });
        const visitor = new Visitor(page, hasTouch);
        this.visitors.push(visitor);
        page.setDefaultTimeout(PATIENCE_MS);
        page.on('pageerror', (error) => this.seenFaults.add(error.stack ?? error.message));
        page.on('console', (message) => {
            if (process.env.STORY_LOG) console.log(`[page] ${message.text()}`);
            if (message.type() === 'error') this.seenFaults.add(`${message.text()} (${message.location().url})`);
        });
        await page.exposeFunction('reportStoryFault', (fault: string) => void this.seenFaults.add(fault));
        // Some test runners wrap functions in calls of `__name`, also those that are sent to the page. So it must exist
        // there.
        await page.addInitScript('globalThis.__name = (named) => named');
        const preferences = { ...CHEAP_GRAPHICS, ...graphics };
        await page.addInitScript(preparePage, {
            checksTexts: !isTimed,
            config: { enableConsole: !isTimed, quality: preferences.quality, ...config },
            serverEntry: {
                packetver: this.world.settings.clientDate,
                ...(isPhoneApp ? { port: this.server.tcpPorts.account } : { socketProxy: this.socketProxy }),
            },
            storage: {
                Graphics: JSON.stringify(preferences),
                MobileUI: JSON.stringify({ _version: 1, guideNeverShow: true }),
                'hvl-4gb-baseline-v1': '1', // keeps these graphics at the first start
                'hvl-mobile-30fps-default': '1', // keeps this frame limit on the first map
                ...storage,
            },
        });
        if (!isPainted) await page.addInitScript(paintSeldom);
        if (isPhoneApp) await actAsPhoneApp(page);
        await page.goto(this.app!.resolvedUrls!.local[0]);
        return visitor;
    }

    /** Brings a new visitor with a character onto the map. */
    async play(name = 'Rowan', options: VisitOptions = {}): Promise<Visitor> {
        const visitor = await this.visit(options);
        await visitor.play(this.world.player(name));
        return visitor;
    }

    /** Accepts faults that a story causes on purpose. */
    tolerate(...faults: RegExp[]): void {
        this.tolerated.push(...faults);
    }

    /** Console errors, unhandled rejections, missing messages and pictures, and faults of the server. */
    async listFaults(): Promise<string[]> {
        for (const { page } of this.visitors) {
            if (!page.isClosed()) await page.evaluate(() => globalThis.storyGame?.reportMissingPictures());
        }
        return [...this.seenFaults].filter((fault) => !this.tolerated.some((known) => known.test(fault)));
    }
}
