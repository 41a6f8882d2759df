import { findChromium } from './findChromium.mjs';

/** How tests and benchmarks start Chromium: WebGL 2 in software, so that pictures are the same on every machine. */
export const chromiumOptions = {
    executablePath: findChromium(),
    args: [
        '--use-angle=swiftshader',
        '--enable-unsafe-swiftshader',
        '--ignore-gpu-blocklist',
        // Only WebGL needs the emulated GPU: putting the page together on it costs three times the scene.
        '--disable-gpu-compositing',
        '--autoplay-policy=no-user-gesture-required',
        '--enable-precise-memory-info',
        // These would look for the network.
        '--disable-background-networking',
        '--disable-component-update',
        '--disable-quic',
        '--disable-sync',
    ],
};
