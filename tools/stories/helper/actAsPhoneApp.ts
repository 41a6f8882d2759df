import { once } from 'node:events';
import { connect, type Socket } from 'node:net';
import type { Page } from 'playwright';
import type { PhonePlugins, TcpEvent, WoTcpPlugin } from '../../../src/platform/PhonePlugins';

type NativeTcp = Omit<WoTcpPlugin, 'addListener'>;

declare global {
    function callNativeTcp(call: keyof NativeTcp, options: object): Promise<unknown>;
}

/** Runs on the page, not in the test's own process. */
function installPlugins(): void {
    const phonePlugins: Pick<PhonePlugins, 'WoTcp' | 'WoFiles'> = {
        WoTcp: {
            addListener: async (_, hear) =>
                addEventListener('story-tcp', (event) => hear((event as CustomEvent<TcpEvent>).detail)),
            connect: (options) => callNativeTcp('connect', options),
            write: (options) => callNativeTcp('write', options),
            close: (options) => callNativeTcp('close', options),
        },
        WoFiles: {
            getPerformanceState: async () => ({ powerSave: false, charging: true, level: 1, thermal: 0 }),
            consumeRendererRecovery: async () => ({ recovered: false }),
            getSavedArchives: async () => ({
                files: [new File([await (await fetch('/sample.dpk')).blob()], 'sample.dpk')],
            }),
            showChatKeyboard: async () => {},
            hideChatKeyboard: async () => {},
        },
    };
    Object.assign(window, { phonePlugins });
}

/** Replaces the phone's native side on a page: real TCP sockets, and the sample game as its saved archive. */
export async function actAsPhoneApp(page: Page): Promise<void> {
    const sockets = new Map<string, Socket>();
    let told: Promise<unknown> = Promise.resolve();
    const tell = (event: TcpEvent) => {
        const raise = (detail: TcpEvent) => dispatchEvent(new CustomEvent('story-tcp', { detail }));
        // Events are sent one after the other. A page that has closed gets no more.
        told = told.then(() => page.evaluate(raise, event)).catch(() => sockets.get(event.id)?.destroy());
    };
    const tcp: NativeTcp = {
        async connect({ id, port }) {
            const socket = connect({ host: '127.0.0.1', port, noDelay: true });
            sockets.set(id, socket);
            socket.on('data', (bytes) => tell({ id, type: 'data', data: bytes.toString('base64') }));
            socket.on('error', () => tell({ id, type: 'error' }));
            socket.on('close', () => tell({ id, type: 'close' }));
            await once(socket, 'connect');
        },
        write: async ({ id, data }) => void sockets.get(id)?.write(Buffer.from(data, 'base64')),
        close: async ({ id }) => void sockets.get(id)?.end(),
    };
    await page.exposeFunction('callNativeTcp', (call: keyof NativeTcp, options: never) => tcp[call](options));
    await page.addInitScript(installPlugins);
}
