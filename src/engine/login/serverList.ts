import { TextEncoding } from '../../core/bytes/TextEncoding';
import { Client } from '../../core/files/Client';
import { MemoryManager } from '../../core/files/MemoryManager';
import { type ConfigEntry, ConfigStore } from '../../core/state/ConfigStore';
import { serverCharset } from '../../core/text/serverCharset';

const DEFAULT_FILE = 'data/clientinfo.xml';
/** Stray characters that some files have before the XML declaration. */
const BEFORE_DECLARATION = /^.*?(?=<\?xml)/;

/**
 * An account server. Any further key of a configured entry has priority over the global one while the server is in use.
 */
export interface ServerEntry extends ConfigEntry {
    readonly display?: string;
    readonly desc?: string;
    readonly address: string;
    readonly port: string | number;
    readonly version?: string | number;
    readonly langtype?: string | number;
    readonly packetver?: string | number;
    readonly registrationweb?: string;
    readonly renewal?: boolean;
    /** Accounts that are shown as administrators. */
    readonly adminList?: number[];
}

/** A port is a text in a server list file and a number in the configuration. */
export const isSameAddress = (a: ServerEntry, b: ServerEntry): boolean =>
    a.address === b.address && Number(a.port) === Number(b.port);

function readConnection(connection: Element): ServerEntry {
    const text = (name: string) => connection.querySelector(name)?.textContent ?? '';
    const admins = [...connection.querySelectorAll('yellow admin, aid admin')];
    return {
        display: text('display'),
        desc: text('desc'),
        address: text('address'),
        port: text('port'),
        version: text('version'),
        langtype: text('langtype'),
        packetver: text('packetver'),
        registrationweb: text('registrationweb'),
        renewal: ['true', '1'].includes(text('renewal').toLowerCase()),
        adminList: admins.map((admin) => Number.parseInt(admin.textContent ?? '', 10)),
    };
}

/** The servers of a server list file; none when it is not well-formed. */
export function readServerList(text: string): ServerEntry[] {
    const file = new DOMParser().parseFromString(text.replace(BEFORE_DECLARATION, ''), 'application/xml');
    if (file.querySelector('parsererror')) return [];
    return [...file.querySelectorAll('clientinfo connection')].map(readConnection);
}

/** Loads the configured servers, or those of the file that the configuration names. */
export function loadServerList(done: (servers: readonly ServerEntry[]) => void): void {
    const source = ConfigStore.get<string | readonly ServerEntry[]>('servers', '') || DEFAULT_FILE;
    if (typeof source !== 'string') {
        done(source);
        return;
    }
    const toText = (bytes: Uint8Array) => TextEncoding.decode(bytes, 'utf-8', serverCharset);
    const onLoad = (content: string | ArrayBuffer | Uint8Array<ArrayBuffer>) =>
        done(readServerList(typeof content === 'string' ? content : toText(new Uint8Array(content))));
    const onError = () => {
        // The file is removed from the cache, so that the player's next try reads it again.
        MemoryManager.remove(undefined, source);
        done([]);
    };
    Client.loadFile(source, onLoad, onError);
}
