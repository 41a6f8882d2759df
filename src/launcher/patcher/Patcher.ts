import { errorText } from '../../core/errorText';
import type { ArchiveStatus, Patch, PatcherPlugin, UpdateCheck } from '../../platform/PhonePlugins';

interface PatcherOwner {
    /** Called when something in the panel has to change. */
    onChange(): void;
    /** Looks for a newer app; never fails. */
    checkApp(): Promise<void>;
    startGame(): Promise<void>;
}

const toPatch = (patch: Patch | null | undefined) =>
    patch && Number.isInteger(patch.id) && patch.id > 0 && typeof patch.file === 'string' && patch.file ? patch : null;

function describeCheck({ repairRequired, pending }: UpdateCheck, isReady: boolean): string {
    if (repairRequired) return 'The patch list changed. Choose Repair files.';
    if (pending?.length > 0) return `${pending.length} updates available. Tap Update game.`;
    return isReady ? 'Game files are up to date. Ready to START.' : 'Download game files to get ready to start.';
}

/**
 * Controls the download, update and check of the game's files on the phone, one action at a time. The game can start
 * once all are ready.
 */
export class Patcher {
    isOpen = false;
    isWorking = false;
    isStarting = false;
    /** Whether the last check found nothing to update. */
    isReady = false;
    archives: ArchiveStatus | undefined;
    /** The installed patch; null if there is none, undefined until the phone has answered. */
    installedPatch: Patch | null | undefined;
    latestPatch: Patch | null = null;
    /** Lines of status for the player. */
    readonly lines = { status: 'Ready to check for updates', summary: '', archives: 'Checking game archives…' };

    private readonly plugin: PatcherPlugin;
    private readonly owner: PatcherOwner;
    private refreshing: Promise<void> | undefined;

    constructor(plugin: PatcherPlugin, owner: PatcherOwner) {
        this.plugin = plugin;
        this.owner = owner;
    }

    get isDownloading(): boolean {
        return Boolean(this.archives?.busy);
    }

    get hasArchives(): boolean {
        return Boolean(this.archives?.archivesReady);
    }

    /** Whether an action or the game's start is running. The panel stays open for these, but not for downloads. */
    get isOccupied(): boolean {
        return this.isWorking || this.isStarting;
    }

    get isBlocked(): boolean {
        return this.isOccupied || this.isDownloading;
    }

    get canStart(): boolean {
        return !this.isBlocked && this.hasArchives && this.isReady;
    }

    async followProgress(): Promise<void> {
        await this.report('status', () => this.plugin.addListener('progress', ({ message }) => this.say(message)));
    }

    async open(): Promise<void> {
        this.set({ isOpen: true });
        await this.report('status', () => this.readInstalledPatch());
        await this.refresh();
        await (this.isDownloading ? this.owner.checkApp() : this.check());
    }

    close(): void {
        if (!this.isOccupied) this.set({ isOpen: false });
    }

    async openLink(destination: 'browser' | 'discord'): Promise<void> {
        await this.report('status', () => this.plugin.openHearthvaleLink({ destination }));
    }

    /** Asks the phone for the state of the archives. */
    async refresh(): Promise<void> {
        if (this.isOccupied) return;
        this.refreshing ??= this.readArchives().finally(() => {
            this.refreshing = undefined;
        });
        await this.refreshing;
    }

    check(): Promise<void> {
        return this.act(() => this.checkUpdates());
    }

    update(repair: boolean): Promise<void> {
        return this.act(async () => {
            this.say(repair ? 'Repairing game updates…' : 'Updating game files…');
            const { message, total, resources } = await this.plugin.applyUpdates({ repair });
            this.say(message);
            this.say(`${total} patches installed · ${resources} resources processed`, 'summary');
            await this.checkUpdates();
        });
    }

    verify(): Promise<void> {
        return this.act(async () => {
            this.say('Checking saved files…');
            const { message } = await this.plugin.verifyAssets();
            await this.checkUpdates(false);
            if (this.isReady) this.say(`${message} · Ready to START.`);
        });
    }

