import { clock } from '../../core/clock';
import { Emitter } from '../../core/Emitter';
import { ConfigStore } from '../../core/state/ConfigStore';
import { Session } from '../../core/state/Session';
import { NetworkManager } from '../../network/NetworkManager';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';

const { CZ } = PACKET;

let connectedAt = 0;
const answered = new Emitter();

function ping(): void {
    if (ConfigStore.get<unknown>('sec_HBT', null)) sendRequest(CZ.HBT);
    const { ping: last } = Session;
    if (!last.returned && last.pingTime !== 0) console.warn('[Network] The server did not answer the previous PING!');
    last.pingTime = clock.now() - connectedAt;
    last.returned = false;
    sendRequest(CZ.REQUEST_TIME, { clientTime: last.pingTime });
}

/** Starts the regular pings on a new map connection. */
export function startKeepAlive(): void {
    connectedAt = clock.now();
    NetworkManager.setPing(ping);
}

/**
 * Calls back once the server has sent everything that belongs to its current answer. It answers in order, so the next
 * answer to a ping tells that.
 */
export function afterRestOfAnswer(callback: () => void): void {
    const stop = answered.on(() => {
        stop();
        callback();
    });
    const { returned, pingTime } = Session.ping;
    if (returned || pingTime === 0) ping();
}

/** Handles the answer to a ping: the server's time, half a round trip ago. */
export function onServerTime({ time }: { readonly time: number }): void {
    const { ping: last } = Session;
    last.returned = true;
    last.pongTime = clock.now() - connectedAt;
    last.value = last.pongTime - last.pingTime;
    Session.serverTick = time + last.value / 2;
    answered.emit();
}
