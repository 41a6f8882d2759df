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
    /** While set, the fighter is sent at the nearest monster whenever its script looks around. */
    HOM_AGGRESSIVE = false;
    MER_AGGRESSIVE = false;
    /** The player's own scripts; where those could not be loaded, the default ones. */
    HO_AI: LuaMachine | null = null;
    MER_AI: LuaMachine | null = null;
    default_HO_AI: LuaMachine | null = null;
    default_MER_AI: LuaMachine | null = null;
    ready = false;
    /** From when the scripts count their time. */
    clockOrigin = 0;
    readonly messages = new MessageSlots();

    init(): void {
        // All that the driver needs comes with `initAI`.
    }

    reset(): void {
        // A new loop goes on with what the scripts remember.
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

    /** Without the default scripts no script runs. `done` is called in any case. */
    async initAI(done?: () => void): Promise<void> {
        this.ready = false;
        this.ready = await loadScripts(this);
        done?.();
    }

    /** Runs a text in the scripts that steer a fighter now. What goes wrong there ends only that text. */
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
