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

/** A reply, an event, or both in one. */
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
/** Settles when the worker has said its first word; undefined where it has to be started, or started anew. */
let starting: Promise<void> | undefined;
/** What the worker has said before `init`. */
const unheard: IncomingMessage[] = [];

/** A worker whose script was lost on its way, or came damaged, never says a word. */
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

    /** Sets the one handler of an event type. */
    hook<Type extends ThreadEventType>(type: Type, handler: EventHandler<Type>): void {
        handlers.set(type, handler as Listener);
    },

    /** Makes another window answer in the worker's place; only what it sends from that origin is heard. */
    delegate(target: Window, origin: string): void {
        worker?.terminate();
        worker = undefined;
        delegated = { target, origin };
        post = (message) => target.postMessage(message, origin);
    },

    /** Lets the file worker start before it is needed. What it says is heard once `init` asks for it. */
    preload(): void {
        // A failure shows in `init`.
        if (!listening && !delegated) ensureWorker().catch(() => {});
    },

    /**
     * Starts the file worker, unless it runs or a window stands in for it. Settles once it has answered, and rejects when
     * it can't be had.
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
