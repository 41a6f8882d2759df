import { TextEncoding } from '../bytes/TextEncoding';
import { ConfigStore } from '../state/ConfigStore';

interface ServerEntry {
    readonly langtype?: number | string;
}

const [firstServer] = ConfigStore.get<readonly ServerEntry[]>('servers', []);
const langType = Number.parseInt(String(firstServer?.langtype ?? 0), 10) || 0;

/**
 * The code page of texts that players read, the same for the whole run, whichever server is chosen. Names of files and
 * keys are in the user code page, as the archives are.
 */
export const serverCharset = TextEncoding.detectEncodingByLangtype(langType, Boolean(ConfigStore.get('disableKorean')));

TextEncoding.setCharset('windows-1252');
