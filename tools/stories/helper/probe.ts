// Runs on the page beside the app and shares its modules. Only the stories' build has it.

import { MobileUI } from '../../../src/controls/touch/MobileUI/MobileUI';
import { MemoryManager } from '../../../src/core/files/MemoryManager';
import { GraphicsDevice } from '../../../src/core/gl/GraphicsDevice';
import { KeyState } from '../../../src/core/input/KeyState';
import { MouseState } from '../../../src/core/input/MouseState';
import { Session } from '../../../src/core/state/Session';
import { DBManager } from '../../../src/db/DBManager';
import { INTERFACE_PATH } from '../../../src/db/lookups/archiveNames';
import { getItemInfo } from '../../../src/db/lookups/items/itemInfo';
import { LoadedTables } from '../../../src/db/state/LoadedTables';
import { Damage } from '../../../src/effects/damage/Damage';
import { EffectStore } from '../../../src/effects/drawing/EffectStore';
import { ownPictures } from '../../../src/effects/drawing/ownPictures';
import { ORDINARY } from '../../../src/effects/drawing/textureStyles';
import { EffectManager } from '../../../src/effects/EffectManager';
import { skillRequests } from '../../../src/engine/handlers/skills/skillRequests';
import { EntityManager } from '../../../src/entities/EntityManager';
import { getPlayer } from '../../../src/entities/getPlayer';
import { GR2ModelRenderer } from '../../../src/entities/gr2/GR2ModelRenderer';
import { recoveryPacketLengths } from '../../../src/launcher/recovery/recoveryPacketLengths';
import { closeMobileChat, openMobileChat } from '../../../src/mobile/chat/mobileChat';
import { openWindowEntry } from '../../../src/mobile/menus/openWindowEntry';
import { WINDOW_ENTRIES } from '../../../src/mobile/menus/WINDOW_ENTRIES';
import { addSkillSlot, removeTouchSlot } from '../../../src/mobile/slots/TouchSlotModel';
import { TouchSlots } from '../../../src/mobile/slots/TouchSlots';
import { PacketLengthTable } from '../../../src/network/PacketLengthTable';
import { PacketRegistry } from '../../../src/network/PacketRegistry';
import { PACKET } from '../../../src/network/packets/PACKET';
import { sendRequest } from '../../../src/network/sendRequest';
import { bag } from '../../../src/player/belongings/bag';
import { cart } from '../../../src/player/belongings/cart';
import { itemRequests } from '../../../src/player/belongings/itemRequests';
import { storage } from '../../../src/player/belongings/storage';
import { chatLog } from '../../../src/player/chat/chatLog';
import { friends } from '../../../src/player/company/friends';
import { guild } from '../../../src/player/company/guild';
import { Camera } from '../../../src/renderer/camera/Camera';
import { Renderer } from '../../../src/renderer/frame/Renderer';
import { WalkGrid } from '../../../src/renderer/map/grid/WalkGrid';
import { SnowWeather } from '../../../src/renderer/map/weather/SnowWeather';
import { MapScene } from '../../../src/scene/MapScene';
import { askAmount } from '../../../src/ui/kit/prompts';
import { UIManager } from '../../../src/ui/window/UIManager';
import { ChatBox } from '../../../src/windows/chat/ChatBox/ChatBox';
import { SlashCommands } from '../../../src/windows/chat/commands/SlashCommands';
import { homunculusRequests, petRequests } from '../../../src/windows/companions/companionRequests';
import { HomunInformations } from '../../../src/windows/companions/HomunInformations';
import { PetInformations } from '../../../src/windows/companions/PetInformations/PetInformations';
import { EnchantGrade } from '../../../src/windows/crafting/EnchantGrade/EnchantGrade';
import { Refine } from '../../../src/windows/crafting/Refine/Refine';
import { ChangeCart } from '../../../src/windows/events/carts/ChangeCart';
import { SlotMachine } from '../../../src/windows/events/SlotMachine/SlotMachine';
import { CartItems } from '../../../src/windows/items/CartItems/CartItems';
import { Equipment } from '../../../src/windows/items/Equipment/Equipment';
import { Inventory } from '../../../src/windows/items/Inventory/Inventory';
import { toggleItemDetails } from '../../../src/windows/items/ItemInfo/itemDetails';
import { Storage } from '../../../src/windows/items/Storage/Storage';
import { MiniMap } from '../../../src/windows/navigation/MiniMap/MiniMap';
import { Navigation } from '../../../src/windows/navigation/Navigation/Navigation';
import { WorldMap } from '../../../src/windows/navigation/WorldMap/WorldMap';
import { Escape } from '../../../src/windows/options/Escape/Escape';
import { CheckAttendance } from '../../../src/windows/quests/CheckAttendance/CheckAttendance';
import { Guild } from '../../../src/windows/social/Guild/Guild';
import { PartyFriends } from '../../../src/windows/social/PartyFriends/PartyFriends';
import { Trade } from '../../../src/windows/social/Trade/Trade';
import { BasicInfo } from '../../../src/windows/status/BasicInfo/BasicInfo';
import { WinStats } from '../../../src/windows/status/WinStats/WinStats';

