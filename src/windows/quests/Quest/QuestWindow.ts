import { shorten } from '../../../core/text/formatText';
import { createElement } from '../../../ui/kit/createElement';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { describeProgress, type QuestEntry } from './QuestLog';
import styles from './QuestWindow.css?raw';

const LONGEST_TEXT = 25;

function createBlock({ title, summary, hunt_list }: QuestEntry): HTMLElement {
    const block = createElement('div', 'quest');
    block.append(
        createElement('div', 'title', shorten(title, LONGEST_TEXT)),
        createElement('div', 'summary', shorten(summary, LONGEST_TEXT)),
        ...Object.values(hunt_list).map((hunt) => createElement('div', 'hunt', hunt.mobName + describeProgress(hunt))),
    );
    return block;
}

/** The tracker: a few quests and their hunts, written over the map. The renewed list fills and switches it. */
class QuestTracker extends GUIComponent {
    override mouseMode = GUIComponent.MouseMode.CROSS;
    override needFocus = false;

    override render(): string {
        return '<div id="QuestWindow"></div>';
    }

    setQuestList(quests: readonly QuestEntry[]): void {
        this.query('#QuestWindow').replaceChildren(...quests.map(createBlock));
    }
}

export const QuestWindow = UIManager.addComponent(new QuestTracker('QuestWindow', styles));
