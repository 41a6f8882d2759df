import { hasFeature } from '../../core/state/features';
import { PACKETVER } from '../../core/state/PACKETVER';
import { Session } from '../../core/state/Session';
import { getMessage } from '../../db/lookups/messages';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import type { BoxOptions } from '../../ui/boxes/WinPopup/openBox';
import { UIManager } from '../../ui/window/UIManager';
import { CharSelect } from '../../windows/login/CharSelect/CharSelect';
import { PincodeWindow } from '../../windows/login/PincodeWindow/PincodeWindow';
import { hasPinSettings } from '../../windows/login/PincodeWindow/pinCipher';
import { returnToLogin } from '../login/returnToLogin';
import { ServerConnection } from '../ServerConnection';

/** The client date from which state 7 is an error. With older clients, it means that the PIN was accepted. */
const NO_STATE_7_DATE = 20_180_124;
const MAX_FAILURES = 3;
const ACCEPTED = 0;

const MESSAGE = {
    CREATED: 1889,
    CHANGED: 1891,
    WRONG: 1892,
    NOT_CREATED: 1893,
    NOT_ALLOWED: 1896,
    TOO_PERSONAL: 1897,
    CREATE: 1900,
    MUST_CHANGE: 2345,
} as const;

let failures = 0;
let hasSentFirstPin = false;
let hasSentChange = false;

/**
 * Shows a message that closes together with the PIN keypad. `span` names something else to close with: see
 * `BoxOptions`.
 */
const tell = (message: number, span: BoxOptions['span'] = PincodeWindow) =>
    UIManager.showMessageBox(getMessage(message), 'ok', undefined, false, span);

function sendCheck(PINCODE: string): void {
    sendRequest(PACKET.CH.PINCODE_CHECK, { AID: Session.AID, PINCODE });
}

function sendFirstPin(PINCODE: string): void {
    hasSentFirstPin = true;
    sendRequest(PACKET.CH.PINCODE_FIRST_PIN, { AID: Session.AID, PINCODE });
}

function sendChange(OLD_PINCODE: string, NEW_PINCODE: string): void {
    hasSentChange = true;
    const fields = { AID: Session.AID, OLD_PINCODE, NEW_PINCODE };
    sendRequest(PACKET.CH.PINCODE_CHANGE, fields);
}

function exit(): void {
    PinExchange.reset();
    returnToLogin();
}

/** Shows the PIN keypad, with a message over it if one is given. The server's seed decides how the PIN is encrypted. */
function ask(seed: number, prepare: () => void, message?: number): void {
    CharSelect.setUIEnabled(false);
    PincodeWindow.setUserSeed(seed);
    prepare();
    PincodeWindow.show();
    if (message !== undefined) tell(message);
}

function onAccepted(): void {
    if (hasSentFirstPin) tell(MESSAGE.CREATED, 'screen');
    if (hasSentChange) tell(MESSAGE.CHANGED, 'screen');
    PinExchange.reset();
}

function askForPin(seed: number): void {
    ask(seed, () => {
        PincodeWindow.hasPin = true;
        PincodeWindow.endChange();
        PincodeWindow.clearPin();
    });
}

function askForFirstPin(seed: number): void {
    const prepare = () => {
        PincodeWindow.hasPin = false;
        PincodeWindow.endChange();
        PincodeWindow.onPincodeCheckRequest = sendFirstPin;
    };
    ask(seed, prepare, MESSAGE.CREATE);
}

function askForChange(seed: number): void {
    ask(seed, () => PincodeWindow.onParentPincodeResetReq(), MESSAGE.MUST_CHANGE);
}

const askAgain = (refusal: number) => (seed: number) => {
    const message = hasSentFirstPin ? MESSAGE.NOT_CREATED : refusal;
    hasSentChange = false;
    failures++;
    if (failures < MAX_FAILURES) {
        ask(seed, () => PincodeWindow.resetPins(), message);
        return;
    }
    exit();
    // The player is back at the login window, so the message must outlast the keypad.
    tell(message, 'screen');
};

function onState7(): void {
    if (PACKETVER.value < NO_STATE_7_DATE) {
        onAccepted();
        return;
    }
    console.log(
        'PINCODE: Received invalid state from server for configured PACKETVER: 7. ' +
            'Aborting, please fix your PACKETVER in the config.',
    );
    exit();
}

const STATES: Readonly<Record<number, ((seed: number) => void) | undefined>> = {
    [ACCEPTED]: onAccepted,
    1: askForPin,
    2: askForFirstPin,
    3: askForChange,
    4: askForFirstPin,
    5: askAgain(MESSAGE.NOT_ALLOWED),
    6: askAgain(MESSAGE.TOO_PERSONAL),
    7: onState7,
    8: askAgain(MESSAGE.WRONG),
};

function wireWindow(): void {
    // If the first PIN was refused, the account still has none. So the next one is also sent as a first PIN.
    PincodeWindow.onPincodeCheckRequest = hasSentFirstPin ? sendFirstPin : sendCheck;
    PincodeWindow.onPincodeReset = sendChange;
    PincodeWindow.onExitRequest = exit;
    PincodeWindow.onUserPincodeResetReq = () => {
        failures = 0;
    };
}

/**
 * The second password that a character server may guard its characters with. The server decides which step comes next.
 */
export const PinExchange = {
    onRequest({ State, Seed }: { readonly State: number; readonly Seed: number }): void {
        if (State === ACCEPTED && !PincodeWindow.isShown) {
            console.log('Pincode is disabled.');
            return;
        }
        PincodeWindow.hide();
        if (!hasFeature('pinCode')) {
            console.log('Pincode packet sent from server, but PACKETVER is too old. Ignoring.');
            return;
        }
        const handle = STATES[State];
        if (handle !== onState7 && !hasPinSettings()) {
            ServerConnection.fail('This server asks for a PIN. Check pinMultiplier and pinAddend config.');
            return;
        }
        wireWindow();
        if (handle) {
            handle(Seed);
            return;
        }
        console.log(`PINCODE: Received unknown state from server: ${State}`);
        PincodeWindow.show();
    },

    /** Ends the exchange and enables the buttons of the character select again. */
    reset(): void {
        failures = 0;
        hasSentFirstPin = hasSentChange = false;
        PincodeWindow.resetUI();
        PincodeWindow.hide();
        CharSelect.setUIEnabled(true);
    },
};
