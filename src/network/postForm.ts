import { ConfigStore } from '../core/state/ConfigStore';
import { Session } from '../core/state/Session';

const DEFAULT_WEBSERVER_ADDRESS = 'http://127.0.0.1:8888';
const TIMEOUT_MS = 5000;

export type FormAnswer =
    | { readonly kind: 'answered'; readonly body: Blob }
    | { readonly kind: 'refused'; readonly status: number }
    | { readonly kind: 'unreachable' | 'timedOut' };

/** The fields that identify the player to the web service. They contain a secret: never log them. */
export const listAccountFields = () => ({
    AID: String(Session.AID),
    WorldName: Session.ServerName ?? '',
    AuthToken: Session.WebToken ?? '',
});

function getBaseAddress(): string {
    return /^https?:$/.test(location.protocol) ? '' : ConfigStore.get('webserverAddress', DEFAULT_WEBSERVER_ADDRESS);
}

/** Sends a form to the web service beside the game servers. Only status 200 counts as an answer. */
export async function postForm(path: string, fields: Readonly<Record<string, string | Blob>>): Promise<FormAnswer> {
    const body = new FormData();
    for (const [name, value] of Object.entries(fields)) body.append(name, value);
    const signal = AbortSignal.timeout(TIMEOUT_MS);
    try {
        const response = await fetch(getBaseAddress() + path, { method: 'POST', body, signal });
        const { status } = response;
        return status === 200 ? { kind: 'answered', body: await response.blob() } : { kind: 'refused', status };
    } catch {
        return { kind: signal.aborted ? 'timedOut' : 'unreachable' };
    }
}
