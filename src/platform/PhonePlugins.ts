/** Something that happened to a connection; received bytes come as base64. */
export interface TcpEvent {
    readonly id: string;
    readonly type: 'data' | 'error' | 'close';
    readonly data?: string;
}

export interface WoTcpPlugin {
    /** Resolves when the listener is in place. */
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
    /** The game archives that the patcher has saved and verified; none before that. */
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
    /** Whether downloads can be started at all. */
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
    /** The list of patches changed, so that what is installed no longer fits it. */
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

/** What the native side of the phone app offers to the page. Every call answers later and may be refused. */
export interface PhonePlugins {
    readonly WoTcp: WoTcpPlugin;
    readonly WoFiles: WoFilesPlugin;
    readonly WoPatcher: PatcherPlugin;
    /** The phone's status and navigation bars, which no page code calls. */
    readonly SystemBars: object;
}

declare global {
    interface Window {
        /** Put on the page by the phone's native side before any script runs; a plain browser has none. */
        readonly phonePlugins?: PhonePlugins;
    }
}

/** The phone's plugins, or undefined where the page doesn't run inside the phone app. */
export const findPhonePlugins = (): PhonePlugins | undefined => window.phonePlugins;
