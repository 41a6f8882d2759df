import { listen } from '../core/listen';
import { onOutdated } from '../core/loadCode';
import { listConfigFaults } from '../core/state/listConfigFaults';
import { findPhonePlugins } from '../platform/PhonePlugins';
import { BackGuard } from './BackGuard';
import { setStage } from './BuildRecord';
import { enterTrainingGrounds, leaveTrainingGrounds, preloadGame } from './enterTrainingGrounds';
import { getPageElement } from './getPageElement';
import { installPatcherPanel } from './patcher/installPatcherPanel';
import { playOnline, preloadOnline, takePendingPlay } from './playOnline';

/** Layers that lie above the scene. */
const LAYERS = ['launcher', 'loading', 'field-ui', 'game-menu', 'new-version'];
const NOT_SET_UP = 'The game is not set up rightly. Please tell those who run it.';

let isSetUp = true;

function say(text: string): void {
    getPageElement('launcher-status').textContent = text;
}

function takeChosenFiles(): void {
    const files = [...(getPageElement<HTMLInputElement>('archives').files ?? [])];
    globalThis.mobileDpkFiles = files;
    getPageElement('file-status').textContent =
        files.length > 0 ? `Chosen: ${files.map(({ name }) => name).join(', ')}` : 'Using the built-in game files.';
}

/**
 * "Back" never leaves a running game at once. It closes the window on top, or opens the game's own menu. Where there is
 * neither, it shows the button that leads out of the game, or hides it again.
 */
function goBack(): void {
    const menu = getPageElement('game-menu');
    if (menu.hidden && BackGuard.goBackInGame()) return;
    // Over the loading page the button isn't shown, since that page has one of its own.
    menu.hidden = !menu.hidden || !getPageElement('loading').hidden;
}

function enter(startGame: () => Promise<void>): Promise<void> {
    BackGuard.start(goBack);
    return startGame();
}

async function play(): Promise<void> {
    if (isSetUp) await enter(playOnline);
    else say(NOT_SET_UP);
}

function openMenu(): void {
    getPageElement('game-menu').hidden = true;
    window.dispatchEvent(new Event('mobilemenu'));
    // Only the Training Grounds can be left without loading the page again: the online game can start only once on a
    // page.
    if (!leaveTrainingGrounds()) {
        location.reload();
        return;
    }
    BackGuard.stop();
    say('');
    getPageElement('launcher').hidden = false;
    setStage('menu');
}

/** Stops presses on a layer from reaching the map, which listens to the whole page. */
function keepPresses(layer: HTMLElement): void {
    for (const type of ['mousedown', 'touchstart']) {
        listen(layer, type, (event) => event.stopPropagation(), { passive: true });
    }
}

function startPatcher(): void {
    const phone = findPhonePlugins();
    if (!phone?.WoPatcher) {
        listen(getPageElement('patcher'), 'click', () =>
            say('The patcher is part of the phone app. Here, use Choose files to pick your game archives.'),
        );
        return;
    }
    installPatcherPanel(phone.WoPatcher, play);
    keepPresses(getPageElement('patch-panel'));
}

/** Tells the operator at once what is wrong, because the game may silence the console when it starts. */
function checkConfig(): void {
    const faults = listConfigFaults(globalThis.WOConfig, location.protocol === 'https:');
    for (const fault of faults) console.error(fault);
    isSetUp = faults.length === 0;
}

/** Offers a new version of the app. The page never reloads by itself, because the player's choice of files is lost. */
function offerNewVersion(): void {
    getPageElement('new-version').hidden = false;
}

/** Connects the controls of the start page. */
export function startLauncher(): void {
    checkConfig();
    takeChosenFiles();
    listen(getPageElement('archives'), 'change', takeChosenFiles);
    listen(getPageElement('training'), 'click', () => enter(enterTrainingGrounds));
    listen(getPageElement('play'), 'click', play);
    startPatcher();
    for (const button of document.querySelectorAll('.home')) listen(button, 'click', openMenu);
    onOutdated(offerNewVersion);
    listen(getPageElement('load-new-version'), 'click', () => location.reload());
    for (const id of LAYERS) keepPresses(getPageElement(id));
    const menu = getPageElement('game-menu');
    listen(menu, 'click', ({ target }) => {
        if (target === menu) menu.hidden = true;
    });
    listen(window, 'load', preloadGame);
    listen(window, 'load', preloadOnline);
    if (takePendingPlay(say)) void play();
    // If the page was reloaded in the middle of a game, "Back" would still be kept from leaving it.
    else BackGuard.stop();
}
