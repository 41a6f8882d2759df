import type { AppRelease, ArchiveStatus, PatcherPlugin } from '../../src/platform/PhonePlugins';

const SIZES = { 'main.dpk': 2_953_110_410, 'data.dpk': 3_659_071_141, 'palette.dpk': 33_420_078 };
const TOTAL = Object.values(SIZES).reduce((sum, size) => sum + size);

/** For tests: a phone whose archives and patches are in the state that the fields say. */
export class FakePatcher implements PatcherPlugin {
    archives: 'missing' | 'downloading' | 'verified' = 'verified';
    installed = 2;
    latest = 2;
    repairRequired = false;
    release: AppRelease = {
        version: '0.2.121',
        versionCode: 121,
        installedVersion: '0.2.121',
        installedVersionCode: 121,
        downloadUrl: 'https://www.hearthvale.example/downloads/Hearthvale-Mobile-0.2.121.apk',
    };
    /** The call that fails. */
    refused: keyof PatcherPlugin | undefined;
    /** The arguments of all requests that had one. */
    readonly requests: unknown[] = [];
    tell: (event: { message: string }) => void = () => {};

    async addListener(_event: 'progress', listener: FakePatcher['tell']) {
        this.take('addListener');
        this.tell = listener;
    }

    async status() {
        this.take('status');
        return { installedPatch: { id: this.installed, file: `patch${this.installed}.dpk` } };
    }

    async checkUpdates() {
        this.take('checkUpdates');
        const { installed, latest, repairRequired } = this;
        return {
            installedPatch: { id: installed, file: `patch${installed}.dpk` },
            latestPatch: { id: latest, file: `patch${latest}.dpk` },
            pending: new Array(latest - installed).fill({}),
            repairRequired,
            applied: installed,
            total: latest,
        };
    }

    async applyUpdates(options: { repair: boolean }) {
        this.take('applyUpdates', options);
        this.installed = this.latest;
        if (options.repair) this.repairRequired = false;
        return { message: 'Patches installed', total: this.latest, resources: 40 };
    }

    async verifyAssets() {
        this.take('verifyAssets');
        return { message: 'All files are whole' };
    }

    async archiveDownloadStatus() {
        this.take('archiveDownloadStatus');
        return this.describeArchives();
    }

    async downloadArchives(options: { wifiOnly: boolean }) {
        this.take('downloadArchives', options);
        this.archives = 'downloading';
        return this.describeArchives();
    }

    async cancelArchiveDownloads() {
        this.take('cancelArchiveDownloads');
        this.archives = 'missing';
    }

    async openHearthvaleLink(options: { destination: string }) {
        this.take('openHearthvaleLink', options);
    }

    async checkAppUpdate() {
        this.take('checkAppUpdate');
        return this.release;
    }

    async downloadAppUpdate(options: { version: string; downloadUrl: string }) {
        this.take('downloadAppUpdate', options);
    }

    private take(call: keyof PatcherPlugin, request?: object): void {
        if (call === this.refused) throw new Error(`No ${call}`);
        if (request) this.requests.push(request);
    }

    private describeArchives(): ArchiveStatus {
        const state = this.archives;
        const share = { missing: 0, downloading: 0.5, verified: 1 }[state];
        return {
            archivesReady: state === 'verified',
            busy: state === 'downloading',
            configured: true,
            message: `Archives are ${state}`,
            total: TOTAL,
            available: 20e9,
            downloaded: TOTAL * share,
            files: Object.entries(SIZES).map(([name, total]) => ({ name, state, total, downloaded: total * share })),
        };
    }
}
