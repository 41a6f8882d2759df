import { clock } from '../../../core/clock';
import { Session } from '../../../core/state/Session';
import { getPlayer } from '../../../entities/getPlayer';
import { ServiceCommands } from '../../kit/ServiceCommands';
import { sayCommand } from '../../kit/sayCommand';

const CODE = /^[0-9A-F]{10}$/;
const PAUSE_MS = 2000;

export interface VoiceApprover {
    /** Ties the voice connection with this code to the character. Throws what the player should be told. */
    approve(code: unknown): void;
}

/** The approver is also offered as the target's `hearthvaleVoiceGame`. */
export function createVoiceApprover(target: object = window, now = () => clock.now()): VoiceApprover {
    let approvedAt = Number.NEGATIVE_INFINITY;
    const approver = Object.freeze({
        approve(code: unknown): void {
            if (typeof code !== 'string' || !CODE.test(code)) throw new Error('Invalid voice connection request.');
            if (!Session.Playing || !getPlayer()?.display.name) {
                throw new Error('Enter the game with your character before turning on Voice.');
            }
            if (Session.FreezeUI) throw new Error('Close the current game dialog, then turn on Voice.');
            if (now() - approvedAt < PAUSE_MS) throw new Error('Please wait a moment before reconnecting Voice.');
            approvedAt = now();
            sayCommand(ServiceCommands.voiceApprove(code));
        },
    });
    Object.defineProperty(target, 'hearthvaleVoiceGame', { value: approver, configurable: true });
    return approver;
}
