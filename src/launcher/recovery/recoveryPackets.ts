// The three packets by which a map server lets a character resume after its connection was lost.

export const RECOVERY_QUERY = 0x0cf0;
export const RECOVERY_CREDENTIAL = 0x0cf2;
export const RECOVERY_REQUEST = 0x0cf3;
export const CREDENTIAL_BYTES = 52;

const QUERY_BYTES = 16;
const REQUEST_BYTES = 40;
const ASK_FOR_CREDENTIAL = 8;
const TAG = 'HVR';
const MAX_FLAGS = 15;
const LIFETIME_S = { plain: 120, restart: 180 } as const;

export interface CredentialFrame {
    readonly kind: 'plain' | 'restart';
    readonly flags: number;
    readonly lifetimeMs: number;
    readonly character: number;
    /** The secret's bytes inside the frame, not a copy; undefined when all of them are zero. */
    readonly secret: Uint8Array | undefined;
}

function createPacket(id: number, length: number): Uint8Array<ArrayBuffer> {
    const bytes = new Uint8Array(length);
    new DataView(bytes.buffer).setUint16(0, id, true);
    return bytes;
}

/** Asks the server for a fresh credential. */
export function recoveryQuery(): ArrayBuffer {
    const bytes = createPacket(RECOVERY_QUERY, QUERY_BYTES);
    bytes.set([1, ASK_FOR_CREDENTIAL, ...new TextEncoder().encode(`${TAG}2`)], 2);
    bytes[15] = 1;
    return bytes.buffer;
}

/** The first packet on a new connection, in place of the map entry. `stop` resumes with the automation stopped. */
export function recoveryRequest(character: number, secret: Uint8Array, stop = false, planned = false): ArrayBuffer {
    const bytes = createPacket(RECOVERY_REQUEST, REQUEST_BYTES);
    bytes[2] = planned ? 2 : 1;
    bytes[3] = stop && !planned ? 2 : 1;
    new DataView(bytes.buffer).setUint32(4, character, true);
    bytes.set(secret, 8);
    return bytes.buffer;
}

export function readCredentialFrame(bytes: Uint8Array): CredentialFrame {
    const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length);
    const length = view.getUint16(2, true);
    const tag = String.fromCharCode(...bytes.subarray(4, 7));
    const protocol = String.fromCharCode(bytes[7]);
    const flags = view.getUint32(8, true);
    const lifetimeS = view.getUint32(12, true);
    const character = view.getUint32(16, true);
    const secret = bytes.subarray(20, CREDENTIAL_BYTES);

    if (length !== CREDENTIAL_BYTES || tag !== TAG) throw new Error('Invalid recovery reply');
    if (protocol !== '1' && protocol !== '2') throw new Error('Invalid recovery protocol');
    const kind = protocol === '1' ? 'plain' : 'restart';
    const isSound = lifetimeS === LIFETIME_S[kind] && character !== 0;
    if (kind === 'restart' && !isSound) throw new Error('Invalid restart recovery metadata');
    if (kind === 'plain' && (!isSound || flags > MAX_FLAGS)) throw new Error('Invalid recovery metadata');
    return { kind, flags, lifetimeMs: lifetimeS * 1000, character, secret: secret.some(Boolean) ? secret : undefined };
}
