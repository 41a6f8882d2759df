import { findChromium } from './findChromium.mjs';

/** Chromium takes only the last list of features to switch off, so this one repeats what Playwright's is for. */
const PLAYWRIGHTS_LIST = [
    'AimEnabled',
    'AvoidUnnecessaryBeforeUnloadCheckSync',
    'DestroyProfileOnBrowserClose',
    'HttpsFirstBalancedModeAutoEnable',
    'HttpsUpgrades',
    'LensOverlay',
    'MediaRouter',
    'NetworkTimeServiceQuerying',
    'OptimizationHints',
    'PaintHolding',
    'PreconnectToSearch',
    'ThirdPartyStoragePartitioning',
];
/** Two pages behind the address bar that nobody sees: to each new page they cost as much as its way to the login. */
const ADDRESS_BAR_PAGES = ['WebUIOmniboxPopup', 'WebUIOmniboxAimPopup'];

/** How tests and benchmarks start Chromium: WebGL 2 in software, so that pictures are the same on every machine. */
export const chromiumOptions = {
    executablePath: findChromium(),
    args: [
        `--disable-features=${[...PLAYWRIGHTS_LIST, ...ADDRESS_BAR_PAGES].join()}`,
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
