import { errorText } from '../core/errorText';
import { ConfigStore } from '../core/state/ConfigStore';
import { spans } from '../core/state/spans';
import { getMessage } from '../db/lookups/messages';
import { NetworkManager } from '../network/NetworkManager';
import { UIManager } from '../ui/window/UIManager';
import { WinList } from '../windows/login/WinList/WinList';
import { WinLoading } from '../windows/login/WinLoading';
import { returnToLogin } from './login/returnToLogin';

const NO_CONNECTION_MESSAGE = 1;

function leadToLogin(text: string): void {
    UIManager.showMessageBox(text, 'ok', returnToLogin, true);
}

function leadToTitle(text: string): void {
    UIManager.showErrorBox(text);
}

const getNoConnection = () => getMessage(NO_CONNECTION_MESSAGE);

/**
 * The stages on the way into the game, one for each server: the time at whose end an attempt to connect is given up,
 * the message for a lost connection, and where the player goes after closing that message.
 */
const STAGES = {
    account: { span: spans.account, isZone: false, describeLoss: getNoConnection, leadOut: leadToLogin },
    characters: { span: spans.account, isZone: false, describeLoss: (text: string) => text, leadOut: leadToTitle },
    /** Recordings are played through this stage, too. `ReplayPlayer` closes their connection. */
    map: { span: spans.stay, isZone: true, describeLoss: (text: string) => text, leadOut: leadToTitle },
};

function findHost(ip: number): string {
    const isForced = ConfigStore.get('forceUseAddress', false);
    return isForced ? String(ConfigStore.getServer().address) : NetworkManager.utils.longToIP(ip);
}

let stage: keyof typeof STAGES = 'account';

/** Connects the player to the server of each stage, and leads back when a connection fails. */
export const ServerConnection = {
    /**
     * Connects to the server of the next stage. Its address is a number when another server has announced it. If the
     * player has left meanwhile, the new connection is closed.
     */
    open(next: keyof typeof STAGES, address: string | number, port: number, onOpen: () => void): void {
        const { span, isZone } = STAGES[next];
        const host = typeof address === 'string' ? address : findHost(address);
        stage = next;
        NetworkManager.onDisconnect = (text) => ServerConnection.fail(STAGES[stage].describeLoss(text));
        let forget = () => {};
        const onComplete = (isOpen: boolean) => {
            forget();
            if (isOpen) onOpen();
            else ServerConnection.fail(getNoConnection());
        };
        try {
            forget = span.own(NetworkManager.connect(host, port, onComplete, isZone));
        } catch (error) {
            // Connecting throws if the page has no usable kind of socket.
            ServerConnection.fail(errorText(error));
        }
    },

    /**
     * Tells why the game can't go on. It closes the connection first: the server hangs up after a refusal, and the
     * message about the lost connection would cover the reason.
     */
    fail(text: string, leadOut = STAGES[stage].leadOut): void {
        NetworkManager.close();
        WinLoading.hide();
        WinList.hide();
        leadOut(text);
    },
};
