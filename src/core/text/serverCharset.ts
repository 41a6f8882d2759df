import { TextEncoding } from '../bytes/TextEncoding';
import { ConfigStore } from '../state/ConfigStore';

interface ServerEntry {
    readonly langtype?: number | string;
}

// The setting may also name a file that lists the servers. A wrong value only keeps the online game from starting, so it
// must not cause an error here.
const servers = ConfigStore.get('servers');
const firstServer: ServerEntry | undefined = Array.isArray(servers) ? servers[0] : undefined;
const langType = Number.parseInt(String(firstServer?.langtype ?? 0), 10) || 0;

/**
 * The code page of texts for players. It is the same on every server that the player chooses. Names of files and keys
 * use the user's code page instead, like the archives.
 */
export const serverCharset = TextEncoding.detectEncodingByLangtype(langType, Boolean(ConfigStore.get('disableKorean')));

TextEncoding.setCharset('windows-1252');
