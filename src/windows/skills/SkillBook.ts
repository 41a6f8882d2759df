import { Emitter } from '../../core/Emitter';
import { clampTo } from '../../ui/kit/clampTo';
import type { SkillRecord, SkillUpdate } from './SkillRecord';

/** The skills and skill points of a character, a companion or a guild. It knows no page. */
export class SkillBook {
    private readonly records = new Map<number, SkillRecord>();
    private readonly changed = new Emitter<[skillId: number]>();
    private spendable = 0;

    /** Tells of a skill that looks different now. */
    readonly onChange = this.changed.on;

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
        return this.spendable !== 0 && Boolean(this.records.get(skillId)?.upgradable);
    }

    add(skill: SkillRecord): void {
        this.records.set(skill.SKID, skill);
        this.changed.emit(skill.SKID);
    }

    /** False for a skill that the book does not hold. */
    update({ SKID, type, level, spcost, attackRange, upgradable }: SkillUpdate): boolean {
        const skill = this.records.get(SKID);
        if (!skill) return false;
        Object.assign(skill, { level, spcost, attackRange, upgradable }, Number.isInteger(type) && { type });
        // A level that was lost cannot stay chosen.
        if ((skill.selectedLevel ?? 0) > level) skill.selectedLevel = undefined;
        this.changed.emit(SKID);
        return true;
    }

    setPoints(points: number): void {
        const hadPoints = this.spendable !== 0;
        this.spendable = points;
        if (hadPoints === (points !== 0)) return;
        for (const skillId of this.records.keys()) this.changed.emit(skillId);
    }

    /** Chooses a higher or lower level to use a learned skill at. */
    stepLevel(skillId: number, step: number): void {
        const skill = this.records.get(skillId);
        if (!skill?.level) return;
        skill.selectedLevel = clampTo((skill.selectedLevel ?? skill.level) + step, { min: 1, max: skill.level });
        this.changed.emit(skillId);
    }

    /** Forgets the skills and keeps the points. */
    clear(): void {
        this.records.clear();
    }
}
