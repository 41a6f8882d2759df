/*
 * Carries the player from the opened connection to the character server up to the start of the
 * map. `init` remembers the server, hooks the replies and connects; the entry request goes out
 * once the connection is open, and its answer wires up and shows the character select. From there
 * the player's choices send requests, and the hooked replies move the windows on, until a map
 * server is announced and `MapEngine` takes over. `reload` closes the connection and runs `init`
 * again with the remembered server.
 */
import { JoystickUI } from '../../controls/gamepad/JoystickUI/JoystickUI';
import type { CharacterInfo } from '../../core/state/CharacterInfo';
import { Session } from '../../core/state/Session';
import { spans } from '../../core/state/spans';
import { getMessage } from '../../db/lookups/messages';
import { Entity } from '../../entities/Entity';
import { AwaitedAnswer } from '../../network/AwaitedAnswer';
import { handle, hookPackets } from '../../network/hookPackets';
import { NetworkManager } from '../../network/NetworkManager';
import type { ServerAddress } from '../../network/packets/layout/serverAddress';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { character } from '../../player/status/character';
import { LoadingScreen } from '../../renderer/screens/LoadingScreen';
import { UIManager } from '../../ui/window/UIManager';
import { UIVersionSelector } from '../../ui/window/UIVersionSelector';
import { CharCreate } from '../../windows/login/CharCreate/CharCreate';
import { CharSelect } from '../../windows/login/CharSelect/CharSelect';
import { WinLoading } from '../../windows/login/WinLoading';
import { GameEngine } from '../GameEngine';
import { saveKeys } from '../leaveAccount';
import { returnToLogin } from '../login/returnToLogin';
import { MapEngine } from '../map/MapEngine';
import { mapWindows } from '../map/mapWindows';
import {
    CREATION_REFUSALS,
    ENTRY_REFUSALS,
    getRefusalText,
    type Refusal,
    type RefusalTable,
    SELECTION_REFUSALS,
} from '../refusals';
import { ServerConnection } from '../ServerConnection';
import { leaveScene, playButtonSound, playTitleMusic } from '../titleScreen';
import { waitForDatabase } from '../waitForDatabase';
import { CharacterDeletion } from './CharacterDeletion';
import { PinExchange } from './PinExchange';

const MAP_NOT_ACCESSIBLE_MESSAGE = 1811;

interface Entry {
    readonly TotalSlotNum?: number;
    readonly PremiumStartSlot?: number;
    readonly charInfo?: CharacterInfo[];
}

interface MapServer {
    readonly GID: number;
    readonly mapName: string;
    readonly addr: ServerAddress;
}

/**
 * Set by `init` and kept while the player is on the map, so that `reload` can come back to it.
 * While it is undefined, `reload` falls back to `GameEngine.reload`.
 */
let server: ServerAddress | undefined;

spans.account.onEnd(() => {
    server = undefined;
});

/**
 * The session values are copied before the reader is registered. The request therefore carries the
 * AID held so far, whenever the reader stores the number that the server sends.
 */
function sendCredentials(): void {
    const { AID, AuthCode, UserLevel: userLevel, LangType: clientType, Sex } = Session;
    NetworkManager.read((reader) => {
        Session.AID = reader.readInt();
    });
    sendRequest(PACKET.CH.ENTER, { AID, AuthCode, userLevel, clientType, Sex });
}

/** The wait for the characters, which newer servers send only after the entry. */
const listing = new AwaitedAnswer(undefined, () => CharSelect.setLoading(false));

/**
 * Serves both ways in which the characters can arrive: within the entry itself, or in a later
 * packet.
 */
function endListing(): void {
    listing.settle();
    CharSelect.setLoading(false);
}

