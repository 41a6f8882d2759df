import { ConfigStore } from '../../core/state/ConfigStore';
import { PACKET } from '../../network/packets/PACKET';
import { type CipherBytes, RijndaelHelper } from './RijndaelHelper';
import type { ServerEntry } from './serverList';

const BLOCK_BYTES = 24;
/** The encrypted login has fields for the addresses of the player's machine, which a page doesn't know. */
const PLACEHOLDER_IP = '192.168.0.2';
const PLACEHOLDER_MAC = '00:1A:2B:3C:4D:5E';

function encryptPassword(password: string): string | undefined {
    const block = password.slice(0, BLOCK_BYTES).padEnd(BLOCK_BYTES, '\0');
    const key = ConfigStore.get<CipherBytes>('rijndaelKey');
    const bytes = RijndaelHelper.encrypt(block, key, ConfigStore.get<CipherBytes>('rijndaelChain'), BLOCK_BYTES, 'ecb');
    return bytes && String.fromCharCode(...bytes);
}

/** Creates the login packet in the configured form; undefined when the password can't be encrypted. */
export function createLoginRequest(server: ServerEntry, userId: string, password: string) {
    const account = {
        ID: userId,
        Version: Number.parseInt(String(server.version), 10),
        clienttype: Number.parseInt(String(server.langtype), 10),
    };
    if (ConfigStore.get('loginMode') !== 'han') {
        return Object.assign(new PACKET.CA.LOGIN(), account, { Passwd: password });
    }
    const Passwd = encryptPassword(password);
    if (Passwd === undefined) return undefined;
    const machine = { m_szIP: PLACEHOLDER_IP, m_szMacAddr: PLACEHOLDER_MAC, isHanGameUser: 0 };
    return Object.assign(new PACKET.CA.LOGIN_HAN(), account, machine, { Passwd });
}
