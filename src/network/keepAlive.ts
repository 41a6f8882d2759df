import { clock } from '../core/clock';
import { Emitter } from '../core/Emitter';
import { ConfigStore } from '../core/state/ConfigStore';
import { Session } from '../core/state/Session';
import { spans } from '../core/state/spans';
import { NetworkManager } from './NetworkManager';
import { PACKET } from './packets/PACKET';
import { sendRequest } from './sendRequest';

const { CZ } = PACKET;

/** After this time, the server should have answered a ping. */
const LOST_MS = 5000;
/** Round trips may differ by this much. A far longer one has met a stall, of the line or of the page itself. */
const TOLERANCE_MS = 200;

/** Whether a map server of the chosen game server has answered a ping. */
const server = spans.server.keep(() => ({ answersPings: false }));
const answered = new Emitter();
let connectedAt = 0;
/** Counts of pings. The server answers them in order. */
let sentPings = 0;
let answeredPings = 0;
/** When the pings that are on their way were sent, oldest first, without those that count as lost. */
const awaited: number[] = [];
/** When the last answer came. */
let answeredAt = 0;
/** The last answer that was too late to be believed: when it came, and its round trip. */
let doubted = { at: 0, value: 0 };
/** Whether the line is to be measured. Then, a late answer makes the client ask again; otherwise it is ignored. */
let isMeasuring = false;

function ping(): void {
    // Nobody answers in a recording.
    if (Session.replayMeta) return;
    if (ConfigStore.get<unknown>('sec_HBT', null)) sendRequest(CZ.HBT);
    const now = clock.now();
    const clientTime = now - connectedAt;
    const lastSentAt = awaited.at(-1) ?? now;
    if (now - lastSentAt > LOST_MS) {
        console.warn('[Network] The server did not answer the previous PING!');
        // Without any answer since then, the line may only have stalled, and each ping will still get its own.
        if (answeredAt > lastSentAt) awaited.length = 0;
    }
    Object.assign(Session.ping, { pingTime: clientTime, returned: false });
    awaited.push(now);
    sentPings++;
    sendRequest(CZ.REQUEST_TIME, { clientTime });
}

function measure(): void {
    isMeasuring = true;
    ping();
}

/** Forgets the pings that were on their way when a connection ended. They get no answer. */
export function forgetLostPings(): void {
    answeredPings = sentPings;
    awaited.length = 0;
}

/** Starts the regular pings on a new map connection. */
export function startKeepAlive(): void {
    connectedAt = clock.now();
    forgetLostPings();
    isMeasuring = true;
    NetworkManager.setPing(measure);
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
    // A recording has answers without pings.
    const sentAt = awaited.shift() ?? now - last.value;
    answeredPings = Math.min(answeredPings + 1, sentPings);
    const value = now - sentAt;
    const isUsual = value <= last.value + TOLERANCE_MS;
    // Pings from before the last doubt may have met the same stall.
    const isFresh = isMeasuring && sentAt >= doubted.at;
    if (isUsual || (isFresh && Math.abs(value - doubted.value) <= TOLERANCE_MS)) {
        Object.assign(last, { pongTime: now - connectedAt, returned: true, value, toldAt: now });
        Session.serverTick = time + value / 2;
        doubted.value = 0;
        isMeasuring = false;
    } else if (isFresh) {
        // Nobody knows how much of a stall fell on the way back. If the next answer takes as long, the line is slow.
        doubted = { at: now, value };
        ping();
    }
    answeredAt = now;
    server.answersPings = true;
    answered.emit();
}
