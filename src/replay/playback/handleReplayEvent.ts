/*
 * Replays a single recorded interface event on the windows, the chat, the music or the player's
 * target. An event starts with the packet id, its length and a code, two bytes each, and its
 * payload follows. handleReplayEvent checks the length, moves a reader to the code and looks up
 * the action in EVENTS. The action goes on reading where the code ended, so the order of its reads
 * is the layout of the payload. Some codes only leave a line in the debug log.
 */
import { BinaryReader } from '../../core/bytes/BinaryReader';
import { EntityManager } from '../../entities/EntityManager';
import { getPlayer } from '../../entities/getPlayer';
import { chatLog } from '../../player/chat/chatLog';
import { ChatType } from '../../player/chat/lineKinds';
import { BGM } from '../../renderer/audio/BGM';
import { showItemDetails } from '../../windows/items/ItemInfo/itemDetails';
import { Navigation } from '../../windows/navigation/Navigation/Navigation';
import { replayDebugLog } from '../replayDebugLog';
import { moveWindow, withWindow } from './recordedWindows';

/** The packet id of stream records about windows and other parts of the interface that the recorded player used. */
export const REPLAY_EVENT_ID = 0x08ae;
/**
 * Two bytes each for packet id, length and event code. The minimum lengths in EVENTS include them,
 * so an event with one 16-bit window index needs 6 + 2 = 8.
 */
const HEAD_BYTES = 6;
/**
 * Together with the header this gives the minimum of 22 for the two map events.
 */
const MAP_NAME_BYTES = 16;

/**
 * The codes 910 to 912 have two names each. EVENTS is keyed by number, so one entry serves both
 * names.
 */
const ReplayEventCode = {
    WINDOW_MOVE: 900,
    ITEM_DESC: 901,
    WINDOW_MSG: 902,
    SET_TARGET: 903,
    SET_MAP_INFO: 904,
    MAP_TRANSITION: 905,
    SET_BGM_AMBIENT: 906,
    SET_SESSION_TEXT: 907,
    NAVIGATION_MSG: 908,
    MAKE_WINDOW: 909,
    NAVI_PATH: 910,
    NAVI_WAYPOINT: 911,
    NAVI_TARGET: 912,
    NAVIGATION_PATH: 910,
    NAVIGATION_ARROW: 911,
    NAVIGATION_ACTIVE: 912,
    WINDOW_ACTION: 913,
    CLOSE_WINDOW: 914,
} as const;

/**
 * Reads up to the end of the declared length, because the reader holds no bytes beyond it.
 */
const readRest = (r: BinaryReader) => r.readBinaryString(r.length - r.tell());
const log = (line: string) => replayDebugLog(`[ReplayEvent] ${line}`);
const showTargetCell = (r: BinaryReader) => Navigation.setTargetCoordinatesText(r.readUShort(), r.readUShort());

function addMessage(r: BinaryReader): void {
    r.readUShort(); // unused field
    chatLog.add(readRest(r), ChatType.INFO);
}

/**
 * An id of 0 clears the target. Without a player the event has no effect.
 */
function setTarget(r: BinaryReader): void {
    const id = r.readULong();
    const player = getPlayer();
    if (player) player.target = id === 0 ? null : EntityManager.get(id);
}

const open = (r: BinaryReader) =>
    withWindow(r.readUShort(), (window) => window.show(), '[ReplayEvent] MAKE_WINDOW error for');
/**
 * Hides the window only if it is shown. Errors are caught and logged in withWindow, as for
 * opening.
 */
const close = (r: BinaryReader) =>
    withWindow(r.readUShort(), (window) => window.isShown && window.hide(), '[ReplayEvent] CLOSE_WINDOW error for');

const Code = ReplayEventCode;

/**
 * Interface events by code, each with its minimum length (header included) and its action. Shorter events are ignored.
 */
const EVENTS: Readonly<Record<number, readonly [minimum: number, act: (r: BinaryReader) => void] | undefined>> = {
    [Code.WINDOW_MOVE]: [12, (r) => moveWindow(r.readUShort(), r.readShort(), r.readShort())],
    [Code.ITEM_DESC]: [10, (r) => showItemDetails({ ITID: r.readULong(), IsIdentified: true })],
    [Code.WINDOW_MSG]: [9, addMessage],
    [Code.SET_TARGET]: [10, setTarget],
    [Code.SET_MAP_INFO]: [22, (r) => log(`SET_MAP_INFO: ${r.readBinaryString(MAP_NAME_BYTES)}`)],
    [Code.MAP_TRANSITION]: [22, (r) => log(`MAP_TRANSITION: ${r.readBinaryString(MAP_NAME_BYTES)}`)],
    [Code.SET_BGM_AMBIENT]: [7, (r) => BGM.play(readRest(r))],
    [Code.SET_SESSION_TEXT]: [7, (r) => log(`SET_SESSION_TEXT: ${readRest(r)}`)],
    [Code.MAKE_WINDOW]: [8, open],
    [Code.NAVI_PATH]: [10, showTargetCell],
    [Code.NAVI_WAYPOINT]: [10, showTargetCell],
    [Code.NAVI_TARGET]: [10, showTargetCell],
    [Code.WINDOW_ACTION]: [10, (r) => log(`WINDOW_ACTION: win=${r.readUShort()}, action=${r.readUShort()}`)],
    [Code.CLOSE_WINDOW]: [8, close],
};

/** Handles an interface event. It never throws, so that a damaged event doesn't stop the stream. */
export function handleReplayEvent(bytes: Uint8Array): void {
    if (bytes.length < HEAD_BYTES) return;
    // The length is little-endian: the bytes 0x0c 0x00 mean 12.
    const length = bytes[2] | (bytes[3] << 8);
    // A length below 6 would cut off the code, and one above the available bytes means that the
    // event is incomplete.
    if (length < HEAD_BYTES || length > bytes.length) return;
    const reader = new BinaryReader(bytes.slice(0, length));
    reader.seek(4);
    const code = reader.readUShort();
    // An unknown code gets a minimum of 0, so that its log line passes the length check below.
    const [minimum, act] = EVENTS[code] ?? [0, () => log(`Unhandled subOpCode: ${code}`)];
    try {
        if (length >= minimum) act(reader);
    } catch (error) {
        console.warn('[ReplayPlayer] Error handling replay event:', error);
    }
}
