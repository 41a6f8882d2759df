import { Emitter } from '../../core/Emitter';
import { Session } from '../../core/state/Session';

const changed = new Emitter();

/** The switches for touch targeting, automatic targeting and following. `Session` keeps whether they are on. */
export const targetSwitches = {
    onChange: changed.on,

    set(values: Partial<Pick<typeof Session, 'TouchTargeting' | 'AutoTargeting' | 'autoFollow'>>): void {
        Object.assign(Session, values);
        changed.emit();
    },
};
