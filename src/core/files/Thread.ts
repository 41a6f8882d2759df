import { loadCode } from '../loadCode';
import type {
    ThreadEvents,
    ThreadEventType,
    ThreadReplyArguments,
    ThreadRequests,
    ThreadRequestType,
} from './ThreadMessages';

export type ReplyCallback<Type extends ThreadRequestType> = (...reply: ThreadReplyArguments<Type>) => void;
type EventHandler<Type extends ThreadEventType> = (data: ThreadEvents[Type], request?: number) => void;

/** A message from the worker: a reply, an event, or both in one. */
interface IncomingMessage {
    readonly uid?: number;
    readonly arguments?: readonly unknown[];
    readonly type?: string;
    readonly data?: unknown;
    readonly request?: number;
}

type Listener = (...values: readonly unknown[]) => void;

const replies = new Map<number, Listener>();
const handlers = new Map<string, Listener>();
let requestCount = 0;
let post: ((message: unknown) => void) | undefined;
let delegated: { readonly target: Window; readonly origin: string } | undefined;
let listening = false;
let worker: Worker | undefined;
/**
 * Settles when the worker has sent its first message. Undefined when the worker has to be started, or started again.
 */
let starting: Promise<void> | undefined;
/** Messages that arrived before `init`. */
const unheard: IncomingMessage[] = [];

/** Starts the worker and waits for its first message. A worker whose script was lost or damaged never sends one. */
function startWorker(): Promise<void> {
    return new Promise((resolve, reject) => {
        worker?.terminate();
        worker = new Worker(new URL('../../worker/fileWorker.ts', import.meta.url), { type: 'module' });
        worker.onmessage = ({ data }) => {
            if (listening) Thread.receive(data);
            else unheard.push(data);
            resolve();
        };
        worker.onerror = () => reject(new Error('The file worker cannot be started'));
    });
}

function ensureWorker(): Promise<void> {
    starting ??= loadCode(async () => {
        if (!delegated) await startWorker();
    }).catch((error) => {
        starting = undefined;
        throw error;
    });
    return starting;
}

/** The page's side of the messages to the file worker. */
export const Thread = {
    /** Posts a request and returns its number, 0 when no reply is wanted. */
    send<Type extends ThreadRequestType>(
        type: Type,
        data: ThreadRequests[Type]['data'],
        callback?: ReplyCallback<Type>,
    ): number {
        if (!post) throw new Error(`Thread::send() - "${type}" is sent before the file worker was started`);
        const uid = callback ? ++requestCount : 0;
        if (callback) replies.set(uid, callback as Listener);
        post({ type, data, uid });
        return uid;
    },

    receive(message: IncomingMessage): void {
        const reply = message.uid === undefined ? undefined : replies.get(message.uid);
        if (reply) {
            replies.delete(message.uid!);
            reply(...(message.arguments ?? []));
        }
        if (message.type !== undefined) handlers.get(message.type)?.(message.data, message.request);
    },

    /** Sets the handler of an event type; there is only one for each. */
    hook<Type extends ThreadEventType>(type: Type, handler: EventHandler<Type>): void {
        handlers.set(type, handler as Listener);
    },

    /** Lets another window answer instead of the worker. Only its messages from this origin count. */
    delegate(target: Window, origin: string): void {
        worker?.terminate();
        worker = undefined;
        delegated = { target, origin };
        post = (message) => target.postMessage(message, origin);
    },

    /** Starts the file worker before it is needed. Its messages wait until `init`. */
    preload(): void {
        // A failure isn't reported here, because `init` tries again and reports its own.
        if (!listening && !delegated) ensureWorker().catch(() => {});
    },

    /**
     * Starts the file worker, unless it already runs or another window replaces it. Settles after the worker's first
     * answer, and rejects when it can't be started.
     */
    init(): Promise<void> {
        if (listening) return ensureWorker();
        listening = true;
        if (delegated) {
            addEventListener('message', (event) => {
                const isOurs = event.source === delegated?.target && event.origin === delegated?.origin;
                if (isOurs && event.data) Thread.receive(event.data);
            });
            delegated.target.postMessage({ type: 'SYNC' }, delegated.origin);
        } else {
            post = (message) => worker?.postMessage(message);
            unheard.splice(0).forEach(Thread.receive);
        }
        return ensureWorker();
    },
};
