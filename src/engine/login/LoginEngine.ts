import { TextEncoding } from '../../core/bytes/TextEncoding';
import { Thread } from '../../core/files/Thread';
import { ConfigStore } from '../../core/state/ConfigStore';
import { hasFeature } from '../../core/state/features';
import { PACKETVER } from '../../core/state/PACKETVER';
import { Session } from '../../core/state/Session';
import { spans } from '../../core/state/spans';
import { DBManager } from '../../db/DBManager';
import { getMessage } from '../../db/lookups/messages';
import { handle, hookPackets } from '../../network/hookPackets';
import { NetworkManager } from '../../network/NetworkManager';
import type { CharacterServer } from '../../network/packets/connection/accountServer';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { loadHotkeys } from '../../player/skills/hotkeySync';
import { BGM } from '../../renderer/audio/BGM';
import { LoadingScreen } from '../../renderer/screens/LoadingScreen';
import { UIManager } from '../../ui/window/UIManager';
import { WinList } from '../../windows/login/WinList/WinList';
import { WinLoading } from '../../windows/login/WinLoading';
import { WinLogin } from '../../windows/login/WinLogin/WinLogin';
import { CharEngine } from '../characters/CharEngine';
import { GameEngine } from '../GameEngine';
import { leaveAccount } from '../leaveAccount';
import { PluginManager } from '../PluginManager';
import {
    BANS,
    getRefusalText,
    LOGIN_REFUSALS,
    type Refusal,
    type RefusalTable,
    TAREN_REFUSALS,
    TAREN_REFUSALS2,
    USA_REFUSALS,
} from '../refusals';
import { ServerConnection } from '../ServerConnection';
import { TaskQueue } from '../TaskQueue';
import { leaveScene, loadFirstTables, playButtonSound } from '../titleScreen';
import { createLoginRequest } from './createLoginRequest';
import { returnToLogin, showLoginWindow } from './returnToLogin';
import { isSameAddress, type ServerEntry } from './serverList';

const DEFAULT_LANGUAGE = 1;
const LOG_STYLE = 'color:#007000';
const ENCRYPTION_FAILED = 'Rijndael encryption failed. Check rijndaelKey and rijndaelChain config.';

const MESSAGE = { NEW_WORLD: 482, PLAYER_COUNT: 483, WORLD_CLOSED: 484 } as const;

interface Acceptance {
    readonly AuthCode: number;
    readonly AID: number;
    readonly userLevel: number;
    readonly Sex: number;
    readonly webAuthToken?: string;
    readonly ServerList: readonly CharacterServer[];
}

let server: ServerEntry | undefined;
/** The server whose game files are loaded. */
let loadedServer: ServerEntry | undefined;
let userId = '';
/** The client date before a server was chosen, for servers without a date. */
let commonDate = 0;
/**
 * Whether the automatic login has happened. A server's own `autoLogin` can't be removed from the configuration, so this
 * stops a second one.
 */
let hasLoggedInByItself = false;

function logIn(id: string, password: string): void {
    const target = server;
    if (!target) return;
    playButtonSound();
    WinLogin.hide();
    WinLoading.show();
    userId = id;
    ServerConnection.open('account', target.address, Number(target.port), () => {
        const request = createLoginRequest(target, id, password);
        if (request) NetworkManager.sendPacket(request);
        else ServerConnection.fail(ENCRYPTION_FAILED, UIManager.showErrorBox);
    });
}

function describeWorld({ name, property, state, usercount }: CharacterServer): string {
    const title = property ? `${getMessage(MESSAGE.NEW_WORLD)} ${name}` : name;
    if (state) return title + getMessage(MESSAGE.WORLD_CLOSED);
    return `${title} ${getMessage(MESSAGE.PLAYER_COUNT).replace('%d', String(usercount))}`;
}

function enterWorld(world: CharacterServer): void {
    WinLoading.show();
    Session.ServerName = world.name;
    void loadHotkeys();
    CharEngine.init(world);
}

function offerWorlds(worlds: readonly CharacterServer[]): void {
    WinList.onIndexSelected = (index) => {
        playButtonSound();
        WinList.hide();
        enterWorld(worlds[index]);
    };
    WinList.onExitRequest = returnToLogin;
    WinList.show();
    WinList.setList(worlds.map(describeWorld));
}

function onAccepted({ AuthCode, AID, userLevel, Sex, webAuthToken, ServerList }: Acceptance): void {
    UIManager.removeComponents();
    Object.assign(Session, { AuthCode, AID, UserLevel: userLevel, Sex, WebToken: webAuthToken });
    NetworkManager.setPing(() => sendRequest(PACKET.CA.CONNECT_INFO_CHANGED, { ID: userId }));
    if (ServerList.length === 1 && ConfigStore.get('skipServerList')) enterWorld(ServerList[0]);
    else offerWorlds(ServerList);
}

