import { after } from '../../core/after';
import { clock } from '../../core/clock';
import { every } from '../../core/every';
import type { SocketFactory } from '../../network/GameSocket';
import { RecoverySocket, type RecoverySurroundings } from './RecoverySocket';

type RecoveryOptions = Partial<Pick<RecoverySurroundings, 'isPlaying' | 'onState' | 'now' | 'timers'>>;

export interface RecoveryController {
    readonly create: (host: string, port: number) => RecoverySocket;
    /** Makes the current recovery return the character with its automation stopped. */
    readonly stopAutomation: () => void;
    /** Gives up the map connection. */
    readonly cancel: () => void;
}

/** Wraps a kind of socket, so that a lost map connection resumes by itself. */
export function createRecoveryFactory(createRaw: SocketFactory, options: RecoveryOptions = {}): RecoveryController {
    const { isPlaying = () => true, onState = () => {}, now = () => clock.now(), timers = { after, every } } = options;
    /** The map connection that opened last. Calls to one that has ended have no effect. */
    let active: RecoverySocket | undefined;
    return {
        create(host, port) {
            const socket: RecoverySocket = new RecoverySocket({
                createRaw: () => createRaw(host, port),
                onMapOpened: () => {
                    active = socket;
                },
                isPlaying,
                onState,
                now,
                timers,
            });
            return socket;
        },
        stopAutomation: () => active?.stopAutomation(),
        cancel: () => active?.cancelRecovery(),
    };
}
