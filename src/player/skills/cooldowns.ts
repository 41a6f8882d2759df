import { clock } from '../../core/clock';
import { Emitter } from '../../core/Emitter';
import { spans } from '../../core/state/spans';

/** On the time line of `clock.frameTime`. */
export interface Cooldown {
    readonly endMs: number;
    /** How long the whole of it takes. */
    readonly totalMs: number;
}

const ALL_SKILLS = 0;
const NONE: Cooldown = { endMs: 0, totalMs: 0 };

/** How long the player has to wait before a skill can be used again. */
class Cooldowns {
    private readonly bySkill = new Map<number, Cooldown>();
    private readonly started = new Emitter();
    /** Tells when one begins, or when all have ended before their time. */
    readonly onChange = this.started.on;

    /** Without a skill it is for all of them. A shorter one changes nothing, and 0 ends it. */
    start(totalMs: number, skillId = ALL_SKILLS): void {
        const endMs = clock.frameTime() + totalMs;
        if (!(totalMs > 0)) this.bySkill.delete(skillId);
        else if ((this.bySkill.get(skillId) ?? NONE).endMs < endMs) this.bySkill.set(skillId, { endMs, totalMs });
        this.started.emit();
    }

    /** The one for which a skill waits longest. */
    find(skillId: number): Cooldown {
        const own = this.bySkill.get(skillId) ?? NONE;
        const ofAll = this.bySkill.get(ALL_SKILLS) ?? NONE;
        return own.endMs >= ofAll.endMs ? own : ofAll;
    }

    getRemainingMs(skillId: number): number {
        return Math.max(0, this.find(skillId).endMs - clock.frameTime());
    }

    clear(): void {
        this.bySkill.clear();
        this.started.emit();
    }
}

export const cooldowns = new Cooldowns();

spans.stay.onEnd(() => cooldowns.clear());
