/*
 * Tells the player whether a newer app package is published, and hands its download to the phone.
 * An answer from the plugin is validated first, then its version code is compared with the
 * installed one; a failure on the way becomes text in the box. The check and the button share
 * `offered`, which is set only for a newer release and cleared whenever the box shows another
 * state, so a click during a new check downloads nothing.
 */
import { errorText } from '../../core/errorText';
import { listen } from '../../core/listen';
import { readWOConfig } from '../../core/state/readWOConfig';
import type { AppRelease, PatcherPlugin } from '../../platform/PhonePlugins';
import { getPageElement } from '../getPageElement';

/**
 * Used when the configuration names no `appDownloadHost`.
 */
const DEFAULT_DOWNLOAD_HOST = 'www.hearthvale.example';
const VERSION = /^\d{1,5}\.\d{1,5}\.\d{1,5}$/;

/**
 * Refuses fractions such as 1.5, zero, negative numbers, NaN and values that aren't numbers, so
 * that the comparison of codes has a clear result.
 */
const isVersionCode = (code: number) => Number.isSafeInteger(code) && code >= 1;

/**
 * Checks an answer about a new version. The player is only ever sent to one fixed address, whatever the answer says.
 */
function checkRelease(release: AppRelease | undefined): AppRelease {
    // A missing release already fails the first condition, which keeps the later ones from reading
    // its fields.
    const isValid =
        typeof release?.version === 'string' &&
        VERSION.test(release.version) &&
        typeof release.installedVersion === 'string' &&
        isVersionCode(release.versionCode) &&
        isVersionCode(release.installedVersionCode);
    if (!isValid) throw new Error('Invalid app release information');
    const host = readWOConfig().appDownloadHost ?? DEFAULT_DOWNLOAD_HOST;
    // The whole address has to match, including the version: one extra letter at the end is enough
    // to refuse it.
    if (release.downloadUrl !== `https://${host}/downloads/Hearthvale-Mobile-${release.version}.apk`) {
        throw new Error('Invalid app download link');
    }
    return release;
}

class AppUpdateBox {
    private readonly plugin: PatcherPlugin;
    private readonly box = getPageElement('apk-update');
    private readonly status = getPageElement('apk-update-status');
    private readonly button = getPageElement<HTMLButtonElement>('apk-download');
    private checking: Promise<void> | undefined;
    private offered: AppRelease | undefined;
    private isDownloading = false;

    constructor(plugin: PatcherPlugin) {
        this.plugin = plugin;
        listen(this.button, 'click', () => this.download());
    }

    /**
     * An arrow function keeps `this` when the method is handed on by itself.
     */
    readonly check = (): Promise<void> => {
        // Calls made during a check share its promise. It is cleared at the end, so the next call
        // asks the phone again.
        this.checking ??= this.ask().finally(() => {
            this.checking = undefined;
        });
        return this.checking;
    };

    private async ask(): Promise<void> {
        // Comes before the request, so an earlier offer is withdrawn while the answer is awaited.
        this.show('checking', 'Checking app version…', 'Checking the latest Android APK.');
        try {
            this.showRelease(checkRelease(await this.plugin.checkAppUpdate?.()));
        } catch (error) {
            this.show(
                'error',
                'Could not check for APK updates',
                `${errorText(error)}. Tap Check updates to try again.`,
            );
        }
    }

    private showRelease(release: AppRelease): void {
        const { version, installedVersion } = release;
        const installed = `Installed: v${installedVersion}`;
        // The codes decide, not the version names: with code 121 installed, a release "0.3.0" with
        // code 121 counts as up to date.
        if (release.versionCode <= release.installedVersionCode) {
            this.show('current', 'Your APK is up to date', `${installed} · Latest published: v${version}`);
            return;
        }
        const advice = 'Install the APK over your existing app to keep your game files.';
        this.show('available', `New APK available: v${version}`, `${installed} · Latest: v${version}. ${advice}`);
        // Has to follow `show`, which clears the offer and hides the button.
        this.offered = release;
        Object.assign(this.button, { hidden: false, disabled: false, textContent: `Download APK v${version}` });
    }

    private show(state: 'checking' | 'available' | 'current' | 'error', title: string, status: string): void {
        this.box.hidden = false;
        this.box.dataset.state = state;
        // Null removes the attribute once the check is over.
        this.box.ariaBusy = state === 'checking' ? 'true' : null;
        getPageElement('apk-update-title').textContent = title;
        this.status.textContent = status;
        this.button.hidden = true;
        this.offered = undefined;
    }

    private async download(): Promise<void> {
        if (!this.offered || this.isDownloading) return;
        const { version, downloadUrl } = this.offered;
        // The flag stops a second click from starting another download before this one has been
        // handed over.
        this.isDownloading = this.button.disabled = true;
        try {
            await this.plugin.downloadAppUpdate({ version, downloadUrl });
            this.status.textContent =
                'APK download opened in your browser. Install it over the existing app to keep your game files.';
        } catch (error) {
            this.status.textContent = errorText(error);
        }
        // Reached after a failure as well, so the player can try the same offer again.
        this.isDownloading = this.button.disabled = false;
    }
}

/** The box that offers a newer package of the app. It stays hidden where the phone cannot look for one. */
export function installAppUpdateBox(plugin: PatcherPlugin): { readonly check: () => Promise<void> } {
    // The caller gets a check that resolves at once, and needn't know that there is no box.
    if (!plugin.checkAppUpdate || !document.getElementById('apk-update')) return { check: async () => {} };
    return new AppUpdateBox(plugin);
}
