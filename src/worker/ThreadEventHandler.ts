/*
 * Answers the page's requests inside the worker. A message goes through `answerRequest` to
 * `handleRequest`, which hands it to the asset store, the file system or a loader, and their
 * callbacks post the reply. A reply carries the `uid` of its request and, in order, the result,
 * the error and the request's data, because answers may come in another order than the requests.
 * For files and searches, a `uid` of 0 means that no reply is wanted. File errors are also posted
 * as messages of their own, so they show up even then.
 */
import { errorText } from '../core/errorText';
import type { ClientInitRequest, FileRequest, ThreadReply, ThreadRequest } from '../core/files/ThreadMessages';
import { loadMap, type Send } from './map/loadMap';
import { findNames } from './names/findNames';
import { AssetStore } from './store/AssetStore';
import { FileSystem } from './store/FileSystem';
import { fileParsers } from './store/fileParsers';
import { openGameFiles } from './store/openGameFiles';
import { readBundledIndex } from './store/readBundledFile';
import { mobileAssetSnapshot } from './store/recordAssetLoad';

/**
 * Buffers in `transfer` move to the page and become unusable here; everything else is copied.
 */
const post: Send = (message, transfer = []) => globalThis.postMessage(message, { transfer });

/**
 * The parts must be values that `postMessage` can clone. A function among them would make it
 * throw.
 */
function threadError(...parts: unknown[]): void {
    post({ type: 'THREAD_ERROR', data: parts });
}

function threadLog(...parts: unknown[]): void {
    post({ type: 'THREAD_LOG', data: parts });
}

/** All byte buffers inside a value, each once. */
function findBuffers(value: unknown, visited = new Set<unknown>(), buffers = new Set<ArrayBuffer>()): Set<ArrayBuffer> {
    // `visited` ends the walk in objects that refer back to themselves. `Object.values` doesn't
    // see the contents of a Map or Set, so buffers in there are not collected and get copied.
    if (typeof value !== 'object' || value === null || visited.has(value)) return buffers;
    visited.add(value);
    // Several views can share one buffer, and a transfer list that names a buffer twice is
    // refused. The set prevents that.
    if (value instanceof ArrayBuffer) buffers.add(value);
    else if (ArrayBuffer.isView(value)) buffers.add(value.buffer as ArrayBuffer);
    else for (const part of Object.values(value)) findBuffers(part, visited, buffers);
    return buffers;
}

/** Sends the answer to a file request. A sprite's pixels are transferred, not copied. */
function postWithTransfers(message: ThreadReply, send: Send = post): void {
    const [result, , request] = message.arguments;
    const isSprite = /\.spr$/i.test((request as FileRequest).filename);
    // After this, the worker can't read the sprite's pixels any more. Other results are copied, so
    // the worker's own objects stay whole.
    send(message, isSprite ? [...findBuffers(result)] : []);
}

/**
 * Hooks up all reports first and starts the file system last, so that no event is missed. The
 * reply isn't sent from here but from `onready`, when the files can be opened.
 */
function initClient(uid: number, data: ClientInitRequest): void {
    AssetStore.onGameFileLoaded = (name) => threadLog(`Success to load DPK file "${name}"`);
    AssetStore.onGameFileError = (name, message) => threadError(`Error loading DPK file "${name}" : ${message}`);
    AssetStore.onDamagedPatch = () => post({ type: 'PATCH_DAMAGED' });
    FileSystem.bind('onprogress', (progress) => post({ type: 'CLIENT_SAVE_PROGRESS', data: progress }));
    FileSystem.bind('onuploaded', () => post({ type: 'CLIENT_SAVE_COMPLETE' }));
    FileSystem.bind('onerror', (name) => {
        // Without saving, a failure to store a file is no concern of the page and stays silent.
        if (data.save) post({ type: 'CLIENT_SAVE_ERROR', data: name });
    });
    FileSystem.bind('onready', () => {
        // This handler can run after `answerRequest` has returned, whose `try` would then not
        // catch the error. The page would wait forever.
        try {
            openGameFiles(data.dpkList);
            post({ uid, arguments: [AssetStore.gameFiles.length, null, data] });
        } catch (error) {
            // A failed start is answered with 0 files and the reason.
            AssetStore.clean();
            post({ uid, arguments: [0, errorText(error), data] });
        }
    });
    FileSystem.init(data.files, data.save, data.quota);
    // The first file that is loaded needs the index of the shipped files, so it is read ahead. If that fails, the first
    // request that needs it reports the error.
    readBundledIndex().catch(() => {});
}

/**
 * An empty, null or missing error means success and posts nothing.
 */
function reportFileError(error: string | null | undefined, filename: string): void {
    if (error) threadError(`[Thread] ${error} (${filename})`);
}

function handleRequest(request: ThreadRequest): void {
    const { uid } = request;
    switch (request.type) {
        case 'SET_HOST':
            // Makes sure of exactly one added slash, so that names can be appended directly:
            // `files` becomes `files/`, and `files/` stays.
            AssetStore.remoteClient = request.data.endsWith('/') ? request.data : `${request.data}/`;
            break;
        case 'CLIENT_INIT':
            initClient(uid, request.data);
            break;
        case 'CLIENT_FILES_ALIAS':
            AssetStore.filesAlias = request.data;
            break;
        case 'GET_FILE':
            // The content is posted without a transfer list, so the page gets a copy.
            AssetStore.get(request.data.filename, (content, error, isLost) => {
                reportFileError(error, request.data.filename);
                if (uid !== 0) post({ uid, arguments: [content, error, request.data, isLost] });
            });
            break;
        case 'LOAD_FILE':
            AssetStore.load(
                request.data.filename,
                (result, error, isLost) => {
                    reportFileError(error, request.data.filename);
                    if (uid !== 0) postWithTransfers({ uid, arguments: [result, error, request.data, isLost] });
                },
                request.data.args,
            );
            break;
        case 'SEARCH_FILE':
            if (uid !== 0) post({ uid, arguments: [AssetStore.search(request.data), null, request.data] });
            break;
        case 'FIND_NAMES':
            // A rejected promise doesn't reach the `try` in `answerRequest`, so the failure is
            // answered here.
            findNames(request.data).then(
                (found) => post({ uid, arguments: [found, null, request.data] }),
                (error) => post({ uid, arguments: [null, errorText(error), request.data] }),
            );
            break;
        case 'LOAD_MAP':
            // Gets the whole request and `post`, as it sends its replies itself.
            loadMap(request, post);
            break;
    }
}

/** Runs a request. One that throws is answered too, since the page waits for it. */
function answerRequest(request: ThreadRequest): void {
    try {
        handleRequest(request);
    } catch (error) {
        // Reported in any case, since a request with a `uid` of 0 gets no answer that could carry
        // the error.
        threadError(`[Thread] ${request.type}: ${errorText(error)}`);
        if (request.uid !== 0)
            post({ uid: request.uid, arguments: [null, errorText(error), request.data] } as ThreadReply);
    }
}

/** The worker's side of the connection to the page: answers requests from the game's files. */
export const ThreadEventHandler = {
    postWithTransfers,
    threadError,
    threadLog,

    /** Starts the worker and tells the page, which sends nothing before that. */
    start(): void {
        // The parsers must be in place before the first LOAD_FILE can arrive.
        AssetStore.parsers = fileParsers;
        Object.assign(globalThis, { mobileAssetSnapshot });
        addEventListener('message', (event: MessageEvent<ThreadRequest>) => answerRequest(event.data));
        // Posted after the listener is added, so the page's first request finds it.
        post({ type: 'THREAD_READY' });
    },
};
