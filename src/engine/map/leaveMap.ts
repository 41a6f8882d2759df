import { Session } from '../../core/state/Session';
import { spans } from '../../core/state/spans';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { addChatMessage } from '../../player/chat/addChatMessage';
import { TickTimers } from '../../renderer/frame/TickTimers';
import { Escape } from '../../windows/options/Escape/Escape';
import { CharEngine } from '../characters/CharEngine';
import { GameEngine } from '../GameEngine';

const { CZ } = PACKET;

/** How long to wait for the server's answer before leaving anyway. */
const QUIT_DELAY_MS = 1000;
const NOT_NOW_MESSAGE = 502;
const RestartTypes = { SAVE_POINT: 0, CHARACTER_SELECT: 1 };
const DisconnectResults = { ALLOWED: 0, REFUSED: 1 };

/** The player's requests to leave the map, and the server's answers. */
export const leaveMap = {
    wireMenu(): void {
        Escape.onExitRequest = leaveMap.requestQuit;
        Escape.onCharSelectionRequest = leaveMap.requestCharacterSelect;
        Escape.onReturnSavePointRequest = leaveMap.requestSavePoint;
        Escape.onResurectionRequest = leaveMap.requestResurrection;
    },

    requestQuit(): void {
        sendRequest(CZ.REQUEST_QUIT);
        TickTimers.setTimeout(spans.stay.bind(leaveMap.exitToServerList), QUIT_DELAY_MS);
    },

    requestCharacterSelect(): void {
        if (CharEngine.hasServer) sendRequest(CZ.RESTART, { type: RestartTypes.CHARACTER_SELECT });
        else CharEngine.reload();
    },
    requestSavePoint: () => sendRequest(CZ.RESTART, { type: RestartTypes.SAVE_POINT }),
    requestResurrection: () => sendRequest(CZ.STANDING_RESURRECTION),

    onRefusal(): void {
        addChatMessage(NOT_NOW_MESSAGE);
    },

    onRestartAck({ type }: { readonly type: number }): void {
        if (type === 0) leaveMap.onRefusal();
        else CharEngine.reload();
    },

    onDisconnectAck({ result }: { readonly result: number }): void {
        if (result === DisconnectResults.REFUSED) leaveMap.onRefusal();
        if (result === DisconnectResults.ALLOWED) leaveMap.exitToServerList();
    },

    /** Leaves for the list of servers. Further calls in the same stay do nothing. */
    exitToServerList(): void {
        if (Session.Playing) GameEngine.reload();
    },
};
