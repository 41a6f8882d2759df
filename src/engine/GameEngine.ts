import { after } from '../core/after';
import { BrowserContext } from '../core/BrowserContext';
import { Disposables } from '../core/Disposables';
import { Client } from '../core/files/Client';
import { Thread } from '../core/files/Thread';
import { listen } from '../core/listen';
import { ConfigStore } from '../core/state/ConfigStore';
import { DBManager } from '../db/DBManager';
import { DesktopShellSocket } from '../network/DesktopShellSocket';
import { NetworkManager } from '../network/NetworkManager';
import { BGM } from '../renderer/audio/BGM';
import { Sound } from '../renderer/audio/Sound';
import { Cursor } from '../renderer/cursor/Cursor';
import { Renderer } from '../renderer/frame/Renderer';
import { LoadingScreen } from '../renderer/screens/LoadingScreen';
import { Scrollbar } from '../ui/elements/Scrollbar';
import { UIManager } from '../ui/window/UIManager';
import { Intro } from '../windows/login/Intro/Intro';
import { IntroPreloader } from '../windows/login/Intro/IntroPreloader';
import { WinList } from '../windows/login/WinList/WinList';
import { WinLogin } from '../windows/login/WinLogin/WinLogin';
import { ConsoleManager } from './ConsoleManager';
import { leaveAccount } from './leaveAccount';
import { LoginEngine } from './login/LoginEngine';
import { isSameAddress, loadServerList, type ServerEntry } from './login/serverList';
import { TaskQueue } from './TaskQueue';
import { clearScreen, leaveScene, loadFirstTables, playButtonSound, playTitleMusic } from './titleScreen';

/** Lets the login window appear before the game's own pointer is prepared. */
const CURSOR_DELAY_MS = 200;
const TITLE_PICTURE = 'bgi_temp.bmp';

let servers: readonly ServerEntry[] = [];
let lastChosen: ServerEntry | undefined;
let isWorkerReady = false;

const showTitlePicture = (done: () => void) => LoadingScreen.setImage(TITLE_PICTURE, done);

function startWorker(done: () => void): void {
    if (isWorkerReady) {
        done();
        return;
    }
    Thread.hook('THREAD_ERROR', (values) => console.warn(...values));
    Thread.hook('THREAD_LOG', (values) => console.log(...values));
    Thread.hook('THREAD_READY', () => {
        isWorkerReady = true;
        done();
    });
    Thread.init();
}

function openGameFiles(done: () => void): void {
    Client.onFilesLoaded = (archiveCount) => {
        if (archiveCount || ConfigStore.get('remoteClient') || DesktopShellSocket.isSupported()) {
            done();
            return;
        }
        alert('No client to initialize Quillweb');
        Intro.hide();
        Intro.show();
    };
    // The intro screen needs this even when it is skipped at first: if the game's files are missing, the start ends at
    // this screen, where the player chooses them.
    Intro.onFilesSubmit = Client.init;
    if (ConfigStore.get('skipIntro')) {
        void Client.init([]);
        return;
    }
    IntroPreloader.add();
    Intro.show();
}

/** Creates the game's own pointer as soon as a mouse moves or a gamepad is connected. Most phones never need it. */
function startCursor(): void {
    const waiting = new Disposables();
    const build = () => {
        waiting.dispose();
        Cursor.init();
    };
    waiting.add(listen(window, 'gamepadconnected', build));
    const onPointerMove = ({ pointerType }: PointerEvent) => pointerType === 'mouse' && build();
    waiting.add(listen(window, 'pointermove', onPointerMove));
    // A gamepad that was already used on the start page sends no event any more, so it is looked for here.
    if (navigator.getGamepads?.().some(Boolean)) build();
}

/** Loads everything that depends on a server's game files. This runs again for a server at another address. */
function loadGame(lastStep: () => void): void {
    const queue = new TaskQueue();
    queue.add(() => openGameFiles(queue.next));
    queue.add(() => {
        IntroPreloader.remove();
        // The screen is still empty, so there is nothing to fade.
        if (!Intro.isShown) LoadingScreen.startBlack();
        loadFirstTables(showTitlePicture, queue.next);
        // The login window is built while the tables load. A server that is chosen later may need another layout.
        WinLogin.selectUIVersion();
        WinLogin.prepare();
    });
    queue.add(() => {
        Thread.send('CLIENT_FILES_ALIAS', DBManager.mapalias);
        loadServerList((list) => {
            servers = list;
            queue.next();
        });
    });
    queue.add(() => {
        lastStep();
        // Nothing waits for the game's own scrollbars and pointer. Until they load, the browser's are used.
        void Scrollbar.init();
        after(CURSOR_DELAY_MS, startCursor);
    });
    queue.run();
}

function showTitleScreen(): void {
    if (servers.length === 0) {
        UIManager.showMessageBox('Sorry, no server found.', 'ok', GameEngine.init);
    } else if (servers.length === 1 && ConfigStore.get('skipServerList')) {
        LoginEngine.init(servers[0]);
    } else {
        WinList.show();
        WinList.setList(servers.map(({ display }) => display ?? ''));
    }
    leaveScene();
}

function showTitle(): void {
    BGM.setAvailableExtensions(ConfigStore.get('BGMFileExtension', ['mp3']));
    playTitleMusic();
    clearScreen();
    // The login shows its worlds in the same window as the servers, and sets its own callbacks there. The servers'
    // callbacks must be set before the title picture is requested, because a cached picture shows the servers at once.
    WinList.onIndexSelected = selectServer;
    WinList.onExitRequest = leaveServerList;
    showTitlePicture(showTitleScreen);
}

function selectServer(index: number): void {
    const server = servers[index];
    const enter = () => {
        lastChosen = server;
        WinList.hide();
        LoginEngine.init(server);
    };
    playButtonSound();
    if (!lastChosen || isSameAddress(lastChosen, server)) {
        enter();
        return;
    }
    UIManager.removeComponents();
    NetworkManager.close();
    loadGame(() => {
        LoginEngine.setLoadedServer(server);
        enter();
    });
}

function leaveServerList(): void {
    Sound.stop();
    Renderer.stop();
    GameEngine.reload();
}

/** Starts the game and shows the title screen, to which the player returns from the servers. */
export const GameEngine = {
    /** If the browser lacks something that the game needs, this throws a message for the player, as markup. */
    init(): void {
        ConsoleManager.init();
        ConsoleManager.toggle();
        BrowserContext.checkSupport();
        startWorker(() => loadGame(showTitle));
        // The renderer starts while the worker is still loading.
        Renderer.init();
    },

    /** Returns to the title screen from anywhere. */
    reload(): void {
        leaveAccount();
        NetworkManager.close();
        showTitle();
    },
};
