import { NetworkManager } from './NetworkManager';
import type { Request, RequestStructure } from './packets/layout/request';

/** Creates a request. Fields that are not given keep their defaults. */
export function createRequest<V>(Structure: RequestStructure<V>, fields?: Partial<NoInfer<V>>): Request<V> {
    return Object.assign(new Structure(), fields);
}

export function sendRequest<V>(Structure: RequestStructure<V>, fields?: Partial<NoInfer<V>>): void {
    NetworkManager.sendPacket(createRequest(Structure, fields));
}
