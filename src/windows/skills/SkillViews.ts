import { AwaitedAnswer } from '../../network/AwaitedAnswer';
import type { SkillBook, SkillBookChange } from '../../player/skills/SkillBook';
import type { SkillRecord } from '../../player/skills/SkillRecord';
import { attachDragSource } from '../../ui/drag/attachDragSource';
import type { GUIComponent } from '../../ui/window/GUIComponent';
import { SkillDescription } from './SkillDescription/SkillDescription';
import styles from './SkillViews.css?raw';
import { createSkillCell, createSkillRow, showSkillLook } from './skillElements';

interface SkillViewsOptions {
    /** The source's name in the payload of a drag. */
    readonly dragFrom: string;
    /** Makes the row or cell of a new skill, and puts it into its place. */
    place(skill: SkillRecord): void;
    /**
     * Called when all skills have arrived again and none has a place yet. Without this function, `place` is called for
     * each.
     */
    placeAll?(): void;
    onDragEnd?(): void;
    /** The planned level, which is shown in place of a lower learned one. */
    getPlannedLevel?(skillId: number): number | undefined;
    /** If this returns a function, a click on a skill only calls that function, and the skills do nothing else. */
    getPicker?(): ((skillId: number) => void) | undefined;
}

/** The skill that an event is about, if the event began in the given part of a row or a cell. */
export function findSkillId({ target }: Event, part: string): number | undefined {
    const element = target instanceof Element ? target.closest(part)?.closest<HTMLElement>('.skill') : undefined;
    return element ? Number(element.dataset.index) : undefined;
}

/**
 * Draws the skills of a book as rows and as cells of a tree, and keeps them up to date. The window puts them into their
 * places.
 */
export class SkillViews {
    /** Styles for the window's stylesheet. Rows go into a `table.skills`. */
    static readonly styles = styles;

    private readonly book: SkillBook;
    private readonly options: SkillViewsOptions;
    private readonly elements = new Map<number, HTMLElement[]>();
    /** Spent points can't be taken back, so the next press waits until the skills have their new levels. */
    private readonly raising = new AwaitedAnswer(() =>
        [...this.elements.values()].flat().flatMap((element) => [...element.querySelectorAll<HTMLElement>('.levelup')]),
    );
    private awaited: Pick<SkillRecord, 'SKID' | 'level'> | undefined;
    private hadPoints = false;

    constructor(book: SkillBook, options: SkillViewsOptions) {
        this.book = book;
        this.options = options;
    }

    /**
     * Lets the player use, raise, describe, select and drag the skills in an element of a window. Call it once, in the
     * window's `init`.
     */
    attach(container: HTMLElement, window: GUIComponent): void {
        const { book, options } = this;
        const on = (type: string, part: string, action: (skillId: number, event: MouseEvent) => void) =>
            container.addEventListener(type, (event) => {
                const skillId = findSkillId(event, part);
                if (skillId === undefined) return;
                if (type === 'contextmenu') event.preventDefault();
                if (!options.getPicker?.()) action(skillId, event as MouseEvent);
            });
        on('dblclick', '.icon, .name', (skillId) => book.useSkillID(skillId));
        on('contextmenu', '.icon, .name', (skillId, event) => SkillDescription.toggleSkill(skillId, event, window));
        on('mousedown', '.selectable', (skillId) => this.select(skillId));
        on('click', '.levelup', (skillId) => this.raise([skillId]));
        on('click', '.currentUp', (skillId) => book.stepLevel(skillId, 1));
        on('click', '.currentDown', (skillId) => book.stepLevel(skillId, -1));
        const pick = (event: Event) => {
            const skillId = findSkillId(event, '.skill');
            const picker = options.getPicker?.();
            if (skillId === undefined || !picker) return;
            // The picker may be gone after this click. If the click went further, it would then also raise the skill.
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
        book.onChange((change) => this.follow(change));
        this.redraw();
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

    refreshAll(): void {
        for (const skillId of this.elements.keys()) this.refresh(skillId);
    }

    /**
     * Raises each skill by one level for each time that it is listed. False while the answer for earlier levels is
     * awaited.
     */
    raise(skillIds: readonly number[]): boolean {
        const SKID = skillIds.at(-1);
        if (SKID === undefined || this.raising.isWaiting) return false;
        const learned = this.book.owned.get(SKID)?.level ?? 0;
        this.awaited = { SKID, level: learned + skillIds.filter((id) => id === SKID).length };
        return this.raising.ask(() => {
            for (const id of skillIds) this.book.raise(id);
        });
    }

    private follow(change: SkillBookChange): void {
        this.followLevels(change);
        if (change.kind === 'replaced') this.redraw();
        else if (change.kind === 'points') this.followPoints();
        else if (this.elements.has(change.skill.SKID)) this.refresh(change.skill.SKID);
        else this.options.place(change.skill);
    }

    private followLevels(change: SkillBookChange): void {
        const { awaited } = this;
        if (change.kind === 'points' || !awaited) return;
        const isRaised =
            change.kind === 'replaced' || (change.skill.SKID === awaited.SKID && change.skill.level >= awaited.level);
        if (isRaised) this.raising.settle();
    }

    /** Updates the buttons for raising skills, which are shown only while there are points. */
    private followPoints(): void {
        const hasPoints = this.book.points !== 0;
        if (hasPoints !== this.hadPoints) this.refreshAll();
        this.hadPoints = hasPoints;
    }

    private redraw(): void {
        for (const element of [...this.elements.values()].flat()) element.remove();
        this.elements.clear();
        this.hadPoints = this.book.points !== 0;
        if (this.options.placeAll) this.options.placeAll();
        else for (const skill of this.book.owned.values()) this.options.place(skill);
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
