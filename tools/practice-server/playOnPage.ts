/*
 * Drives the client's real network manager through one session: a refused login, a good one,
 * character select, map entry, a walk, name requests and leaving. Each step hands the next what it
 * needs, such as server addresses, account credentials and the character's GID. NetworkManager is
 * shared by all steps, so they run strictly one after another. An answer is hooked before its
 * request is sent, so that it can't slip by, and the collected answers are returned as plain data
 * for the caller to compare.
 */
import { ConfigStore } from '../../src/core/state/ConfigStore';
import { PACKETVER } from '../../src/core/state/PACKETVER';
import { NetworkManager } from '../../src/network/NetworkManager';
import type { Incoming } from '../../src/network/packets/layout/reply';
import type { ServerAddress } from '../../src/network/packets/layout/serverAddress';
import { PACKET } from '../../src/network/packets/PACKET';

const { AC, CA, CH, CZ, HC, ZC } = PACKET;

export interface PlayOptions {
    readonly socketProxy: string;
    readonly clientDate: number;
    readonly walkTo: [x: number, y: number];
}

interface Credentials {
    readonly AID: number;
    readonly AuthCode: number;
    readonly Sex: number;
}

/** Waits for the next packet of a kind. Call this before you send the request that the packet answers. */
const next = <T>(structure: Incoming<T>): Promise<T> =>
    new Promise((resolve) => NetworkManager.hookPacket(structure, resolve));

const connect = (host: string, port: number, isZone = false): Promise<void> =>
    new Promise((resolve, reject) => {
        // The manager reports success or failure through one callback, which becomes a resolved or
        // a rejected promise here.
        const done = (success: boolean) => (success ? resolve() : reject(new Error(`No connection to port ${port}`)));
        NetworkManager.connect(host, port, done, isZone);
    });

const connectTo = ({ ip, port }: ServerAddress, isZone = false) =>
    connect(NetworkManager.utils.longToIP(ip), port, isZone);

/** The account id that a server sends ahead of its first packet. */
const readAccountId = (): Promise<number> =>
    new Promise((resolve) => NetworkManager.read((r) => resolve(r.readUInt())));

function sendLogin(user: string, password: string): void {
    NetworkManager.sendPacket(Object.assign(new CA.LOGIN(), { ID: user, Passwd: password, Version: 25 }));
}

async function logIn(isRecent: boolean) {
    await connect('127.0.0.1', 6900);
    // The wrong password goes first, on the same connection as the right one. The second login
    // therefore also shows that a refusal leaves the connection usable.
    const refusal = next<{ ErrorCode: number }>(isRecent ? AC.REFUSE_LOGIN_R2 : AC.REFUSE_LOGIN);
    sendLogin('player', 'wrong');
    const { ErrorCode } = await refusal;
    const accepted = isRecent ? next(AC.ACCEPT_LOGIN3) : next(AC.ACCEPT_LOGIN);
    sendLogin('player', 'meadow');
    return { refusal: ErrorCode, account: await accepted };
}

async function chooseCharacter(server: ServerAddress, account: Credentials, isRecent: boolean) {
    await connectTo(server);
    const recentList = PACKETVER.value >= 20_211_103 ? HC.ACCEPT_ENTER_NEO_UNION_LIST2 : HC.ACCEPT_ENTER_NEO_UNION_LIST;
    const list = next(isRecent ? recentList : HC.ACCEPT_ENTER_NEO_UNION);
    // A recent server sends its list only when asked, after announcing the page count. This hook
    // does the asking, so without it the wait for the list would not end.
    NetworkManager.hookPacket(HC.CHARLIST_NOTIFY, () => NetworkManager.sendPacket(new CH.CHARLIST_REQ()));
    NetworkManager.sendPacket(Object.assign(new CH.ENTER(), account));
    // No await lies between sending and this call, so the raw read is in place before any answer
    // can be handled. Otherwise the bare account id would be taken for the start of a packet.
    const accountId = await readAccountId();
    const [character] = (await list).charInfo;
    // Hooked only now, because the map server is announced in reply to the selection below.
    const announced = isRecent ? next(HC.NOTIFY_ZONESVR2) : next(HC.NOTIFY_ZONESVR);
    NetworkManager.sendPacket(Object.assign(new CH.SELECT_CHAR(), { CharNum: character.CharNum }));
    return { accountId, character, map: await announced };
}

async function enterMap(server: ServerAddress, account: Credentials, GID: number, isRecent: boolean) {
    await connectTo(server, true);
    const accepted = isRecent ? next(ZC.ACCEPT_ENTER2) : next(ZC.ACCEPT_ENTER);
    // A recent map server sends the account id as a packet of its own, an older one as bare bytes
    // ahead of the first packet. Either way the wait starts before CZ.ENTER is sent.
    const accountId = isRecent ? next(ZC.AID).then(({ AID }) => AID) : readAccountId();
    const { AID, AuthCode, Sex } = account;
    NetworkManager.sendPacket(Object.assign(new CZ.ENTER(), { AID, GID, AuthCode, Sex }));
    return { accountId: await accountId, start: (await accepted).PosDir };
}

