import { Emitter } from '../../core/Emitter';
import { SkillInfo } from '../../db/tables/skills/SkillInfo';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { type SkillRecord, SkillTargets, type SkillUpdate } from './SkillRecord';

export type SkillBookChange =
    | { readonly kind: 'added' | 'changed'; readonly skill: SkillRecord }
    /** All skills: they have come anew, or are gone. */
    | { readonly kind: 'replaced' }
    | { readonly kind: 'points' };

interface SkillBookOptions {
    /** An update of a skill that is not in the book enters it. */
    readonly learnsByUpdate?: boolean;
    /** Who may not raise these skills is not offered it. */
    mayRaise?(): boolean;
}

/** The skills and skill points of a character, a companion or a guild, as the map server tells them. */
export class SkillBook {
    /** Filled by the handlers: a skill that is meant for its own user. */
    onUse: (skillId: number, level: number) => void = () => {};
    /** Filled by the handlers: the player chooses the target of a skill. */
    onAim: (skill: SkillRecord) => void = () => {};
    onRaise = (SKID: number): void => sendRequest(PACKET.CZ.UPGRADE_SKILLLEVEL, { SKID });

    private readonly options: SkillBookOptions;
    private readonly records = new Map<number, SkillRecord>();
    private readonly changed = new Emitter<[SkillBookChange]>();
    private spendable = 0;

    /** Tells after every change. */
    readonly onChange = this.changed.on;

    constructor(options: SkillBookOptions = {}) {
        this.options = options;
    }

    /** In the order of their arrival. */
    get owned(): ReadonlyMap<number, SkillRecord> {
        return this.records;
    }

    get points(): number {
        return this.spendable;
    }

    /** The skill, if it is learned and not passive. */
    getUsable(skillId: number): SkillRecord | undefined {
        const skill = this.records.get(skillId);
        return skill?.level && skill.type ? skill : undefined;
    }

    canRaise(skillId: number): boolean {
        return this.spendable !== 0 && this.mayRaise() && Boolean(this.records.get(skillId)?.upgradable);
    }

    setSkills(skills: readonly SkillRecord[]): void {
        this.records.clear();
        for (const skill of skills) if (SkillInfo[skill.SKID]) this.records.set(skill.SKID, skill);
        this.changed.emit({ kind: 'replaced' });
    }

    /** A skill that the game's table lacks is left out. */
    addSkill(skill: SkillRecord): void {
        if (this.records.has(skill.SKID)) {
            this.updateSkill(skill);
        } else if (SkillInfo[skill.SKID]) {
            this.records.set(skill.SKID, skill);
            this.changed.emit({ kind: 'added', skill });
        }
    }

    updateSkill(update: SkillUpdate): void {
        const { SKID, type, level, spcost, attackRange, upgradable } = update;
        const skill = this.records.get(SKID);
        if (!skill) {
            // At level 0 it can be learned now, or else it has been taken away.
            if (this.options.learnsByUpdate && (level || upgradable)) this.addSkill({ ...update, type: type ?? 0 });
            return;
        }
        Object.assign(skill, { level, spcost, attackRange, upgradable }, Number.isInteger(type) && { type });
        // A level that was lost cannot stay chosen.
        if ((skill.selectedLevel ?? 0) > level) skill.selectedLevel = undefined;
        this.changed.emit({ kind: 'changed', skill });
    }

    setPoints(points: number): void {
        this.spendable = points;
        this.changed.emit({ kind: 'points' });
    }

    /** Chooses a higher or lower level to use a learned skill at. */
    stepLevel(skillId: number, step: number): void {
        const skill = this.records.get(skillId);
        if (!skill?.level) return;
        skill.selectedLevel = Math.max(1, Math.min((skill.selectedLevel ?? skill.level) + step, skill.level));
        this.changed.emit({ kind: 'changed', skill });
    }

    /** Uses a skill on its owner, lets the player aim it, or both, as its type says. */
    useSkill(skill: SkillRecord, level?: number): void {
        if (skill.type & SkillTargets.SELF) this.onUse(skill.SKID, level || skill.level);
        skill.useLevel = level;
        if (skill.type & SkillTargets.TARGET) this.onAim(skill);
    }

    /** Uses a skill that is learned and not passive; without a level, at the one that was chosen. */
    useSkillID(skillId: number, level?: number): void {
        const skill = this.getUsable(skillId);
        if (skill) this.useSkill(skill, level || skill.selectedLevel);
    }

    raise(skillId: number): void {
        if (this.mayRaise()) this.onRaise(skillId);
    }

    clear(): void {
        this.setSkills([]);
        this.setPoints(0);
    }

    private mayRaise(): boolean {
        return this.options.mayRaise?.() ?? true;
    }
}
