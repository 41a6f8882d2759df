import { clock } from '../../../core/clock';
import { Session } from '../../../core/state/Session';
import { getPlayer } from '../../../entities/getPlayer';
import { ServiceCommands } from '../../kit/ServiceCommands';
import { sayCommand } from '../../kit/sayCommand';

const CODE = /^[0-9A-F]{10}$/;
const PAUSE_MS = 2000;

export interface VoiceApprover {
    /**
     * Connects the voice connection that has this code with the character. Throws an error whose text is for the
     * player.
     */
    approve(code: unknown): void;
}

/** Creates the approver, and also sets it as `hearthvaleVoiceGame` on the target. */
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
