import { MobileUI } from '../../controls/touch/MobileUI/MobileUI';
import { Emitter } from '../../core/Emitter';
import { Client } from '../../core/files/Client';
import { Thread } from '../../core/files/Thread';
import { ConfigStore } from '../../core/state/ConfigStore';
import { PACKETVER } from '../../core/state/PACKETVER';
import { Session } from '../../core/state/Session';
import { DBManager } from '../../db/DBManager';
import { getMapName } from '../../db/lookups/maps';
import type { SignboardRecord } from '../../db/state/worldRecords';
import { CharEngine } from '../../engine/characters/CharEngine';
import { GameEngine } from '../../engine/GameEngine';
import { installMobileCharacterSelect } from '../../mobile/characters/installMobileCharacterSelect';
import { installModernCharacterCreate } from '../../mobile/characters/installModernCharacterCreate';
import { installTouchEmotionList } from '../../mobile/chat/installTouchEmotionList';
import { installOnlineTouchControls } from '../../mobile/hud/installOnlineTouchControls';
import { installReferenceInventory } from '../../mobile/inventory/installReferenceInventory';
import { installModernMobileMenu } from '../../mobile/menus/installModernMobileMenu';
import { installMobilePickupNotifications } from '../../mobile/notices/installMobilePickupNotifications';
import { installWorldAnnouncementBanner } from '../../mobile/notices/installWorldAnnouncementBanner';
import { installOnlineServices } from '../../mobile/services/installOnlineServices';
import { installDailyRewardsDialog } from '../../mobile/services/rewards/installDailyRewardsDialog';
import { installMobileHudShell } from '../../mobile/shell/installMobileHudShell';
import { startNearbySpritePrefetch } from '../../mobile/startNearbySpritePrefetch';
import type { SocketFactory } from '../../network/GameSocket';
import { NetworkManager } from '../../network/NetworkManager';
import { PacketLengthTable } from '../../network/PacketLengthTable';
import { WebSocketConnection } from '../../network/WebSocketConnection';
import { findPhonePlugins } from '../../platform/PhonePlugins';
import { chatLog } from '../../player/chat/chatLog';
import { ChatType } from '../../player/chat/lineKinds';
import { AudioPreferences } from '../../preferences/AudioPreferences';
import { MapScene } from '../../scene/MapScene';
import { SignboardManager } from '../../scene/SignboardManager';
import { pressBack } from '../../ui/window/keyRouting';
import { openUnasked } from '../../ui/window/layers';
import { UIManager } from '../../ui/window/UIManager';
import { Escape } from '../../windows/options/Escape/Escape';
import { BackGuard } from '../BackGuard';
import { setStage } from '../BuildRecord';
import { LoadingPage } from '../LoadingPage';
import wallpaper from '../meadow.svg?url';
import { DAMAGED_UPDATE } from '../patcher/repairAdvice';
import { prepareGame } from '../prepareGame';
import { createRecoveryFactory } from '../recovery/createRecoveryFactory';
import { installRecoveryNotice } from '../recovery/installRecoveryNotice';
import { fillOnlineLinks } from './fillOnlineLinks';
import { installArchiveHook } from './installArchiveHook';
import { createNativeTcpFactory } from './NativeTcpSocket';
import { applyPerformanceBaseline, recoverFromRendererCrash } from './phonePerformance';

const MAX_REASON_LENGTH = 300;

/** Tells that a restored character came back without its automation. */
const automationStopped = new Emitter();

declare global {
    /** The state of online play, for tests and tools outside the game. */
    var mobileOnline: { snapshot(): ReturnType<typeof takeSnapshot> } | undefined;
}

function takeSnapshot() {
    const position = Session.Entity?.position;
    return {
        playing: Session.Playing,
        archives: globalThis.mobileBuild?.loadedArchives ?? [],
        database: { loaded: DBManager.isLoaded, completed: DBManager.index, total: DBManager.count },
        map: { name: MapScene.currentMap, loading: MapScene.loading },
        position: position ? Array.from(position) : null,
    };
}

async function chooseSocketKind(streamed: boolean): Promise<SocketFactory | undefined> {
    const phone = findPhonePlugins();
    if (phone) {
        await recoverFromRendererCrash(phone.WoFiles);
        return createNativeTcpFactory(phone.WoTcp);
    }
    if (!streamed) return undefined;
    return (host, port) => new WebSocketConnection(host, port, ConfigStore.get<string>('socketProxy'));
}

function installSockets(createRawSocket: SocketFactory | undefined): void {
    if (!createRawSocket) {
        NetworkManager.setSocketFactory(() => {
            throw new Error('Use the Android APK to connect to Hearthvale.');
        });
        return;
    }
    const recovery = createRecoveryFactory(createRawSocket, {
        isPlaying: () => Session.Playing,
        onState: (state) => {
            showNotice(state);
            if (state.stage === 'restored' && state.stop) automationStopped.emit();
        },
    });
    const showNotice = installRecoveryNotice(recovery, Session);
    NetworkManager.setSocketFactory(recovery.create);
}

