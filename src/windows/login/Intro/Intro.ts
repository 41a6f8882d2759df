import { BrowserContext } from '../../../core/BrowserContext';
import { errorText } from '../../../core/errorText';
import type { PickedFile } from '../../../core/files/Client';
import { KeyState } from '../../../core/input/KeyState';
import { listen } from '../../../core/listen';
import { ConfigStore } from '../../../core/state/ConfigStore';
import { consumeKey } from '../../../ui/kit/keys';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { readDroppedFiles, readPickedFiles } from './chosenFiles';
import styles from './Intro.css?raw';
import markup from './Intro.html?raw';
import { IntroParticles } from './IntroParticles';
import { createLoadingSign, IntroPreloader } from './IntroPreloader';
import signStyles from './IntroPreloader.css?raw';
import { IntroSettings } from './IntroSettings';
import { SavedFilesStore } from './SavedFilesStore';

const DESIGN = { width: 800, height: 600 } as const;
const Z_INDEX = 9999;
const PARTICLE_COUNT = 30;
const CONTROLS = 'input, a, button, select';

/** The settings whose values the "about" overlay shows, each in a row of its own. */
const ABOUT_SETTINGS = ['aboutAuthor', 'aboutSiteUrl', 'aboutSourceUrl'] as const;

export function formatSavedSize(bytes: number): string {
    const power = [3, 2].find((exponent) => bytes > 1024 ** exponent) ?? 1;
    return `${(bytes / 1024 ** power).toFixed(2)} ${['KiB', 'MiB', 'GiB'][power - 1]} saved`;
}

/** Loads fonts from a web service, but only from one that the operator has set. */
function linkFonts(): void {
    const service = ConfigStore.get('fontServiceUrl', '');
    if (!service || document.querySelector('link[href*="Cinzel"]')) return;
    const href = `${service}?family=Cinzel:wght@400;600;700&family=Inter:wght@300;400;500;600&display=swap`;
    document.head.append(Object.assign(document.createElement('link'), { rel: 'stylesheet', href }));
}

/** The first screen of the game, for players who have the game's files on their own device. */
class IntroScreen extends GUIComponent {
    override needFocus = false;
    /** The files that the player has chosen so far. Every pick and every drop adds to them. */
    readonly files: PickedFile[] = [];
    onFilesSubmit: (files: readonly PickedFile[]) => void = () => {};

    override render(): string {
        return markup;
    }

    override init(): void {
        const settings = new IntroSettings(this.query('.settings'));
        const onClick = (selector: string, action: () => void) =>
            this.query(selector).addEventListener('click', action);
        linkFonts();
        this.fillAbout();
        this.query('.loading .content').append(createLoadingSign());
        this.wireDropZone();
        for (const content of this.queryAll('.overlay .content')) content.addEventListener('click', keepClickOnControl);
        onClick('.show-about', () => this.showOverlay('.about'));
        onClick('.about', () => this.showOverlay(undefined));
        onClick('.show-settings', () => {
            settings.load();
            this.showOverlay('.settings');
        });
        onClick('.save', () => {
            settings.save();
            this.showOverlay(undefined);
        });
        onClick('.clean', () => this.cleanCache());
        onClick('.start', () => {
            this.showOverlay('.loading');
            this.onFilesSubmit(this.files);
        });
    }

    override onAppend(): void {
        this.ui?.css({ zIndex: Z_INDEX });
        this.query('.clean').hidden = true;
        SavedFilesStore.getSize((bytes) => {
            if (bytes === 0) return;
            this.say(formatSavedSize(bytes));
            this.query('.clean').hidden = false;
        });
        this.fitToWindow();
        this.whileShown.add(listen(window, 'resize', () => this.fitToWindow()));
        IntroParticles.init(PARTICLE_COUNT, this.query<HTMLCanvasElement>('canvas'), () => {
            void document.fonts.ready.then(IntroPreloader.remove);
        });
        this.whileShown.add(IntroParticles.stop);
    }

    override onRemove(): void {
        this.showOverlay(undefined);
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        if (event.keyCode !== KeyState.ESCAPE && event.key !== 'Escape') return true;
        BrowserContext.cancelFullScreen();
        return consumeKey(event);
    }

    private say(text: string): void {
        this.query('.message').textContent = text;
    }

    private showOverlay(selector: string | undefined): void {
        for (const overlay of this.queryAll('.overlay')) {
            overlay.classList.toggle('shown', selector !== undefined && overlay.matches(selector));
        }
    }

    /** Fits the screen to the window. The background is stretched, and the controls keep their proportions. */
    private fitToWindow(): void {
        const scale = Math.min(window.innerWidth / DESIGN.width, window.innerHeight / DESIGN.height);
        this.query('#intro').style.setProperty('--scale', String(scale));
    }

    private fillAbout(): void {
        for (const key of ABOUT_SETTINGS) {
            const value = this.query(`.${key}`);
            value.textContent = ConfigStore.get(key, '');
            if (value instanceof HTMLAnchorElement) value.href = value.text;
            value.parentElement!.hidden = !value.textContent;
        }
    }

    private wireDropZone(): void {
        const zone = this.query('.drop-zone');
        const picker = this.query<HTMLInputElement>('.picker');
        zone.addEventListener('click', () => picker.click());
        picker.addEventListener('change', () => {
            this.addFiles(readPickedFiles(picker.files ?? []));
            picker.value = '';
        });
        zone.addEventListener('dragover', (event) => {
            event.preventDefault();
            zone.classList.add('dragged-over');
        });
        zone.addEventListener('dragleave', () => zone.classList.remove('dragged-over'));
        zone.addEventListener('drop', (event) => {
            event.preventDefault();
            event.stopImmediatePropagation();
            zone.classList.remove('dragged-over');
            if (!event.dataTransfer) return;
            readDroppedFiles(event.dataTransfer).then(
                (files) => this.addFiles(files),
                (error) => this.say(`These files cannot be read: ${errorText(error)}`),
            );
        });
    }

    private addFiles(files: readonly PickedFile[]): void {
        // The files are added one by one, because a game's data folder has more files than a call can have arguments.
        for (const file of files) this.files.push(file);
        if (files.length > 0) this.say(`${this.files.length} files selected`);
    }

    private cleanCache(): void {
        const status = this.query('.clean-status');
        this.query('.clean').hidden = true;
        status.textContent = 'Cleaning cache...';
        SavedFilesStore.cleanup((error) => {
            status.textContent = error ? `Could not clean: ${errorText(error)}` : '';
            if (!error) this.say('');
        });
    }
}

function keepClickOnControl(event: MouseEvent): void {
    const control = (event.target as Element).closest(CONTROLS);
    if (control) event.stopPropagation();
    if (control instanceof HTMLInputElement && control.type === 'text') control.select();
}

export const Intro = UIManager.addComponent(new IntroScreen('Intro', styles + signStyles, { form: 'own' }));
