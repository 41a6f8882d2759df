import { getSkillDescription } from '../../../db/lookups/messages';
import { Frame } from '../../../ui/kit/Frame';
import { closeWith } from '../../../ui/window/closeWith';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { getSceneSize } from '../../../ui/window/getSceneSize';
import { UIManager } from '../../../ui/window/UIManager';
import { getPlayerJob } from '../getPlayerJob';
import { formatSkillDescription } from './formatSkillDescription';
import styles from './SkillDescription.css?raw';
import markup from './SkillDescription.html?raw';

const CLOSED = -1;
const POINTER_GAP_PX = 10;

type Point = Readonly<Pick<MouseEvent, 'pageX' | 'pageY'>>;

/** The pop-up that describes one skill, beside the point where the player has asked for it. */
class SkillDescriptionWindow extends GUIComponent {
    readonly frame = new Frame(this, { handle: 'body', escape: true });
    /** The id of the shown skill. */
    uid = CLOSED;

    override render(): string {
        return markup;
    }

    override onRemove(): void {
        this.uid = CLOSED;
    }

    setSkill(skillId: number, { pageX, pageY }: Point): void {
        this.uid = skillId;
        this.query('.content').replaceChildren(formatSkillDescription(getSkillDescription(skillId), getPlayerJob()));
        const box = this.query('#SkillDescription').getBoundingClientRect();
        const { width, height } = getSceneSize();
        const place = (pointer: number, last: number) => Math.max(Math.min(pointer + POINTER_GAP_PX, last), 0);
        this.ui?.css({ left: place(pageX, width - box.width), top: place(pageY, height - box.height) });
    }

    /**
     * Opens the description of a skill that the player has pressed in a window. If it is already open for this skill, it
     * stays where it is.
     */
    showSkill(skillId: number, at: Point, from?: GUIComponent): void {
        closeWith(this, from);
        if (this.uid === skillId) return;
        this.show();
        this.setSkill(skillId, at);
    }

    toggleSkill(skillId: number, at: Point, from?: GUIComponent): void {
        if (this.uid === skillId) this.frame.toggle();
        else this.showSkill(skillId, at, from);
    }
}

export const SkillDescription = UIManager.addComponent(new SkillDescriptionWindow('SkillDescription', styles));