    async download(wifiOnly: boolean): Promise<void> {
        if (this.isBlocked) return;
        this.set({ isWorking: true, isReady: false });
        this.say('Preparing game archive downloads…', 'archives');
        await this.report('archives', async () => this.takeArchives(await this.plugin.downloadArchives({ wifiOnly })));
        this.set({ isWorking: false });
    }

    async cancelDownloads(): Promise<void> {
        if (await this.report('archives', () => this.plugin.cancelArchiveDownloads())) await this.refresh();
    }

    /** Checks everything again before the game starts, because the panel may have been open for hours. */
    async start(): Promise<void> {
        if (!this.canStart) return;
        this.set({ isStarting: true, isReady: false });
        const hasWorked = await this.report('status', async () => {
            this.takeArchives(await this.plugin.archiveDownloadStatus());
            if (!this.hasArchives || this.isDownloading) {
                this.say('Finish downloading game files before starting.');
                return;
            }
            await this.checkUpdates();
            if (!this.isReady) return;
            this.set({ isOpen: false });
            await this.owner.startGame();
        });
        // The panel opens again and shows why the game hasn't started.
        if (!hasWorked) this.set({ isReady: false, isOpen: true });
        this.set({ isStarting: false });
    }

    private async act(action: () => Promise<void>): Promise<void> {
        if (this.isBlocked) return;
        this.set({ isWorking: true, isReady: false });
        if (!(await this.report('status', action))) {
            this.set({ isReady: false });
            // Some patches may have been installed before the failure. An error here is only logged, because the player
            // is already told of the first one.
            await this.readInstalledPatch().catch((error) => console.warn('[Patcher]', errorText(error)));
        }
        this.set({ isWorking: false });
    }

    private async checkUpdates(verifies = true): Promise<void> {
        const appCheck = this.owner.checkApp();
        this.set({ isReady: false });
        this.say('Checking for updates…');
        const check = await this.plugin.checkUpdates();
        this.set({
            installedPatch: toPatch(check.installedPatch),
            latestPatch: toPatch(check.latestPatch) ?? this.latestPatch,
        });
        const isCurrent = Array.isArray(check.pending) && check.pending.length === 0 && !check.repairRequired;
        if (isCurrent && this.hasArchives && !this.isDownloading) {
            if (verifies) {
                this.say('Verifying game files…');
                await this.plugin.verifyAssets();
            }
            this.set({ isReady: true });
        }
        this.say(describeCheck(check, this.isReady));
        this.say(`${check.applied} installed · ${check.total} available`, 'summary');
        await appCheck;
    }

    private async readInstalledPatch(): Promise<void> {
        const status = await this.plugin.status?.();
        if (status) this.set({ installedPatch: toPatch(status.installedPatch) });
    }

    private async readArchives(): Promise<void> {
        const hasWorked = await this.report('archives', async () => {
            const archives = await this.plugin.archiveDownloadStatus();
            const haveArrived = this.isDownloading && !archives.busy && archives.archivesReady;
            this.takeArchives(archives);
            if (haveArrived) await this.check();
        });
        if (!hasWorked) this.set({ isReady: false });
    }

    private takeArchives(archives: ArchiveStatus): void {
        const { archivesReady, busy, message } = archives;
        this.set({ archives, isReady: this.isReady && archivesReady && !busy });
        this.say(archivesReady ? 'Game files ready · loaded automatically at start' : message, 'archives');
    }

    /** Runs a step and returns whether it succeeded. If it failed, a line tells why. */
    private async report(line: keyof Patcher['lines'], step: () => Promise<unknown>): Promise<boolean> {
        try {
            await step();
            return true;
        } catch (error) {
            this.say(errorText(error), line);
            return false;
        }
    }

    private say(text: string, line: keyof Patcher['lines'] = 'status'): void {
        this.lines[line] = text;
        this.owner.onChange();
    }

    private set(changes: Partial<Patcher>): void {
        Object.assign(this, changes);
        this.owner.onChange();
    }
}