async function walk(dest: [number, number]) {
    const parameters: Record<number, number> = {};
    // Has to be hooked before CZ.NOTIFY_ACTORINIT, as the values are sent in reply to that. Each
    // report overwrites the former one for its varID, so the last value counts.
    NetworkManager.hookPacket(ZC.PAR_CHANGE, ({ varID, count }) => {
        parameters[varID] = count;
    });
    NetworkManager.sendPacket(new CZ.NOTIFY_ACTORINIT());
    const moved = next(ZC.NOTIFY_PLAYERMOVE);
    NetworkManager.sendPacket(Object.assign(new CZ.REQUEST_MOVE(), { dest }));
    const { moveStartTime, MoveData } = await moved;
    const time = next(ZC.NOTIFY_TIME);
    NetworkManager.sendPacket(new CZ.REQUEST_TIME());
    // The time is requested after the move has been answered, so a running server clock can't show
    // less than the start of the move.
    const clockRuns = (await time).time >= moveStartTime;
    // By now two further requests have been answered, which gives the parameters time to arrive.
    // One that was not reported would be undefined here.
    return { walk: MoveData.slice(0, 4), clockRuns, hp: [parameters[5], parameters[6]] };
}

async function askNames(AID: number, GID: number, isRecent: boolean): Promise<string[]> {
    const name = next<{ CName: string }>(isRecent ? ZC.ACK_REQNAMEALL2 : ZC.ACK_REQNAME);
    // The second request doesn't wait for the first answer. Both replies are told apart by their
    // kind, and both are awaited at the end.
    NetworkManager.sendPacket(Object.assign(new CZ.REQNAME(), { AID }));
    const characterName = next<{ CName: string }>(isRecent ? ZC.ACK_REQNAME_BYGID2 : ZC.ACK_REQNAME_BYGID);
    NetworkManager.sendPacket(Object.assign(new CZ.REQNAME_BYGID(), { GID }));
    return [(await name).CName, (await characterName).CName];
}

async function leaveMap() {
    // Type 0 brings the character to its save point, and type 1 goes back to the character select.
    // The first move must be over before the second request, or its answer could be missed.
    const moved = next(ZC.NPCACK_MAPMOVE);
    NetworkManager.sendPacket(Object.assign(new CZ.RESTART(), { type: 0 }));
    const { mapName, xPos, yPos } = await moved;
    const restarted = next(ZC.RESTART_ACK);
    NetworkManager.sendPacket(Object.assign(new CZ.RESTART(), { type: 1 }));
    const { type } = await restarted;
    const quit = next(ZC.ACCEPT_QUIT);
    NetworkManager.sendPacket(new CZ.REQUEST_QUIT());
    await quit;
    // Closes only after the server has accepted the quit, as the answer would be lost otherwise.
    NetworkManager.close();
    return { savePoint: [mapName, xPos, yPos], restart: type };
}

async function play({ clientDate, walkTo }: PlayOptions) {
    const isRecent = clientDate >= 20_180_307;
    const { refusal, account } = await logIn(isRecent);
    const [server] = account.ServerList;
    const chosen = await chooseCharacter(server, account, isRecent);
    const { GID, mapName, addr } = chosen.map;
    const { name, level, hp, maxhp, Luk, CharNum } = chosen.character;
    const entered = await enterMap(addr, account, GID, isRecent);
    // Properties of an object literal are evaluated from top to bottom, so this order is the order
    // of play: walk, ask for names, leave. leaveMap has to stay last because it closes the
    // connection.
    return {
        refusal,
        servers: account.ServerList.map((known) => `${known.name}:${known.port}`),
        character: { name, level, hp, maxhp, Luk, CharNum },
        accountIds: [account.AID, chosen.accountId, entered.accountId],
        map: `${mapName}:${addr.port}`,
        start: entered.start,
        ...(await walk(walkTo)),
        names: await askNames(account.AID, GID, isRecent),
        ...(await leaveMap()),
    };
}

/** Plays a short session with the client's network manager and returns the servers' answers. Runs on a page. */
export function playOnPage(options: PlayOptions): ReturnType<typeof play> {
    // The proxy and the client date must be set before play starts, which connects at once and
    // picks packets by date.
    ConfigStore.set('socketProxy', options.socketProxy);
    PACKETVER.value = options.clientDate;
    // Without this, a dropped connection would leave play waiting for an answer that can't come.
    // Once play has settled, a later rejection changes nothing, as the race is decided.
    const lost = new Promise<never>((_, reject) => {
        NetworkManager.onDisconnect = () => reject(new Error('A server closed the connection'));
    });
    return Promise.race([play(options), lost]);
}
