import { every } from '../../core/every';
import { listen } from '../../core/listen';
import type { PatcherPlugin } from '../../platform/PhonePlugins';
import { BackGuard } from '../BackGuard';
import { getPageElement } from '../getPageElement';
import { drawPatcherPanel } from './drawPatcherPanel';
import { installAppUpdateBox } from './installAppUpdateBox';
import { Patcher } from './Patcher';
import './patcherPanel.css';
import markup from './patcherPanel.html?raw';

const REFRESH_MS = 1000;

interface PatcherPanel {
    /** Whether an action runs or the archives are being downloaded. */
    isBusy(): boolean;
    open(): Promise<void>;
    /** Asks the phone for the state of the archives. */
    refresh(): Promise<void>;
    /** Closes the panel, unless an action or the start is running. */
    close(): void;
}

function wireButtons(patcher: Patcher): void {
    const actions: Readonly<Record<string, () => unknown>> = {
        patcher: () => patcher.open(),
        'patch-browser': () => patcher.openLink('browser'),
        'patch-discord': () => patcher.openLink('discord'),
        'patch-back': () => patcher.close(),
        'patch-check': () => patcher.check(),
        'patch-update': () => patcher.update(false),
        'patch-repair': () => patcher.update(true),
        'patch-verify': () => patcher.verify(),
        'patch-start': () => patcher.start(),
        'base-download': () => patcher.download(getPageElement<HTMLInputElement>('base-wifi').checked),
        'base-cancel': () => patcher.cancelDownloads(),
    };
    for (const [id, action] of Object.entries(actions)) listen(getPageElement(id), 'click', action);
}

/** Lets "Back" press the panel's own button of that name while the panel is open. */
function createBackWatch(patcher: Patcher): () => void {
    let wasOpen = false;
    return () => {
        const { isOpen, isStarting } = patcher;
        if (isOpen && !wasOpen) BackGuard.start(() => getPageElement('patch-back').click());
        // A game that starts from the panel takes "Back" over.
        if (wasOpen && !isOpen && !isStarting) BackGuard.stop();
        wasOpen = isOpen;
    };
}

/** Tells the player about a new version of the app on the start page, but never during the game. */
function announceNewApp(patcher: Patcher): void {
    const isOnMenu = !getPageElement('launcher').hidden && globalThis.mobileBuild?.stage === 'menu';
    if (isOnMenu && !patcher.isOpen && getPageElement('apk-update').dataset.state === 'available') patcher.open();
}

/** Adds the patcher's panel to the start page. */
export function installPatcherPanel(plugin: PatcherPlugin, startGame: () => Promise<void>): PatcherPanel {
    document.body.insertAdjacentHTML('beforeend', markup);
    const { check: checkApp } = installAppUpdateBox(plugin);
    const onChange = () => {
        drawPatcherPanel(patcher);
        watchBack();
    };
    const patcher: Patcher = new Patcher(plugin, { checkApp, startGame, onChange });
    const watchBack = createBackWatch(patcher);
    wireButtons(patcher);
    patcher.followProgress();
    drawPatcherPanel(patcher);
    patcher.refresh();
    checkApp().then(() => announceNewApp(patcher));
    every(REFRESH_MS, () => {
        if (patcher.isDownloading || patcher.isOpen) patcher.refresh();
    });
    listen(document, 'visibilitychange', () => {
        if (!document.hidden) patcher.refresh();
    });
    return {
        isBusy: () => patcher.isWorking || patcher.isDownloading,
        open: () => patcher.open(),
        refresh: () => patcher.refresh(),
        close: () => patcher.close(),
    };
}
