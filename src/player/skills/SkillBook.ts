import { Emitter } from '../../core/Emitter';
import { SkillInfo } from '../../db/tables/skills/SkillInfo';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { type SkillRecord, SkillTargets, type SkillUpdate } from './SkillRecord';

export type SkillBookChange =
    | { readonly kind: 'added' | 'changed'; readonly skill: SkillRecord }
    /** The whole book was replaced or emptied. */
    | { readonly kind: 'replaced' }
    | { readonly kind: 'points' };

interface SkillBookOptions {
    /** Whether an update adds a skill that is not in the book yet. */
    readonly learnsByUpdate?: boolean;
    /** Whether the player has the right to raise these skills. */
    mayRaise?(): boolean;
}

/** The skills and skill points of a character, a companion or a guild, as the map server tells them. */
export class SkillBook {
    /** Uses a skill on the one who has it. The engine's handlers fill this in. */
    onUse: (skillId: number, level: number) => void = () => {};
    /** Lets the player choose the target of a skill. The engine's handlers fill this in. */
    onAim: (skill: SkillRecord) => void = () => {};
    onRaise = (SKID: number): void => sendRequest(PACKET.CZ.UPGRADE_SKILLLEVEL, { SKID });

    private readonly options: SkillBookOptions;
    private readonly records = new Map<number, SkillRecord>();
    private readonly changed = new Emitter<[SkillBookChange]>();
    private spendable = 0;

    readonly onChange = this.changed.on;

    constructor(options: SkillBookOptions = {}) {
        this.options = options;
    }

    /** The skills in the order in which they arrived. */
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

    /** Adds a skill, unless the game's table lacks it. */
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
            // An update to level 0 adds a skill only if it can be learned now; otherwise it was taken away.
            if (this.options.learnsByUpdate && (level || upgradable)) this.addSkill({ ...update, type: type ?? 0 });
            return;
        }
        Object.assign(skill, { level, spcost, attackRange, upgradable }, Number.isInteger(type) && { type });
        // A chosen level that the skill no longer has is dropped.
        if ((skill.selectedLevel ?? 0) > level) skill.selectedLevel = undefined;
        this.changed.emit({ kind: 'changed', skill });
    }

    setPoints(points: number): void {
        this.spendable = points;
        this.changed.emit({ kind: 'points' });
    }

    /** Changes the level at which a learned skill is used, one step up or down. */
    stepLevel(skillId: number, step: number): void {
        const skill = this.records.get(skillId);
        if (!skill?.level) return;
        skill.selectedLevel = Math.max(1, Math.min((skill.selectedLevel ?? skill.level) + step, skill.level));
        this.changed.emit({ kind: 'changed', skill });
    }

    /** Uses a skill on its owner, lets the player choose a target, or both, depending on its type. */
    useSkill(skill: SkillRecord, level?: number): void {
        if (skill.type & SkillTargets.SELF) this.onUse(skill.SKID, level || skill.level);
        skill.useLevel = level;
        if (skill.type & SkillTargets.TARGET) this.onAim(skill);
    }

    /** Uses a skill that is learned and not passive, at the chosen level if none is given. */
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
