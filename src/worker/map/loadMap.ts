import { errorText } from '../../core/errorText';
import { listMapImages } from '../../core/files/listMapImages';
import { isDecoded } from '../../core/files/releaseImage';
import type { MapEvents, ThreadEvent, ThreadReply, ThreadRequest } from '../../core/files/ThreadMessages';
import { MapFileLoader } from './MapFileLoader';

const NOT_PREPARED = 'Could not prepare the map. Return to the menu and reconnect.';
const NOT_READ = 'Could not read the map. Return to the menu and reconnect.';

/** Sends a message. The listed buffers are transferred, not copied. */
export type Send = (message: ThreadReply | ThreadEvent, transfer?: Transferable[]) => void;
type MapRequest = Extract<ThreadRequest, { type: 'LOAD_MAP' }>;

const bufferOf = (view: ArrayBufferView): ArrayBuffer => view.buffer as ArrayBuffer;

/** The large parts of a map event, which are transferred instead of copied. */
function listLargeParts<Type extends keyof MapEvents>(type: Type, payload: MapEvents[Type]): Transferable[] {
    const images = new Set(listMapImages(type, payload).filter(isDecoded));
    if (type === 'MAP_MODELS') return [bufferOf((payload as MapEvents['MAP_MODELS']).buffer), ...images];
    if (type !== 'MAP_GROUND') return [...images];
    const { lightmap, tileColor, shadowMap, mesh, waterMesh } = payload as MapEvents['MAP_GROUND'];
    return [...new Set([lightmap, tileColor, shadowMap, mesh, waterMesh].map(bufferOf)), ...images];
}

/** Sends a map loader's events to the page, up to its first success or failure. */
function bindMapLoader(loader: MapFileLoader, { uid, data }: MapRequest, send: Send): void {
    let hasEnded = false;
    loader.onload = (success, error) => {
        if (hasEnded) return;
        hasEnded = true;
        if (uid !== 0) send({ uid, arguments: [success, error, data] });
    };
    loader.onprogress = (percent) => {
        if (!hasEnded) send({ type: 'MAP_PROGRESS', data: percent, request: uid });
    };
    loader.ondata = (type, payload) => {
        if (hasEnded) return false;
        try {
            send({ type, data: payload, request: uid } as ThreadEvent, listLargeParts(type, payload));
            return true;
        } catch (error) {
            send({ type: 'THREAD_ERROR', data: [`[Thread] ${errorText(error)} (${data})`] });
            loader.onload(false, NOT_PREPARED);
            return false;
        }
    };
}

/** Loads a map. There is always exactly one reply, whatever the files hold. */
export function loadMap(request: MapRequest, send: Send): void {
    const loader = new MapFileLoader();
    bindMapLoader(loader, request, send);
    loader.load(request.data).catch((error) => {
        send({ type: 'THREAD_ERROR', data: [`[Thread] ${errorText(error)} (${request.data})`] });
        loader.onload(false, NOT_READ);
    });
}
