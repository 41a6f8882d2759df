import { findChromium } from './findChromium.mjs';

/**
 * The features that Playwright itself switches off. Chromium obeys only the last list, so ours has to contain them too.
 */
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
/**
 * Two hidden pages behind the address bar, which are switched off. Loading them with each new page would take as long
 * as the app takes to reach the login window.
 */
const ADDRESS_BAR_PAGES = ['WebUIOmniboxPopup', 'WebUIOmniboxAimPopup'];

/**
 * Options with which tests and benchmarks start Chromium. WebGL 2 is drawn in software, so that pictures are the same
 * on every machine.
 */
export const chromiumOptions = {
    executablePath: findChromium(),
    args: [
        `--disable-features=${[...PLAYWRIGHTS_LIST, ...ADDRESS_BAR_PAGES].join()}`,
        '--use-angle=swiftshader',
        '--enable-unsafe-swiftshader',
        '--ignore-gpu-blocklist',
        // Only WebGL needs the emulated GPU. Composing the page on it would take three times as long as drawing the
        // scene.
        '--disable-gpu-compositing',
        '--autoplay-policy=no-user-gesture-required',
        '--enable-precise-memory-info',
        // Stops features that would use the network.
        '--disable-background-networking',
        '--disable-component-update',
        '--disable-quic',
        '--disable-sync',
    ],
};