function leaveForLogin(): void {
    leaveAccount();
    leaveScene();
    LoadingScreen.setLoginBackground();
    showLoginWindow();
}

/** Handles a ban, which any server can send, even during the game. */
function onBanned(ban: Refusal): void {
    ServerConnection.fail(getRefusalText(BANS, ban), (text) => UIManager.showErrorBox(text, leaveForLogin));
}

function hookReplies(): void {
    const { AC, SC } = PACKET;
    const refuse = (table: RefusalTable) => (refusal: Refusal) => ServerConnection.fail(getRefusalText(table, refusal));
    hookPackets([
        handle([hasFeature('webService') ? AC.ACCEPT_LOGIN3 : AC.ACCEPT_LOGIN], onAccepted),
        handle([AC.REFUSE_LOGIN, AC.REFUSE_LOGIN_R2, AC.REFUSE_LOGIN3, AC.REFUSE_LOGIN_EX], refuse(LOGIN_REFUSALS)),
        handle(AC.REFUSE_LOGIN_USA, refuse(USA_REFUSALS)),
        handle(AC.LOGIN_TAREN_REFUSE, refuse(TAREN_REFUSALS)),
        handle(AC.LOGIN_TAREN_REFUSE2, refuse(TAREN_REFUSALS2)),
        handle(SC.NOTIFY_BAN, onBanned),
    ]);
}

/** Applies a server's language, rules and client date. */
function useServer(entry: ServerEntry): void {
    if (!server) commonDate = PACKETVER.value;
    server = entry;
    ConfigStore.setServer(entry);
    Session.LangType = 'langtype' in entry ? Number.parseInt(String(entry.langtype), 10) : DEFAULT_LANGUAGE;
    Session.isRenewal = ConfigStore.get('renewal', false);
    const charset = TextEncoding.detectEncodingByLangtype(Session.LangType, ConfigStore.get('disableKorean', false));
    console.log(`%c[LOGIN] Game Mode: ${Session.isRenewal ? 'RENEWAL' : 'PRE-RENEWAL'}`, LOG_STYLE);
    console.log(`%c[LOGIN] Language Type: ${Session.LangType}`, LOG_STYLE);
    console.log(`%c[LOGIN] Encoding: ${charset}`, LOG_STYLE);
    const date = String(ConfigStore.get('packetver'));
    if (/^[1-9]\d*$/.test(date)) PACKETVER.value = date;
    else if (commonDate) PACKETVER.value = commonDate;
}

/** Logs in with the configured account, but only once. Returns false if there is none. */
function logInByItself(): boolean {
    const account = ConfigStore.get('autoLogin');
    if (hasLoggedInByItself || !Array.isArray(account) || !account[0] || !account[1]) return false;
    hasLoggedInByItself = true;
    ConfigStore.set('autoLogin', undefined);
    logIn(String(account[0]), String(account[1]));
    return true;
}

function reloadTables(done: () => void): void {
    loadFirstTables(
        (onShown) => LoadingScreen.setLoginBackground(onShown),
        () => {
            LoadingScreen.setLoginBackground();
            done();
        },
    );
}

/** Talks to the account server, from the login window to the choice of a world. */
export const LoginEngine = {
    init(entry: ServerEntry): void {
        UIManager.removeComponents();
        if (server && entry !== server) spans.server.end();
        const lastDate = server && PACKETVER.value;
        useServer(entry);
        // The tables depend on the client date, and may already be loading for the last server.
        if (lastDate && PACKETVER.value !== lastDate) {
            Object.assign(DBManager, { isLoaded: false, startedLazyInit: false });
        }
        if (!PACKETVER.value) {
            console.error(`[LOGIN] The server "${entry.display ?? entry.address}" has no \`packetver\`.`);
            UIManager.showErrorBox('Sorry, no PACKETVER configs found.');
            return;
        }
        const queue = new TaskQueue();
        const remoteClient = ConfigStore.get('remoteClient', '');
        if (remoteClient) {
            Thread.send('SET_HOST', remoteClient);
            if (loadedServer && !isSameAddress(loadedServer, entry)) queue.add(() => reloadTables(queue.next));
        }
        loadedServer = entry;
        const extensions = ConfigStore.get<readonly string[]>('BGMFileExtension');
        if (extensions) BGM.setAvailableExtensions(extensions);
        Session.AdminList = entry.adminList ?? [];
        PluginManager.init();
        WinLogin.selectUIVersion();
        WinLogin.onConnectionRequest = logIn;
        WinLogin.onExitRequest = GameEngine.reload;
        LoadingScreen.setLoginBackground();
        hookReplies();
        queue.add(() => {
            if (!logInByItself()) showLoginWindow();
        });
        queue.run();
    },

    reload: returnToLogin,

    /** Returns to the login window from a map. */
    leaveMap: leaveForLogin,

    /** Sets the server to which the loaded game files belong. */
    setLoadedServer(entry: ServerEntry): void {
        loadedServer = entry;
    },
};
