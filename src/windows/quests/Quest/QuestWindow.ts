/*
 * Writes the tracked quests over the map as small blocks of title, summary and hunts. The quest
 * log decides which quests are tracked, and each of its changes redraws the whole list. Visibility
 * is controlled from the quest list window.
 */
import { shorten } from '../../../core/text/formatText';
import { describeProgress, type QuestEntry, questLog } from '../../../player/quests/questLog';
import { createElement } from '../../../ui/kit/createElement';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import styles from './QuestWindow.css?raw';
import phoneStyles from './QuestWindow.phone.css?raw';

const LONGEST_TEXT = 25;

/**
 * The texts are shortened to the limit above, but the names of monsters are not. A quest without
 * hunts gives just a title and a summary.
 */
function createBlock({ title, summary, hunt_list }: QuestEntry): HTMLElement {
    const block = createElement('div', 'quest');
    block.append(
        createElement('div', 'title', shorten(title, LONGEST_TEXT)),
        createElement('div', 'summary', shorten(summary, LONGEST_TEXT)),
        ...Object.values(hunt_list).map((hunt) => createElement('div', 'hunt', hunt.mobName + describeProgress(hunt))),
    );
    return block;
}

/** The tracker: a few quests and their hunts, written over the map. The renewed list switches it on and off. */
class QuestTracker extends GUIComponent {
    override mouseMode = GUIComponent.MouseMode.CROSS;
    override needFocus = false;

    override render(): string {
        return '<div id="QuestWindow"></div>';
    }

    override init(): void {
        questLog.onChange(() => this.setQuestList(questLog.listTracked()));
        // The listener reports later changes, so the quests already in the log are drawn here.
        this.setQuestList(questLog.listTracked());
    }

    setQuestList(quests: readonly QuestEntry[]): void {
        this.query('#QuestWindow').replaceChildren(...quests.map(createBlock));
    }
}

export const QuestWindow = UIManager.addComponent(
    new QuestTracker('QuestWindow', styles, { form: 'hud', sheet: phoneStyles }),
);
