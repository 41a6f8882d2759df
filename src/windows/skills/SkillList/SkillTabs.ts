import { after } from '../../../core/after';
import { SkillInfo } from '../../../db/tables/skills/SkillInfo';
import { SkillTree } from '../../../db/tables/skills/SkillTree';
import type { SkillRecord } from '../../../player/skills/SkillRecord';
import { createElement } from '../../../ui/kit/createElement';
import { Tabs } from '../../../ui/kit/Tabs';
import type { GUIComponent } from '../../../ui/window/GUIComponent';
import { buildJobTree, buildTreeIndex, collectPrerequisites, type JobTree, type TreeIndex } from '../planning/jobTree';
import type { SkillViews } from '../SkillViews';
import { SkillGrid } from './SkillGrid';

/** The number of the tab for skills outside the job's tree. Tabs count from 1. */
const ETC_TAB = 5;
/**
 * How long a skill and those that it needs stay marked after the pointer has left it. If the pointer reaches another
 * skill in this time, the marks that both have in common don't flicker.
 */
const MARKS_LINGER_MS = 100;

interface Place {
    readonly tab: number;
    readonly cell: number;
}

/** The five tabs of the skill window, each as a list and as a tree. */
export class SkillTabs {
    private readonly views: SkillViews;
    private readonly tables: readonly HTMLElement[];
    private readonly grids: readonly SkillGrid[];
    private readonly listLabels: readonly HTMLElement[];
    private readonly treeLabels: readonly HTMLElement[];
    private readonly groups: readonly Tabs[];
    private tree: JobTree = new Map();
    private index: TreeIndex = new Map();
    /** The marked cells with the levels that they show; 0 means that no level is shown. */
    private readonly marks = new Map<HTMLElement, number>();
    private keepMarks = () => {};

    constructor(owner: GUIComponent, views: SkillViews) {
        this.views = views;
        this.tables = owner.queryAll('.skills');
        this.listLabels = owner.queryAll('.tab-label-mini');
        this.treeLabels = owner.queryAll('.tab-label');
        const treePanes = owner.queryAll('.contentbig .tab-content');
        this.grids = treePanes.map((pane) => new SkillGrid(pane));
        const onSelect = (index: number) => this.select(index);
        this.groups = [
            new Tabs(this.listLabels, { panes: owner.queryAll('.content .tab-content'), onSelect }),
            new Tabs(this.treeLabels, { panes: treePanes, onSelect }),
        ];
    }

    /** Empties the trees and lays them out for a job. */
    setJob(job: number): void {
        this.tree = new Map([...buildJobTree(job, SkillTree)].filter(([tab]) => tab >= 1 && tab < ETC_TAB));
        this.index = buildTreeIndex(this.tree, job, SkillInfo, SkillTree);
        this.unmarkAll();
        for (const grid of this.grids) grid.clear();
    }

    /** Puts an owned skill into a cell and a row, in the last tab that has a place for it. */
    addSkill({ SKID, upgradable }: SkillRecord): void {
        const { tab, cell: number } = this.findPlaces(SKID).at(-1) ?? {
            tab: ETC_TAB,
            cell: this.grids[ETC_TAB - 1].skillCount,
        };
        const cell = this.grids[tab - 1].openCell(number);
        this.unmarkAll();
        cell?.replaceChildren(this.views.createCell(SKID));
        cell?.classList.toggle('upgradable', Boolean(upgradable));
        this.tables[tab - 1].append(this.views.createRow(SKID));
    }

    /** Shows the skills that can still be learned, and hides the tabs that stay empty. */
    complete(): void {
        for (const [tab, cells] of this.tree) this.prepareSkillTree(cells, tab);
        for (let at = 1; at < ETC_TAB - 1; at++) {
            this.listLabels[at].hidden = this.tables[at].childElementCount === 0;
            this.treeLabels[at].hidden = this.grids[at].skillCount === 0;
        }
        if (this.listLabels[this.groups[0].selected].hidden) this.select(0);
    }

    /** Marks a skill and all skills that it needs, with the needed levels. */
    highlight(skillId: number): void {
        this.keepMarks();
        const wanted = new Map<HTMLElement, number>();
        for (const [id, level] of [[skillId, 0], ...collectPrerequisites(skillId, this.index)]) {
            for (const { tab, cell: number } of this.findPlaces(id)) {
                const cell = this.grids[tab - 1].findCell(number);
                if (cell) wanted.set(cell, level);
            }
        }
        for (const [cell, level] of this.marks) if (wanted.get(cell) !== level) this.unmark(cell);
        for (const [cell, level] of wanted) if (!this.marks.has(cell)) this.mark(cell, level);
    }

    clearHighlight(): void {
        this.keepMarks();
        this.keepMarks = after(MARKS_LINGER_MS, () => this.unmarkAll());
    }

    private mark(cell: HTMLElement, level: number): void {
        this.marks.set(cell, level);
        cell.classList.add('needleSkill');
        if (level) cell.append(createElement('div', 'counterSkill', String(level)));
    }

    private unmark(cell: HTMLElement): void {
        this.marks.delete(cell);
        cell.classList.remove('needleSkill');
        cell.querySelector('.counterSkill')?.remove();
    }

    private unmarkAll(): void {
        for (const cell of this.marks.keys()) this.unmark(cell);
    }

    private prepareSkillTree(cells: ReadonlyMap<number, number>, tab: number): void {
        const table = this.tables[tab - 1];
        for (const [skillId, number] of cells) {
            const cell = SkillInfo[skillId] && this.grids[tab - 1].findCell(number);
            if (!cell) continue;
            if (!cell.firstChild) cell.append(this.views.createCell(skillId));
            if (!table.querySelector(`.id${skillId}`)) table.append(this.views.createRow(skillId));
        }
    }

    private findPlaces(skillId: number): Place[] {
        return [...this.tree].flatMap(([tab, cells]) => {
            const cell = cells.get(skillId);
            return cell === undefined ? [] : [{ tab, cell }];
        });
    }

    private select(index: number): void {
        for (const group of this.groups) group.selected = index;
    }
}
