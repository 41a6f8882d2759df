import { MouseState } from '../../core/input/MouseState';
import { spans } from '../../core/state/spans';
import { NetworkManager } from '../../network/NetworkManager';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { BGM } from '../../renderer/audio/BGM';
import { Sound } from '../../renderer/audio/Sound';
import { Renderer } from '../../renderer/frame/Renderer';
import { TickTimers } from '../../renderer/frame/TickTimers';
import { MapScene } from '../../scene/MapScene';
import { UIManager } from '../../ui/window/UIManager';
import { addChatMessage } from '../../windows/kit/addChatMessage';
import { ShortCut } from '../../windows/skills/ShortCut/ShortCut';
import { CharEngine } from '../characters/CharEngine';
import { GameEngine } from '../GameEngine';
import { GuildEngine } from '../handlers/social/GuildEngine';
import { mapWindows } from './mapWindows';
import { stopWalkRepeat } from './walkRequests';

const { CZ } = PACKET;

/** A server that doesn't answer holds nobody for longer. */
const QUIT_DELAY_MS = 1000;
const NOT_NOW_MESSAGE = 502;
const RestartTypes = { SAVE_POINT: 0, CHARACTER_SELECT: 1 };
const DisconnectResults = { ALLOWED: 0, REFUSED: 1 };

let isExiting = false;
let quitTimer = 0;

/** What the next character must not find, on either way out. */
function forgetStay(): void {
    TickTimers.clearTimeout(quitTimer);
    stopWalkRepeat();
    GuildEngine.guild_id = 0;
    MouseState.intersect = false;
}

/** The ways off the map. */
export const leaveMap = {
    /** For a new stay. */
    reset(): void {
        isExiting = false;
        TickTimers.clearTimeout(quitTimer);
    },

    requestQuit(): void {
        sendRequest(CZ.REQUEST_QUIT);
        TickTimers.clearTimeout(quitTimer);
        quitTimer = TickTimers.setTimeout(leaveMap.exitToServerList, QUIT_DELAY_MS);
    },

    requestCharacterSelect: () => sendRequest(CZ.RESTART, { type: RestartTypes.CHARACTER_SELECT }),
    requestSavePoint: () => sendRequest(CZ.RESTART, { type: RestartTypes.SAVE_POINT }),
    requestResurrection: () => sendRequest(CZ.STANDING_RESURRECTION),

    onRefusal(): void {
        addChatMessage(NOT_NOW_MESSAGE);
    },

    onRestartAck({ type }: { readonly type: number }): void {
        if (type === 0) {
            leaveMap.onRefusal();
            return;
        }
        forgetStay();
        CharEngine.reload(() => {
            mapWindows.clean();
            spans.stay.end();
            MapScene.free();
            Renderer.stop();
        });
    },

    onDisconnectAck({ result }: { readonly result: number }): void {
        if (result === DisconnectResults.REFUSED) leaveMap.onRefusal();
        if (result !== DisconnectResults.ALLOWED) return;
        Renderer.stop();
        leaveMap.exitToServerList();
    },

    /** For a stay that a lost connection or a ban has ended: the next character must not find its windows filled. */
    abandon(): void {
        if (isExiting) return;
        isExiting = true;
        ShortCut.saveToServer();
        mapWindows.clean();
        forgetStay();
        spans.stay.end();
    },

    /** Acts once a stay. */
    exitToServerList(): void {
        if (isExiting) return;
        leaveMap.abandon();
        UIManager.removeComponents();
        NetworkManager.close();
        Renderer.stop();
        MapScene.free();
        Sound.stop();
        BGM.stop();
        GameEngine.reload();
    },
};
