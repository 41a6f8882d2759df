import { clock } from '../core/clock';
import { errorText } from '../core/errorText';
import { Session } from '../core/state/Session';
import type { LuaMachine } from '../db/state/LuaMachines';
import { installScriptApi } from './installScriptApi';
import { loadScripts } from './loadScripts';
import { MessageSlots } from './MessageSlots';
import { listScriptedFighters, SCRIPTED_HOMUNCULUS, SCRIPTED_MERCENARY } from './scriptedFighters';

/** Runs the Lua scripts that steer homunculus and mercenary, in interpreters that belong to the database. */
export class CompanionDriver {
    /** Whether the homunculus and the mercenary attack the nearest monster whenever their scripts look around. */
    HOM_AGGRESSIVE = false;
    MER_AGGRESSIVE = false;
    /** The player's own scripts, or the default ones if the player's could not be loaded. */
    HO_AI: LuaMachine | null = null;
    MER_AI: LuaMachine | null = null;
    default_HO_AI: LuaMachine | null = null;
    default_MER_AI: LuaMachine | null = null;
    ready = false;
    /** The moment from which the scripts count time. */
    clockOrigin = 0;
    readonly messages = new MessageSlots();

    init(): void {
        // Nothing to do: `initAI` prepares the driver.
    }

    reset(): void {
        // Nothing to do: the scripts keep what they remember.
    }

    setmsg(companionId: number, text: string): void {
        this.messages.post(companionId, text);
    }

    addCTX(): void {
        this.clockOrigin = clock.now();
        for (const scripted of listScriptedFighters()) {
            for (const machine of [this[scripted.defaultSet], this[scripted.customSet]]) {
                if (machine) installScriptApi(machine, scripted, this);
            }
        }
    }

    /** Loads the scripts. If the default ones fail, no script runs. `done` is called in any case. */
    async initAI(done?: () => void): Promise<void> {
        this.ready = false;
        this.ready = await loadScripts(this);
        done?.();
    }

    lacksOwnScripts(isHomunculus: boolean): boolean {
        const { customSet, defaultSet } = isHomunculus ? SCRIPTED_HOMUNCULUS : SCRIPTED_MERCENARY;
        return this[customSet] === this[defaultSet];
    }

    /** Runs a text as a part of the scripts that steer the companion now. An error in it ends only this text. */
    exec(text: string, isHomunculus = true): void {
        if (!this.ready) return;
        const { fighter, customSet, defaultSet } = isHomunculus ? SCRIPTED_HOMUNCULUS : SCRIPTED_MERCENARY;
        try {
            this[Session[fighter().traits.customFlag] ? customSet : defaultSet]?.doStringSync(text);
        } catch (error) {
            console.error('%c[AI] %cAI Error: ', 'color: #dd0078', 'color: inherit', errorText(error));
        }
    }
}

export const AIDriver = new CompanionDriver();
