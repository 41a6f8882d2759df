import { SkillInfo } from '../../db/tables/skills/SkillInfo';
import { attachDragSource } from '../../ui/drag/attachDragSource';
import type { SkillBook } from './SkillBook';
import { SkillDescription } from './SkillDescription/SkillDescription';
import type { SkillRecord, SkillUpdate } from './SkillRecord';
import styles from './SkillViews.css?raw';
import { createSkillCell, createSkillRow, showSkillLook } from './skillElements';

interface SkillViewsOptions {
    /** The source's name in the payload of a drag. */
    readonly dragFrom: string;
    /** Makes the row or cell of a new skill, and puts it in its place. */
    place(skill: SkillRecord): void;
    /** Level 0 is a skill that has left the list. */
    onLevel(skillId: number, level: number): void;
    onUse(skillId: number): void;
    onIncrease(skillId: number): void;
    onDragEnd?(): void;
    /** A level that is shown in place of a lower learned one. */
    getPlannedLevel?(skillId: number): number | undefined;
    /** While there is one, a click on a skill goes to it and the skills do nothing else. */
    getPicker?(): ((skillId: number) => void) | undefined;
}

/** The skill that an event is about, if it began in such a part of a row or a cell. */
export function findSkillId({ target }: Event, part: string): number | undefined {
    const element = target instanceof Element ? target.closest(part)?.closest<HTMLElement>('.skill') : undefined;
    return element ? Number(element.dataset.index) : undefined;
}

/** Enters the server's skills in a book, and keeps their rows and tree cells. The window puts those in their places. */
export class SkillViews {
    /** For the window's stylesheet. Rows go into a `table.skills`. */
    static readonly styles = styles;

    private readonly book: SkillBook;
    private readonly options: SkillViewsOptions;
    private readonly elements = new Map<number, HTMLElement[]>();

    constructor(book: SkillBook, options: SkillViewsOptions) {
        this.book = book;
        this.options = options;
        book.onChange((skillId) => this.refresh(skillId));
    }

    /** Lets the player use, raise, describe, select and drag the skills inside an element. */
    attach(container: HTMLElement): void {
        const { book, options } = this;
        const on = (type: string, part: string, action: (skillId: number) => void) =>
            container.addEventListener(type, (event) => {
                const skillId = findSkillId(event, part);
                if (skillId === undefined) return;
                if (type === 'contextmenu') event.preventDefault();
                if (!options.getPicker?.()) action(skillId);
            });
        on('dblclick', '.icon, .name', options.onUse);
        on('contextmenu', '.icon, .name', (skillId) => SkillDescription.toggleSkill(skillId));
        on('mousedown', '.selectable', (skillId) => this.select(skillId));
        on('click', '.levelup', options.onIncrease);
        on('click', '.currentUp', (skillId) => book.stepLevel(skillId, 1));
        on('click', '.currentDown', (skillId) => book.stepLevel(skillId, -1));
        const pick = (event: Event) => {
            const skillId = findSkillId(event, '.skill');
            const picker = options.getPicker?.();
            if (skillId === undefined || !picker) return;
            // The picker may leave with this click, which must not go on to raise the skill.
            event.stopPropagation();
            picker(skillId);
        };
        container.addEventListener('click', pick, { capture: true });
        attachDragSource(container, {
            itemSelector: '.skill',
            getPayload: ({ dataset }) => {
                const skill = options.getPicker?.() ? undefined : book.getUsable(Number(dataset.index));
                return skill && { type: 'skill', from: options.dragFrom, data: skill };
            },
            onEnd: options.onDragEnd,
        });
    }

    setSkills(skills: readonly SkillRecord[]): void {
        for (const skillId of this.book.owned.keys()) this.options.onLevel(skillId, 0);
        this.book.clear();
        for (const element of [...this.elements.values()].flat()) element.remove();
        this.elements.clear();
        for (const skill of skills) this.addSkill(skill);
    }

    /** A skill that the game's table lacks is left out. */
    addSkill(skill: SkillRecord): void {
        if (!SkillInfo[skill.SKID]) return;
        if (this.has(skill.SKID)) {
            this.updateSkill(skill);
            return;
        }
        this.book.add(skill);
        this.options.place(skill);
        this.options.onLevel(skill.SKID, skill.level);
    }

    /** A skill that a tree has only shown becomes owned with its first update. */
    updateSkill(update: SkillUpdate): void {
        const { book, options } = this;
        if (!book.owned.has(update.SKID) && this.has(update.SKID)) {
            options.onLevel(update.SKID, 0);
            book.add(Object.assign(update, { type: update.type ?? 0 }));
        }
        if (book.update(update)) options.onLevel(update.SKID, update.level);
    }

    has(skillId: number): boolean {
        return this.elements.has(skillId);
    }

    createRow(skillId: number): HTMLElement {
        return this.keep(skillId, createSkillRow(skillId));
    }

    createCell(skillId: number): HTMLElement {
        return this.keep(skillId, createSkillCell(skillId));
    }

    refresh(skillId: number): void {
        const skill = this.book.owned.get(skillId);
        const learned = skill?.level ?? 0;
        const level = Math.max(this.options.getPlannedLevel?.(skillId) ?? 0, learned);
        const look = {
            level,
            chosenLevel: level > learned ? level : (skill?.selectedLevel ?? level),
            spCost: skill?.type ? skill.spcost : undefined,
            canRaise: this.book.canRaise(skillId),
        };
        for (const element of this.elements.get(skillId) ?? []) showSkillLook(element, look);
    }

    private keep(skillId: number, element: HTMLElement): HTMLElement {
        this.elements.set(skillId, [...(this.elements.get(skillId) ?? []), element]);
        this.refresh(skillId);
        return element;
    }

    private select(chosenId: number): void {
        for (const [skillId, elements] of this.elements) {
            for (const element of elements) element.classList.toggle('selected', skillId === chosenId);
        }
    }
}
