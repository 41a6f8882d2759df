import { UIManager } from '../../../ui/window/UIManager';
import { type SkillListOptions, SkillListWindow } from './SkillListWindow';
import { SkillTreeWindow } from './SkillTreeWindow';

interface Options extends Omit<SkillListOptions, 'dragFrom'> {
    readonly name: string;
    /** The source's name in a drag's payload. By default, it is the window's name. */
    readonly dragFrom?: string;
    /** Whether the window has tabs by job, the tree and the plan, in place of a plain list. */
    readonly hasTabs?: boolean;
}

/** Makes and registers a window of the skill list's family. */
export function createSkillListWindow({ name, hasTabs, dragFrom = name, ...options }: Options): SkillListWindow {
    const Layout = hasTabs ? SkillTreeWindow : SkillListWindow;
    return UIManager.addComponent(new Layout(name, { dragFrom, ...options }));
}