/** The time between two checks. The cache keeps unused files for much longer. */
const PICTURE_CHECK_MS = 2000;

export interface Point {
    readonly x: number;
    readonly y: number;
}

function findCellPoint(x: number, y: number): Point {
    const times = (m: ArrayLike<number>, v: readonly number[]) =>
        [0, 1, 2, 3].map((row) => v.reduce((sum, value, column) => sum + m[column * 4 + row] * value, 0));
    const ground = [x + 0.5, -WalkGrid.getCellHeight(x, y), y + 0.5, 1];
    const [clipX, clipY, , w] = times(Camera.projection, times(Camera.modelView, ground));
    return { x: (Renderer.width / 2) * (1 + clipX / w), y: (Renderer.height / 2) * (1 - clipY / w) };
}

function findUnitPoint(id: number): Point | undefined {
    const { x1 = 0, y1 = 0, x2 = 0, y2 = 0 } = EntityManager.get(id)?.boundingRect ?? {};
    return x2 > x1 ? { x: (x1 + x2) / 2, y: (y1 + y2) / 2 } : undefined;
}

/** A monster that the server has let die stands until its last hit has been shown, and takes presses meanwhile. */
function isAnybodyFalling(): boolean {
    let isFalling = false;
    EntityManager.forEach((entity) => {
        isFalling ||= !entity.remove_tick && EntityManager.get(entity.GID) !== entity;
    });
    return isFalling;
}

/**
 * The missing pictures that were reported before. A long run finds many, and reporting them again every time took much
 * of its time.
 */
const missingPictures = new Set<string>();

function reportMissingPictures(): void {
    const folder = INTERFACE_PATH.toLowerCase();
    for (const name of MemoryManager.search(/\.(bmp|tga|jpg|png)$/i)) {
        if (!name.toLowerCase().startsWith(folder) || missingPictures.has(name)) continue;
        MemoryManager.get(name, undefined, () => {
            missingPictures.add(name);
            reportStoryFault(`missing picture ${name.slice(folder.length)}`);
        });
    }
}

/**
 * Whether all of the app's own pictures of effects are drawn. Those that are missing are drawn now; the game itself
 * would take some seconds, because it draws them one at a time.
 */
function areEffectsDrawn(): boolean {
    const pictures = [...ownPictures.keys()].map((path) => EffectStore.texture(Renderer.gl!, path, ORDINARY));
    return pictures.every(({ texture }) => texture !== null);
}

/** The parts of the running game that stories can use. Add the modules that your story needs, one a line. */
const game = {
    getItemInfo,
    Camera,
    CartItems,
    CheckAttendance,
    Equipment,
    Escape,
    Inventory,
    Storage,
    bag,
    cart,
    storage,
    itemRequests,
    CZ: PACKET.CZ,
    sendRequest,
    askAmount,
    toggleItemDetails,
    openWindowEntry,
    WINDOW_ENTRIES,
    WinStats,
    DBManager,
    Damage,
    EffectManager,
    MemoryManager,
    SnowWeather,
    skillRequests,
    EntityManager,
    Guild,
    guild,
    Trade,
    ChatBox,
    chatLog,
    MobileUI,
    BasicInfo,
    PartyFriends,
    friends,
    openMobileChat,
    closeMobileChat,
    TouchSlots,
    addSkillSlot,
    removeTouchSlot,
    GR2ModelRenderer,
    GraphicsDevice,
    LoadedTables,
    MapScene,
    MiniMap,
    MouseState,
    KeyState,
    Navigation,
    WorldMap,
    Renderer,
    ChangeCart,
    PetInformations,
    HomunInformations,
    petRequests,
    homunculusRequests,
    EnchantGrade,
    Refine,
    SlotMachine,
    SlashCommands,
    Session,
    UIManager,
    recoveryPacketLengths,
    PacketLengthTable,
    PacketRegistry,
    getPlayer,
    findCellPoint,
    findUnitPoint,
    isAnybodyFalling,
    areEffectsDrawn,
    reportMissingPictures,
};
export type Game = typeof game;

declare global {
    var storyGame: Game;
    function reportStoryFault(fault: string): void;
}

globalThis.storyGame = game;
setInterval(reportMissingPictures, PICTURE_CHECK_MS);