function onEntered(entry: Entry): void {
    NetworkManager.setPing(() => sendRequest(PACKET.CZ.PING, { AID: Session.AID }));
    WinLoading.hide();
    CharSelect.onExitRequest = returnToLogin;
    CharSelect.onConnectRequest = selectCharacter;
    CharSelect.onCreateRequest = openCreation;
    // `ask` returns a function that closes its questions. The stay span owns it, so the questions
    // don't outlast the stay.
    CharSelect.onDeleteRequest = (GID) => void spans.stay.own(CharacterDeletion.ask(GID));
    CharSelect.show();
    CharSelect.setInfo({ ...entry, sex: Session.Sex });
    // Only a missing list starts the wait. An empty array is truthy, so an account without
    // characters counts as answered.
    if (entry.charInfo) endListing();
    else listing.ask(() => CharSelect.setLoading(true));
    if (MapEngine.needsUIVerUpdate) mapWindows.prepareAhead();
}

/**
 * Leaves the loading window up until the server answers. A map server leads on into the map,
 * `onMapNotAccessible` brings the character select back, and a refusal ends the connection.
 */
function selectCharacter(chosen: CharacterInfo): void {
    playButtonSound();
    CharSelect.hide();
    WinLoading.show();
    Session.Entity = new Entity(chosen);
    character.update({ zeny: chosen.money });
    sendRequest(PACKET.CH.SELECT_CHAR, { CharNum: chosen.CharNum });
}

const creation = new AwaitedAnswer(() => CharCreate.queryAll('.make'));
/** The slot for which the creation window was opened last. */
let creationSlot = -1;

function openCreation(CharNum: number): void {
    creationSlot = CharNum;
    CharSelect.hide();
    CharCreate.setAccountSex(Session.Sex);
    // `onCharacters` calls this handler too, when the slot turns out to be taken.
    CharCreate.onExitRequest = () => {
        CharCreate.hide();
        CharSelect.show();
    };
    CharCreate.onCharCreationRequest = (name, Str, Agi, Vit, Int, Dex, Luk, head, headPal, Job, Sex) => {
        const stats = { Str, Agi, Vit, Int, Dex, Luk };
        // `??` replaces only null and undefined, so a `Sex` of 0 from the window is kept and not
        // overwritten by the account's.
        const look = { head, headPal, Job: Job ?? 0, Sex: Sex ?? Session.Sex };
        creation.ask(() => sendRequest(PACKET.CH.MAKE_CHAR, { name, CharNum, ...stats, ...look }));
    };
    CharCreate.show();
}

/**
 * The character is added even if the creation window is closed by now, so the list is right when
 * the player looks at it. An answer without `charinfo` still closes the window.
 */
function onCreated({ charinfo }: { readonly charinfo?: CharacterInfo }): void {
    creation.settle();
    if (charinfo) CharSelect.addCharacter(charinfo);
    // The player may have closed the creation window meanwhile. The answer must not open the character select then.
    if (!CharCreate.isShown) return;
    CharCreate.hide();
    CharSelect.show();
}

/**
 * The message is dropped only if no request was waiting and the window is closed. `settle` comes
 * first in the condition, so the wait ends even while the window is open.
 */
function onCreationRefused(refusal: Refusal): void {
    // If a request was sent twice, the first one creates the character, and the second is refused because the name is
    // taken. The player needn't hear of that.
    if (!creation.settle() && !CharCreate.isShown) return;
    UIManager.showMessageBox(getRefusalText(CREATION_REFUSALS, refusal), 'ok', undefined, false, 'screen');
}

function onCharacters({ charInfo }: { readonly charInfo: readonly CharacterInfo[] }): void {
    endListing();
    for (const character of charInfo) CharSelect.addCharacter(character);
    // While the line stalled, the slot looked empty.
    const isTaken = charInfo.some(({ CharNum }) => CharNum === creationSlot);
    // For example, the player opens creation for slot 2 before the list is complete. If a
    // character with `CharNum` 2 then arrives, the creation window gives way to the character
    // select.
    if (isTaken && CharCreate.isShown) CharCreate.onExitRequest();
}

function requestPages({ TotalCnt }: { readonly TotalCnt: number }): void {
    // A count of 3 sends three requests at once, and a count of 0 still sends one. The requests
    // carry no page number.
    for (let page = 0; page < Math.max(TotalCnt, 1); page++) sendRequest(PACKET.CH.CHARLIST_REQ);
}

