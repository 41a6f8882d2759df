import { spans } from '../../core/state/spans';
import { DBState, type NameReply } from '../state/DBState';
import { sendNameRequest } from './nameRequests';

type NameListener = (name: string) => void;

/** A name that the server was asked for, with the functions that wait for it. */
interface PendingName {
    readonly listeners: NameListener[];
    readonly timer: ReturnType<typeof setTimeout>;
}

const ANSWER_TIMEOUT_MS = 8000;
const OWNER_REFRESH_DELAY_MS = 1000;
const UNKNOWN_NAME = 'Unknown';

const pendingNames = new Map<number, PendingName>();

/** Finds all matching elements, also inside the windows' shadow roots. */
function findInPage<Match extends Element>(selector: string, root: Document | ShadowRoot = document): Match[] {
    const matches = [...root.querySelectorAll<Match>(selector)];
    for (const { shadowRoot } of root.querySelectorAll('*')) {
        if (shadowRoot) matches.push(...findInPage<Match>(selector, shadowRoot));
    }
    return matches;
}

/** Gives up the names that were requested, because the next world doesn't answer for this one. */
spans.account.onEnd(() => {
    for (const id of [...pendingNames.keys()]) _resolveNameCallbacks(id, UNKNOWN_NAME);
});

function requestName(id: number, timeoutMs: number): PendingName {
    sendNameRequest(id);
    const timer = setTimeout(() => _resolveNameCallbacks(id, UNKNOWN_NAME), timeoutMs);
    const pending = { listeners: [], timer };
    pendingNames.set(id, pending);
    return pending;
}

/** Passes a name to all functions that wait for it. */
export function _resolveNameCallbacks(id: number, name: string): void {
    const pending = pendingNames.get(id);
    if (!pending) return;
    clearTimeout(pending.timer);
    pendingNames.delete(id);
    for (const listener of pending.listeners) listener(name);
}

/**
 * A character's name. The server is asked only once, even if several callers want the name. Without an answer, the name
 * is "Unknown".
 */
export function getNameByGID(id: number, timeoutMs = ANSWER_TIMEOUT_MS): Promise<string> {
    const name = DBState.CNameTable[id];
    if (name !== undefined) return Promise.resolve(name);
    const pending = pendingNames.get(id) ?? requestName(id, timeoutMs);
    return new Promise((resolve) => pending.listeners.push(resolve));
}

export function onNameReply(reply: NameReply): void {
    DBState.CNameTable[reply.GID] = reply.CName;
    _resolveNameCallbacks(reply.GID, reply.CName);
    DBState.UpdateOwnerName[reply.GID]?.(reply);
    // Windows that show the name as plain text have registered an update function under the window's name, not an id.
    for (const [key, update] of Object.entries(DBState.UpdateOwnerName)) {
        if (Number.isNaN(Number(key))) update(reply);
    }
}

function showOwnerName({ GID, CName }: NameReply): void {
    for (const element of findInPage<HTMLElement>(`.owner-${GID}`)) {
        element.textContent = CName;
        element.style.color = 'blue';
    }
}

/** Asks for the name of an item's maker and puts it into all texts that show the item. */
export function awaitOwnerName(id: number): void {
    DBState.UpdateOwnerName[id] = (reply) => {
        delete DBState.UpdateOwnerName[id];
        setTimeout(() => showOwnerName(reply), OWNER_REFRESH_DELAY_MS);
    };
    getNameByGID(id);
}
