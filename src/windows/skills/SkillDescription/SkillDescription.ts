import { MouseState } from '../../../core/input/MouseState';
import { getSkillDescription } from '../../../db/lookups/messages';
import { Frame } from '../../../ui/kit/Frame';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { getSceneSize } from '../../../ui/window/getSceneSize';
import { UIManager } from '../../../ui/window/UIManager';
import { getPlayerJob } from '../getPlayerJob';
import { formatSkillDescription } from './formatSkillDescription';
import styles from './SkillDescription.css?raw';
import markup from './SkillDescription.html?raw';

const CLOSED = -1;
const POINTER_GAP_PX = 10;

/** The pop-up beside the pointer that describes one skill. */
class SkillDescriptionWindow extends GUIComponent {
    readonly frame = new Frame(this, { handle: 'body', escape: true });
    /** The skill that is shown. */
    uid = CLOSED;

    override render(): string {
        return markup;
    }

    override onRemove(): void {
        this.uid = CLOSED;
    }

    setSkill(skillId: number): void {
        this.uid = skillId;
        this.query('.content').replaceChildren(formatSkillDescription(getSkillDescription(skillId), getPlayerJob()));
        const box = this.query('#SkillDescription').getBoundingClientRect();
        const { width, height } = getSceneSize();
        const place = (pointer: number, last: number) => Math.max(Math.min(pointer + POINTER_GAP_PX, last), 0);
        const { x, y } = MouseState.screen;
        this.ui?.css({ left: place(x, width - box.width), top: place(y, height - box.height) });
    }

    /** Opens for a skill, and stays where it is when it is open for that one. */
    showSkill(skillId: number): void {
        if (this.uid === skillId) return;
        this.append();
        this.setSkill(skillId);
    }

    toggleSkill(skillId: number): void {
        if (this.uid === skillId) this.remove();
        else this.showSkill(skillId);
    }
}

export const SkillDescription = UIManager.addComponent(new SkillDescriptionWindow('SkillDescription', styles));
