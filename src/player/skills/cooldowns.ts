import { clock } from '../../core/clock';
import { Emitter } from '../../core/Emitter';
import { spans } from '../../core/state/spans';

/** A skill's waiting time. It is over when `clock.now` reaches `endMs`, so it goes on while a phone sleeps. */
export interface Cooldown {
    readonly endMs: number;
    /** The length of the whole waiting time. */
    readonly totalMs: number;
}

const ALL_SKILLS = 0;
const NONE: Cooldown = { endMs: 0, totalMs: 0 };

/** Waiting times until skills can be used again. */
class Cooldowns {
    private readonly bySkill = new Map<number, Cooldown>();
    private readonly started = new Emitter();
    /** Tells when a waiting time begins, or when all are cleared early. */
    readonly onChange = this.started.on;

    /**
     * Starts a waiting time for a skill, or for all skills if none is named. It replaces an earlier one, even if that
     * would end later. A time of 0 ends it.
     */
    start(totalMs: number, skillId = ALL_SKILLS): void {
        if (totalMs > 0) this.bySkill.set(skillId, { endMs: clock.now() + totalMs, totalMs });
        else this.bySkill.delete(skillId);
        this.started.emit();
    }

    /** The skill's own waiting time or the one for all skills, whichever ends later. */
    find(skillId: number): Cooldown {
        const own = this.bySkill.get(skillId) ?? NONE;
        const ofAll = this.bySkill.get(ALL_SKILLS) ?? NONE;
        return own.endMs >= ofAll.endMs ? own : ofAll;
    }

    getRemainingMs(skillId: number): number {
        return Math.max(0, this.find(skillId).endMs - clock.now());
    }

    clear(): void {
        this.bySkill.clear();
        this.started.emit();
    }
}

export const cooldowns = new Cooldowns();

spans.stay.onEnd(() => cooldowns.clear());
