import { MapControl } from '../../controls/map/MapControl';
import type { BinaryReader } from '../../core/bytes/BinaryReader';
import { clock } from '../../core/clock';
import { hasFeature } from '../../core/state/features';
import { Session } from '../../core/state/Session';
import { getMessage } from '../../db/lookups/messages';
import { handle, hookPackets, type PacketOf } from '../../network/hookPackets';
import { forgetLostPings, onServerTime, startKeepAlive } from '../../network/keepAlive';
import { NetworkManager } from '../../network/NetworkManager';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { MapScene } from '../../scene/MapScene';
import { ServerConnection } from '../ServerConnection';
import { onConfig, onConfigNotify } from './configFlags';
import { acceptEnter, changeMap, refillTables } from './enterMap';
import { startHandlerGroups } from './handlerGroups';
import { leaveMap } from './leaveMap';
import { mapWindows } from './mapWindows';
import { onWalkInput, stopWalkRepeat } from './walkRequests';

const { CZ, ZC } = PACKET;

const REFUSED_MESSAGE = 9;

/** The map that the previous server has announced. */
let announcedMap = '';
let hasStarted = false;

function takeAccountId(AID: number): void {
    Session.AID = AID;
    if (Session.Entity) Session.Entity.GID = AID;
}

function readAccountId(reader: BinaryReader): void {
    if (!hasFeature('accountIdPacket')) takeAccountId(reader.readULong());
}

function onConnected(): void {
    // Clears the name of the last map. A map with the same name on another server would not be loaded otherwise.
    MapScene.currentMap = '';
    const { AID, GID, AuthCode, Sex } = Session;
    sendRequest(CZ.ENTER, { AID, GID, AuthCode, Sex, clientTime: clock.now() });
    NetworkManager.read(readAccountId);
    startKeepAlive();
    Session.Playing = true;
}

function onServerMove({ addr, mapName }: PacketOf<typeof ZC.NPCACK_SERVERMOVE>): void {
    MapEngine.init(addr.ip, addr.port, mapName);
}

/** Runs once, when the player enters a map server for the first time. */
function start(): void {
    MapControl.init();
    MapControl.onRequestWalk = onWalkInput;
    MapControl.onRequestStopWalk = stopWalkRepeat;
    MapScene.prepareLoad = refillTables;
    MapScene.onUncovered(mapWindows.append);
    NetworkManager.onResumed(forgetLostPings);
    hookPackets([
        handle(ZC.AID, ({ AID }) => takeAccountId(AID)),
        handle([ZC.ACCEPT_ENTER, ZC.ACCEPT_ENTER2, ZC.ACCEPT_ENTER3], (packet) => acceptEnter(packet, announcedMap)),
        handle(ZC.NPCACK_MAPMOVE, changeMap),
        handle([ZC.NPCACK_SERVERMOVE, ZC.NPCACK_SERVERMOVE2], onServerMove),
        handle(ZC.ACCEPT_QUIT, leaveMap.exitToServerList),
        handle(ZC.REFUSE_QUIT, leaveMap.onRefusal),
        handle(ZC.RESTART_ACK, leaveMap.onRestartAck),
        handle(ZC.ACK_REQ_DISCONNECT, leaveMap.onDisconnectAck),
        handle(ZC.NOTIFY_TIME, onServerTime),
        handle(ZC.PING_LIVE, () => sendRequest(CZ.PING_LIVE)),
        handle([ZC.CONFIG_NOTIFY, ZC.CONFIG_NOTIFY2, ZC.CONFIG_NOTIFY3, ZC.CONFIG_NOTIFY4], onConfigNotify),
        handle(ZC.CONFIG, onConfig),
        handle(ZC.REFUSE_ENTER, () => ServerConnection.fail(getMessage(REFUSED_MESSAGE))),
    ]);
}

/** The player's stay on a map server. */
export class MapEngine {
    /** Whether to choose the windows' layouts again, because the new server may use another client date. */
    static needsUIVerUpdate = false;

    /** Enters the map server at an address as servers announce it; the outcome arrives as packets. */
    static init(ip: number, port: number, mapName: string): void {
        announcedMap = mapName;
        ServerConnection.open('map', ip, port, onConnected);
        const isNewServer = MapEngine.needsUIVerUpdate || !hasStarted;
        if (isNewServer) mapWindows.chooseLayouts();
        if (!hasStarted) start();
        hasStarted = true;
        if (isNewServer) {
            startHandlerGroups();
            mapWindows.start();
            leaveMap.wireMenu();
        }
        MapEngine.needsUIVerUpdate = false;
    }
}
