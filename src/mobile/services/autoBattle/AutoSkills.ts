import { Emitter } from '../../../core/Emitter';
import type { AutoSkillEntry, ServiceReply } from '../../../player/chat/readServiceReply';
import { ServiceCommands } from '../../kit/ServiceCommands';

const ANSWER_MS = 2500;

export const SKILL_GROUPS = [
    { group: 2, title: 'Attack skills' },
    { group: 3, title: 'Buff skills' },
] as const;

export type AutoSkill = AutoSkillEntry & { readonly group: number };

/**
 * The skills that the server may use in a fight. It sends one line for each group of skills, and then a line that ends
 * the list.
 */
export class AutoSkills {
    private readonly command: (text: string) => boolean;
    private readonly now: () => number;
    /** The skills received so far, by group and id, so that a repeated line lists no skill twice. */
    private readonly arriving = new Map<string, AutoSkill>();
    private busyUntil = 0;
    private readonly listed = new Emitter<[skills: readonly AutoSkill[]]>();
    readonly onList = this.listed.on;

    constructor(command: (text: string) => boolean, now: () => number) {
        this.command = command;
        this.now = now;
    }

    /** Asks the server for the list. False when the request couldn't be sent. */
    request(): boolean {
        this.arriving.clear();
        return this.command(ServiceCommands.combatSkills);
    }

    /**
     * Turns a skill on or off. False when the request couldn't be sent, or while the last change waits for its answer.
     */
    toggle({ group, id, isOn }: AutoSkill): boolean {
        if (this.now() < this.busyUntil || !this.command(ServiceCommands.combatSkill(group, id, !isOn))) return false;
        this.busyUntil = this.now() + ANSWER_MS;
        return true;
    }

    add({ group, entries }: ServiceReply<'autoSkills'>): void {
        for (const entry of entries) {
            if (entry.id > 0) this.arriving.set(`${group}:${entry.id}`, { ...entry, group });
        }
    }

    end(): void {
        const skills = [...this.arriving.values()];
        this.arriving.clear();
        this.busyUntil = 0;
        this.listed.emit(skills);
    }
}
