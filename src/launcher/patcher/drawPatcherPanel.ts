/*
 * Copies the state of a Patcher into the page and changes nothing in the patcher itself. Text,
 * buttons and the panel's visibility are brought up to date on every call, while the archive
 * section is drawn once for each status object. It therefore relies on new archive data coming as
 * a new object: a status changed in place would not be drawn again.
 */
import type { ArchiveFile, ArchiveFileState, ArchiveStatus } from '../../platform/PhonePlugins';
import { getPageElement } from '../getPageElement';
import type { Patcher } from './Patcher';

/**
 * The fallback note of a file, used when the phone sends neither an error nor a message for it.
 */
const STATE_LABELS: Readonly<Record<ArchiveFileState, string>> = {
    verified: 'Verified',
    missing: 'Not downloaded',
    queued: 'Queued',
    downloading: 'Downloading',
    waiting: 'Waiting',
    downloaded: 'Waiting for verification',
    failed: 'Retry needed',
};

/**
 * States of the archives that were already drawn. Drawing one again would overwrite what the start page has written
 * about the files since.
 */
const drawnArchives = new WeakSet<ArchiveStatus>();

/**
 * Counts in decimal gigabytes with two digits: 1,480,000,000 bytes become "1.48 GB", and 4,000,000
 * bytes become "0.00 GB".
 */
const toGigabytes = (bytes: number) => `${(bytes / 1e9).toFixed(2)} GB`;

/** Writes a text only if it has changed, because a screen reader would read it out again. */
function write(id: string, text: string): void {
    const element = getPageElement(id);
    if (element.textContent !== text) element.textContent = text;
}

/**
 * Sets the flag both ways, so passing false enables the buttons again. An id should be in one call
 * per drawing only, as a later call would override an earlier one.
 */
function disable(isDisabled: boolean, ...ids: string[]): void {
    for (const id of ids) getPageElement<HTMLButtonElement>(id).disabled = isDisabled;
}

function createFileRow(file: ArchiveFile, isReady: boolean): HTMLElement {
    const name = document.createElement('strong');
    name.textContent = file.name;
    const state = document.createElement('span');
    // An error goes before a message, and a message before the label. An empty string counts as
    // none, so the next one is used.
    const note = file.error || file.message || STATE_LABELS[file.state];
    state.textContent = isReady ? 'Ready' : `${toGigabytes(file.downloaded)} / ${toGigabytes(file.total)} · ${note}`;
    const row = document.createElement('li');
    row.append(name, state);
    return row;
}

function drawArchives({ archivesReady, busy, message, total, available, downloaded, files }: ArchiveStatus): void {
    const section = getPageElement('patch-setup');
    const status = getPageElement('patch-status');
    section.classList.toggle('archives-ready', archivesReady);
    // The section with the downloads is moved only once. Moving it again would cancel a press on one of its buttons.
    if (!archivesReady && section.nextElementSibling !== status) status.before(section);
    // An empty total is caught first, because 0 / 0 would give NaN. With 1.48 of 2.95 GB
    // downloaded the value is about 0.5.
    Object.assign(getPageElement('base-progress'), { hidden: !busy, value: total > 0 ? downloaded / total : 0 });
    getPageElement('base-files').replaceChildren(...files.map((file) => createFileRow(file, archivesReady)));
    // Ready archives leave nothing to download, so the sizes and the retry text below are skipped.
    if (archivesReady) {
        write('base-size', 'Your saved archives will be used. No extra download needed.');
        write('base-download', 'Game files ready');
        write('file-status', 'Game files saved · loaded automatically at start');
        return;
    }
    write('base-size', `${toGigabytes(total)} total · ${toGigabytes(available)} free on this device`);
    // One failed file is enough to turn the button into a retry.
    write('base-download', files.some(({ state }) => state === 'failed') ? 'Retry downloads' : 'Download game files');
    write('file-status', busy ? message : 'Open Patcher to download game files.');
}

function describeVersions({ installedPatch: installed, latestPatch: latest }: Patcher): string {
    const app = `App v${getPageElement('patch-panel').dataset.appVersion}`;
    // Only undefined means that the phone hasn't answered yet. Null is an answer, and leads to "No
    // game patch installed" below.
    if (installed === undefined) return `${app} · checking installed patch…`;
    return [
        app,
        installed ? `Installed patch #${installed.id}: ${installed.file}` : 'No game patch installed',
        latest ? `Latest available: patch #${latest.id}` : 'Check updates for the latest patch',
    ].join('\n');
}

function drawControls({ isBlocked, isOccupied, isReady, isDownloading, canStart, hasArchives, archives }: Patcher) {
    // A running download blocks these too, including the start page's `play`.
    disable(isBlocked, 'patch-check', 'patch-update', 'patch-verify', 'patch-repair', 'play');
    // These two depend on `isOccupied` alone, so that the player can leave the panel or cancel
    // while archives are downloading.
    disable(isOccupied, 'patch-back', 'base-cancel');
    disable(!canStart, 'patch-start');
    disable(isBlocked || hasArchives, 'base-wifi');
    // `archives` is undefined until the phone has first answered, which also keeps the download
    // disabled.
    disable(isBlocked || hasArchives || !archives?.configured, 'base-download');
    getPageElement('patch-start').classList.toggle('primary', canStart);
    // The highlight passes from updating to START. While an action is still ending after a
    // successful check, neither button has it, because `isReady` is already true and `canStart` is
    // not.
    getPageElement('patch-update').classList.toggle('primary', !isReady);
    getPageElement('base-cancel').hidden = !isDownloading;
}

/** Updates the panel, and the patcher's parts of the start page. */
export function drawPatcherPanel(patcher: Patcher): void {
    const { archives, lines } = patcher;
    if (archives && !drawnArchives.has(archives)) {
        drawnArchives.add(archives);
        drawArchives(archives);
    }
    write('patch-version', describeVersions(patcher));
    write('patch-status', lines.status);
    write('patch-summary', lines.summary);
    write('base-status', lines.archives);
    drawControls(patcher);
    getPageElement('patch-panel').hidden = !patcher.isOpen;
}
