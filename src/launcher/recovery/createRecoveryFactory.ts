import { after } from '../../core/after';
import { clock } from '../../core/clock';
import { every } from '../../core/every';
import type { SocketFactory } from '../../network/GameSocket';
import { RecoverySocket, type RecoverySurroundings } from './RecoverySocket';

type RecoveryOptions = Partial<Pick<RecoverySurroundings, 'isPlaying' | 'onState' | 'now' | 'timers'>>;

export interface RecoveryController {
    readonly create: (host: string, port: number) => RecoverySocket;
    /** Has the running recovery bring the character back with its automation stopped. */
    readonly stopAutomation: () => void;
    /** Gives the map connection up. */
    readonly cancel: () => void;
}

/** Wraps a kind of socket so that a lost map connection is taken up again by itself. */
export function createRecoveryFactory(createRaw: SocketFactory, options: RecoveryOptions = {}): RecoveryController {
    const { isPlaying = () => true, onState = () => {}, now = () => clock.now(), timers = { after, every } } = options;
    /** The map connection that opened last. One that has ended does nothing when it is asked. */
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
