import { PACKETVER } from '../core/state/PACKETVER';
import { NetworkManager } from './NetworkManager';
import type { Request, RequestStructure } from './packets/layout/request';

/** From this client date on, the common requests have second forms, whose names end in 2. */
const SECOND_FORMS_DATE = 20_180_307;

/** Fields that are not given keep their defaults. */
export function createRequest<V>(Structure: RequestStructure<V>, fields?: Partial<NoInfer<V>>): Request<V> {
    return Object.assign(new Structure(), fields);
}

export function sendRequest<V>(Structure: RequestStructure<V>, fields?: Partial<NoInfer<V>>): void {
    NetworkManager.sendPacket(createRequest(Structure, fields));
}

/** The form of a request that the client date speaks: `formOf(CZ.USE_ITEM, CZ.USE_ITEM2)`. */
export function formOf<V>(
    first: RequestStructure<V>,
    second: RequestStructure<NoInfer<V>>,
    secondSince = SECOND_FORMS_DATE,
): RequestStructure<V> {
    return PACKETVER.value >= secondSince ? second : first;
}