function onMapNotAccessible(): void {
    // Undoes what `selectCharacter` did to the windows. The connection stays open, so the player
    // can choose another character.
    const goBack = () => {
        WinLoading.hide();
        CharSelect.show();
    };
    UIManager.showMessageBox(getMessage(MAP_NOT_ACCESSIBLE_MESSAGE), 'ok', goBack, true);
}

function onMapServer({ GID, addr, mapName }: MapServer): void {
    // `Session.GID` is set only when the databases are ready, immediately before the map starts.
    // Until then the session keeps its former value.
    const enterMap = () => {
        Session.GID = GID;
        MapEngine.init(addr.ip, addr.port, mapName);
    };
    const giveUp = () =>
        UIManager.showMessageBox('Failed loading databases, please restart the game', 'ok', () => CharEngine.reload());
    spans.stay.own(waitForDatabase(enterMap, giveUp));
}

function hookReplies(): void {
    const { HC } = PACKET;
    // Builds a handler for one table of refusals. These refusals end the connection through
    // `ServerConnection.fail`, whereas a refused creation only shows a message and lets the player
    // try again.
    const refuse = (table: RefusalTable) => (refusal: Refusal) => ServerConnection.fail(getRefusalText(table, refusal));
    hookPackets([
        handle([HC.ACCEPT_ENTER_NEO_UNION, HC.ACCEPT_ENTER_NEO_UNION_HEADER], onEntered),
        handle([HC.ACCEPT_ENTER_NEO_UNION_LIST, HC.ACCEPT_ENTER_NEO_UNION_LIST2], onCharacters),
        handle(HC.CHARLIST_NOTIFY, requestPages),
        handle(HC.REFUSE_ENTER, refuse(ENTRY_REFUSALS)),
        handle(HC.REFUSE_SELECTCHAR, refuse(SELECTION_REFUSALS)),
        handle([HC.ACCEPT_MAKECHAR_NEO_UNION, HC.ACCEPT_MAKECHAR], onCreated),
        handle(HC.REFUSE_MAKECHAR, onCreationRefused),
        handle(HC.NOTIFY_ACCESSIBLE_MAPNAME, onMapNotAccessible),
        handle(HC.SECOND_PASSWD_LOGIN, PinExchange.onRequest),
        handle([HC.NOTIFY_ZONESVR, HC.NOTIFY_ZONESVR2], onMapServer),
    ]);
    CharacterDeletion.hookReplies();
}

/** The talk with the character server: listing, creating, deleting and choosing, up to the hand-over to the map. */
export const CharEngine = {
    /** Whether there is a character server to return to. A recording has none. */
    get hasServer(): boolean {
        return server !== undefined;
    },

    init(entry: ServerAddress): void {
        playTitleMusic();
        // Compares object identity, and so must run before `server` is replaced. `reload` passes
        // the remembered object and leaves the flag alone; another object sets it, even with an
        // equal address.
        if (entry !== server) MapEngine.needsUIVerUpdate = true;
        server = entry;
        UIVersionSelector.selectAllChar();
        PinExchange.reset();
        // The replies are hooked before the connection opens, so that no early answer arrives
        // without a handler.
        hookReplies();
        ServerConnection.open('characters', entry.ip, entry.port, sendCredentials);
        JoystickUI.onRestore();
    },

    /**
     * Leaves the character, and enters the same character server again. A recording has no server, and ends at the
     * title.
     */
    reload(): void {
        // The constant keeps its checked type inside `enterAgain`, which runs later, when `server`
        // itself could have changed.
        const entry = server;
        if (!entry) {
            GameEngine.reload();
            return;
        }
        NetworkManager.close();
        saveKeys();
        // Ends what belongs to this stay, such as open deletion questions or a wait for the
        // databases. The account span goes on, because its end would clear `server`.
        spans.stay.end();
        UIManager.removeComponents();
        const enterAgain = () => {
            leaveScene();
            CharEngine.init(entry);
        };
        // The scene is left and the server entered again only after the login background is set.
        // The binding ties this late step to the current account.
        LoadingScreen.setLoginBackground(spans.account.bind(enterAgain));
    },
};
