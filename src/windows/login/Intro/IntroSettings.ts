import { BrowserContext } from '../../../core/BrowserContext';
import { ConfigStore } from '../../../core/state/ConfigStore';
import { PreferenceStore } from '../../../core/state/PreferenceStore';
import { AudioPreferences } from '../../../preferences/AudioPreferences';
import { GraphicsPreferences } from '../../../preferences/GraphicsPreferences';
import { SavedFilesStore } from './SavedFilesStore';

const FULL_SCREEN = 'full';
const DEFAULT_SIZE = '800x600';
const ROW_FIELDS = ['display', 'address', 'version', 'langtype', 'packetver'] as const;
const CHANNELS = ['BGM', 'Sound'] as const;

type TypedServer = Record<(typeof ROW_FIELDS)[number], string> & { port?: number };

const NEW_SERVER = { address: '127.0.0.1', port: 6900, version: '22', langtype: '12', packetver: 'auto' };

const WindowPreferences = PreferenceStore.get(
    'Window',
    {
        /** The file with the list of servers, under "data/". */
        serverfile: 'clientinfo.xml',
        serverlist: [] as TypedServer[],
        /** Whether the servers come from `serverfile` or from `serverlist`. */
        serverdef: 'serverfile',
        saveFiles: undefined as boolean | undefined,
    },
    1.1,
);

/** Whether the player can enter servers. This is so when none are configured. */
const canEditServers = () => ConfigStore.get('_serverEditMode', false);

function applyScreenSize(size: string): void {
    if (size === FULL_SCREEN) {
        BrowserContext.requestFullScreen();
        return;
    }
    BrowserContext.cancelFullScreen();
    const [width, height] = size.split('x').map(Number);
    if (!BrowserContext.Is.POPUP || window.innerWidth === width || window.innerHeight === height) return;
    window.resizeTo(width, height);
    window.moveTo((screen.availWidth - width) / 2, (screen.availHeight - height) / 2);
}

function apply(): void {
    const { serverdef, serverlist, serverfile, saveFiles } = WindowPreferences;
    applyScreenSize(GraphicsPreferences.screensize);
    if (canEditServers()) ConfigStore.set('servers', serverdef === 'serverlist' ? serverlist : `data/${serverfile}`);
    ConfigStore.set('saveFiles', saveFiles);
    ConfigStore.set('quality', GraphicsPreferences.quality);
}

const findField = (parent: Element, name: string) => parent.querySelector<HTMLInputElement>(`[name="${name}"]`)!;

function readRow(row: Element): TypedServer {
    const [display, endpoint, version, langtype, packetver] = ROW_FIELDS.map((name) => findField(row, name).value);
    const [address, port] = endpoint.split(':');
    return { display, address, ...(port && { port: Number.parseInt(port, 10) }), version, langtype, packetver };
}

/**
 * The intro screen's settings form. The settings go into the configuration when the form is opened and when it is
 * saved.
 */
export class IntroSettings {
    private readonly form: HTMLElement;
    private readonly rows: HTMLTableSectionElement;

    constructor(form: HTMLElement) {
        this.form = form;
        this.rows = form.querySelector('tbody')!;
        if (!ConfigStore.get('servers')) ConfigStore.set('_serverEditMode', true);
        form.querySelector<HTMLElement>('.servers')!.hidden = !canEditServers();
        form.querySelector<HTMLElement>('.resolution')!.hidden = !BrowserContext.Is.POPUP;
        form.addEventListener('input', () => this.showPercentages());
        form.querySelector('.add')?.addEventListener('click', () => {
            const row = this.addRow({ display: `Server ${this.rows.children.length}`, ...NEW_SERVER });
            findField(row, 'display').focus();
        });
    }

    load(): void {
        const graphics = GraphicsPreferences;
        if (graphics.screensize === FULL_SCREEN && !BrowserContext.isFullScreen()) graphics.screensize = DEFAULT_SIZE;
        this.field('screensize').value = graphics.screensize;
        this.field('quality').value = String(graphics.quality);
        this.field('cursor').checked = graphics.cursor;
        for (const name of CHANNELS) this.field(name).value = String(AudioPreferences[name].volume * 100);
        this.showPercentages();

        if (!SavedFilesStore.isAvailable()) ConfigStore.set('saveFiles', false);
        this.field('saveFiles').disabled = !ConfigStore.get('saveFiles');
        if (ConfigStore.get('saveFiles')) this.field('saveFiles').checked = Boolean(WindowPreferences.saveFiles);

        for (const radio of this.listSources()) radio.checked = radio.value === WindowPreferences.serverdef;
        this.field('serverfile').value = WindowPreferences.serverfile;
        this.rows.replaceChildren();
        for (const server of WindowPreferences.serverlist) this.addRow(server);
        apply();
    }

    save(): void {
        GraphicsPreferences.screensize = this.field('screensize').value;
        GraphicsPreferences.quality = Number(this.field('quality').value);
        GraphicsPreferences.cursor = this.field('cursor').checked;
        WindowPreferences.saveFiles = this.field('saveFiles').checked;
        if (canEditServers()) {
            WindowPreferences.serverdef = this.listSources().find(({ checked }) => checked)?.value ?? 'serverfile';
            WindowPreferences.serverfile = this.field('serverfile').value;
            WindowPreferences.serverlist = [...this.rows.children].map(readRow);
        }
        for (const name of CHANNELS) {
            const volume = Number(this.field(name).value) / 100;
            Object.assign(AudioPreferences[name], { volume, play: volume > 0 });
        }
        for (const record of [AudioPreferences, GraphicsPreferences, WindowPreferences]) record.save();
        apply();
    }

    private field(name: string): HTMLInputElement {
        return findField(this.form, name);
    }

    private listSources(): HTMLInputElement[] {
        return [...this.form.querySelectorAll<HTMLInputElement>('[name="serverdef"]')];
    }

    private showPercentages(): void {
        for (const slider of this.form.querySelectorAll<HTMLInputElement>('[type="range"]')) {
            slider.nextElementSibling!.textContent = `${slider.value}%`;
        }
    }

    private addRow(server: TypedServer): HTMLElement {
        const row = this.rows.insertRow();
        const texts = { ...server, address: `${server.address}:${server.port ?? ''}` };
        for (const name of ROW_FIELDS) {
            row.insertCell().append(
                Object.assign(document.createElement('input'), {
                    type: 'text',
                    name,
                    value: texts[name],
                    inputMode: name === 'version' || name === 'langtype' ? 'numeric' : '',
                }),
            );
        }
        const remove = Object.assign(document.createElement('button'), { type: 'button', textContent: '×' });
        remove.addEventListener('click', () => row.remove());
        row.insertCell().append(remove);
        return row;
    }
}