function onArchiveError(message: string, title = 'Could not open game archives'): void {
    LoadingPage.tell(title, message);
    setStage('archive-error');
}

function onArchivesLoaded(names: readonly string[]): void {
    if (globalThis.mobileBuild) globalThis.mobileBuild.loadedArchives = names;
    LoadingPage.hide();
}

let isDamageTold = false;

/** Tells the player only once, because each file of a damaged patch is reported. */
function onDamagedPatch(): void {
    if (isDamageTold) return;
    isDamageTold = true;
    if (Session.Playing) chatLog.add(DAMAGED_UPDATE, ChatType.ERROR);
    // This box stays above the windows that the start still opens. Closing it leaves the start alone.
    else UIManager.showErrorBox(DAMAGED_UPDATE, () => {});
}

function onMapError(message: string, streamed: boolean): boolean {
    const reason = (message || 'unknown').slice(0, MAX_REASON_LENGTH);
    const map = MapScene.currentMap;
    globalThis.mobileBuild?.errors?.push({ at: Date.now(), map, reason });
    const advice = streamed
        ? 'Check your connection, then return to the menu and reconnect.'
        : 'Return to the menu, then reconnect. Your installed game files are saved.';
    LoadingPage.fail('Could not load this map', `${advice} (${map || 'map'}: ${reason})`);
    setStage('map-error');
    return true;
}

/** Whether this is the one signboard of the game's tables that the app doesn't show. */
const isHiddenSign = (x: number, y: number, { mapname, icon_location }: SignboardRecord) =>
    mapname === 'prontera' && Number(x) === 147 && Number(y) === 195 && /over_gldstg\.bmp$/i.test(icon_location ?? '');

const getCurrentMapName = () => getMapName(MapScene.currentMap, MapScene.currentMap || 'Map');

function installMobilePanels(): void {
    startNearbySpritePrefetch();
    installWorldAnnouncementBanner();
    installReferenceInventory();
    installMobileCharacterSelect(wallpaper);
    installModernMobileMenu();
    installMobilePickupNotifications();
}

function configureRun(streamed: boolean): void {
    Session.isTouchDevice = true;
    ConfigStore.set('skipIntro', true);
    ConfigStore.set('hvlSpritePolishPreview', false);
    ConfigStore.set('loadLua', !streamed);
    ConfigStore.set('releaseDatabaseLuaAfterLoad', true);
    ConfigStore.set('customItemInfo', ['SystemEN/itemInfo.lua']);
    // Music is off at each start, whatever was saved. Sound options that save the record later don't change this.
    AudioPreferences.BGM.play = false;
}

/**
 * Closes what lies on top. If there is nothing to close, it opens the game's own menu on a map, as the Escape key does,
 * and closes it again. The menu lies over the stick, so it takes no press that was meant for that.
 */
function goBackInGame(): boolean {
    if (pressBack()) return true;
    const isOnMap = Session.Playing && Session.Entity !== undefined && !MapScene.isAwaited;
    if (!isOnMap || !CharEngine.hasServer) return false;
    openUnasked(() => Escape.toggle());
    return true;
}

/** Loads the code that is needed only after the login. By then, a new version of the app may have replaced it. */
export async function preloadTables(): Promise<void> {
    await import('../../db/lua/luaTableLoaders');
    if (PACKETVER.value) await PacketLengthTable.init(PACKETVER.value);
}

/**
 * Starts the online game, once in a page's life. It is `streamed` unless it runs from archives on the phone. Settles once
 * the game has its file worker.
 */
export async function startOnline({ streamed = false }: { readonly streamed?: boolean } = {}): Promise<void> {
    prepareGame();
    fillOnlineLinks();
    installSockets(await chooseSocketKind(streamed));
    installArchiveHook(Client, ConfigStore, () => globalThis.mobileDpkFiles, onArchiveError, onArchivesLoaded);
    Thread.hook('PATCH_DAMAGED', onDamagedPatch);
    globalThis.mobileOnline = { snapshot: takeSnapshot };
    MapScene.onError = (message) => onMapError(message, streamed);
    document.body.classList.add('online-game');
    configureRun(streamed);
    applyPerformanceBaseline();
    setStage('login-loading');
    GameEngine.init();
    // The file worker opens the game's files while the app prepares its windows for the phone.
    installModernCharacterCreate(wallpaper);
    installMobileHudShell(getCurrentMapName, { openEmotes: installTouchEmotionList });
    SignboardManager.isLeftOut = isHiddenSign;
    installOnlineServices({ onAutomationStopped: automationStopped.on });
    installOnlineTouchControls();
    BackGuard.goBackInGame = goBackInGame;
    MobileUI.onShown(() => setStage('online-world'));
    installMobilePanels();
    installDailyRewardsDialog(() => openUnasked(() => window.dispatchEvent(new Event('hvl-open-daily-rewards'))));
    await Thread.init();
}
