/** An event of a TCP connection: received bytes, which come as base64, an error, or its end. */
export interface TcpEvent {
    readonly id: string;
    readonly type: 'data' | 'error' | 'close';
    readonly data?: string;
}

export interface WoTcpPlugin {
    /** Subscribes to events. Settles when the subscription has started. */
    addListener(event: 'tcp', listener: (event: TcpEvent) => void): Promise<unknown>;
    connect(options: { id: string; host: string; port: number }): Promise<unknown>;
    write(options: { id: string; data: string }): Promise<unknown>;
    close(options: { id: string }): Promise<unknown>;
}

export interface PerformanceState {
    readonly powerSave: boolean;
    readonly charging: boolean;
    /** Charge of the battery, 0 to 1. */
    readonly level: number;
    readonly thermal: number;
}

export interface WoFilesPlugin {
    getPerformanceState(): Promise<PerformanceState>;
    /** True once after the phone had to restart a crashed page. */
    consumeRendererRecovery(): Promise<{ readonly recovered: boolean }>;
    /** The game archives that the patcher has saved and verified; empty before that. */
    getSavedArchives(): Promise<{ readonly files: readonly File[] }>;
    showChatKeyboard(): Promise<unknown>;
    hideChatKeyboard(): Promise<unknown>;
}

export type ArchiveFileState = 'verified' | 'missing' | 'queued' | 'downloading' | 'waiting' | 'downloaded' | 'failed';

export interface ArchiveFile {
    readonly name: string;
    readonly state: ArchiveFileState;
    readonly downloaded: number;
    readonly total: number;
    readonly error?: string;
    readonly message?: string;
}

/** The saved game archives; sizes are in bytes. */
export interface ArchiveStatus {
    readonly archivesReady: boolean;
    readonly busy: boolean;
    /** Whether archives can be downloaded at all. */
    readonly configured: boolean;
    readonly message: string;
    readonly total: number;
    readonly available: number;
    readonly downloaded: number;
    readonly files: readonly ArchiveFile[];
}

export interface Patch {
    readonly id: number;
    readonly file: string;
}

export interface UpdateCheck {
    readonly installedPatch?: Patch | null;
    readonly latestPatch?: Patch | null;
    readonly pending: readonly unknown[];
    /** Whether the list of patches has changed so that the installed ones no longer fit it. */
    readonly repairRequired: boolean;
    readonly applied: number;
    readonly total: number;
}

export interface UpdateResult {
    readonly message: string;
    readonly total: number;
    readonly resources: number;
}

export interface AppRelease {
    readonly version: string;
    readonly versionCode: number;
    readonly installedVersion: string;
    readonly installedVersionCode: number;
    readonly downloadUrl: string;
}

export interface PatcherPlugin {
    addListener(event: 'progress', listener: (event: { readonly message: string }) => void): Promise<unknown>;
    status?(): Promise<{ readonly installedPatch?: Patch | null }>;
    checkUpdates(): Promise<UpdateCheck>;
    applyUpdates(options: { repair: boolean }): Promise<UpdateResult>;
    verifyAssets(): Promise<{ readonly message: string }>;
    archiveDownloadStatus(): Promise<ArchiveStatus>;
    downloadArchives(options: { wifiOnly: boolean }): Promise<ArchiveStatus>;
    cancelArchiveDownloads(): Promise<unknown>;
    openHearthvaleLink(options: { destination: 'browser' | 'discord' }): Promise<unknown>;
    checkAppUpdate?(): Promise<AppRelease>;
    downloadAppUpdate(options: { version: string; downloadUrl: string }): Promise<unknown>;
}

/** The functions that the native side of the phone app offers to the page. Every call answers later and may fail. */
export interface PhonePlugins {
    readonly WoTcp: WoTcpPlugin;
    readonly WoFiles: WoFilesPlugin;
    readonly WoPatcher: PatcherPlugin;
    /** The phone's status and navigation bars. No code of the page uses them. */
    readonly SystemBars: object;
}

declare global {
    interface Window {
        /** The native side sets this before any script runs. In a plain browser it is missing. */
        readonly phonePlugins?: PhonePlugins;
    }
}

/** The phone's plugins, or undefined where the page doesn't run inside the phone app. */
export const findPhonePlugins = (): PhonePlugins | undefined => window.phonePlugins;
