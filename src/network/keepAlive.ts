import { clock } from '../core/clock';
import { Emitter } from '../core/Emitter';
import { ConfigStore } from '../core/state/ConfigStore';
import { Session } from '../core/state/Session';
import { spans } from '../core/state/spans';
import { NetworkManager } from './NetworkManager';
import { PACKET } from './packets/PACKET';
import { sendRequest } from './sendRequest';

const { CZ } = PACKET;

/** After this time, a ping counts as lost when the next one is sent. */
const LOST_MS = 5000;

/** Whether a map server of the chosen game server has answered a ping. */
const server = spans.server.keep(() => ({ answersPings: false }));
const answered = new Emitter();
let connectedAt = 0;
/** Counts of pings. The server answers them in order. */
let sentPings = 0;
let answeredPings = 0;

function ping(): void {
    if (ConfigStore.get<unknown>('sec_HBT', null)) sendRequest(CZ.HBT);
    const { ping: last } = Session;
    const clientTime = clock.now() - connectedAt;
    const isAwaited = answeredPings < sentPings;
    const isLost = isAwaited && clientTime - last.pingTime > LOST_MS;
    if (isLost) console.warn('[Network] The server did not answer the previous PING!');
    // The answers can't be told apart. So the round trip is measured only when no other ping is on its way.
    if (isLost || !isAwaited) Object.assign(last, { pingTime: clientTime, returned: false });
    sentPings++;
    sendRequest(CZ.REQUEST_TIME, { clientTime });
}

/** Forgets the pings that were on their way when a connection ended. They get no answer. */
export function forgetLostPings(): void {
    answeredPings = sentPings;
}

/** Starts the regular pings on a new map connection. */
export function startKeepAlive(): void {
    connectedAt = clock.now();
    forgetLostPings();
    NetworkManager.setPing(ping);
}

/** Whether `onceHandled` can tell anything: the player is on a map, and its server has answered a ping before. */
export const canAskWhatIsHandled = (): boolean => Session.Playing && server.answersPings;

/**
 * Calls back when the map server has handled everything that was sent to it so far. It answers in order, so it has done
 * so when it answers a ping that is sent now. Returns a function that cancels this.
 */
export function onceHandled(callback: () => void): () => void {
    ping();
    const ownPing = sentPings;
    const stop = answered.on(() => {
        if (answeredPings < ownPing) return;
        stop();
        callback();
    });
    return stop;
}

/** Handles the answer to a ping. `time` is the server's time at the moment of its answer. */
export function onServerTime({ time }: { readonly time: number }): void {
    const { ping: last } = Session;
    const now = clock.now();
    const isMeasured = !last.returned;
    if (isMeasured) {
        last.returned = true;
        last.pongTime = now - connectedAt;
        last.value = last.pongTime - last.pingTime;
    }
    // The answer to a ping that wasn't measured can be far younger than half the last round trip. Units would then run
    // ahead of where the server has them. A recording has answers without pings.
    if (isMeasured || answeredPings === sentPings) {
        Session.serverTick = time + last.value / 2;
        last.toldAt = now;
    }
    server.answersPings = true;
    answeredPings = Math.min(answeredPings + 1, sentPings);
    answered.emit();
}
