/*
 * Shows the details of one quest: texts, hunts, rewards and deadline. The list window calls
 * setQuestInfo and then shows the pane. From then on questID links the pane to the log, and each
 * change of the log fills it again or closes it. Two instances exist, one for each layout, and
 * they differ in their markup and in how they present hunts.
 */
import { getItemInfo } from '../../../db/lookups/items/itemInfo';
import type { QuestRewardItem } from '../../../db/state/contentRecords';
import { describeProgress, type HuntTarget, type QuestEntry, questLog } from '../../../player/quests/questLog';
import { createElement } from '../../../ui/kit/createElement';
import { Frame } from '../../../ui/kit/Frame';
import { onGameLink } from '../../../ui/kit/gameText';
import { showPicture } from '../../../ui/kit/showPicture';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { toggleItemDetails } from '../../items/ItemInfo/itemDetails';
import { Navigation } from '../../navigation/Navigation/Navigation';
import { formatName, formatQuestText } from './formatQuestText';
import styles from './QuestHelper.css?raw';
import renewedMarkup from './QuestHelper.html?raw';
import phoneStyles from './QuestHelper.phone.css?raw';
import classicMarkup from './QuestHelperV1.html?raw';

function createHuntLine(hunt: HuntTarget): HTMLElement {
    const line = createElement('div', 'hunt');
    line.append(formatName(hunt.mobName), describeProgress(hunt));
    return line;
}

function createHuntChoice({ mobName, huntCount, maxCount }: HuntTarget): HTMLOptionElement {
    // An option holds plain text, so the formatted name is reduced to its text content.
    const choice = new Option(formatName(mobName).textContent);
    // The counts travel with the option as data attributes. showChosenHunt reads them back as
    // strings, without needing the quest.
    Object.assign(choice.dataset, { huntCount, maxCount });
    return choice;
}

function createReward({ ItemID, ItemNum }: QuestRewardItem): HTMLElement {
    const { identifiedResourceName, identifiedDisplayName } = getItemInfo(ItemID);
    const [reward, frame, icon, name] = ['reward', 'frame', 'icon', 'name'].map((part) => createElement('div', part));
    showPicture(frame, 'renew_questui/img_questiocn.bmp');
    showPicture(icon, `item/${identifiedResourceName}.bmp`);
    frame.append(icon);
    // An item without a display name gets an empty name instead of the word "undefined".
    name.append(formatQuestText(identifiedDisplayName ?? ''));
    reward.append(frame, name, createElement('div', 'count', String(ItemNum)));
    return reward;
}

/** The window with all details of one quest. The list window fills and places it. */
export class QuestHelperWindow extends GUIComponent {
    override staysInPage = true;
    readonly frame = new Frame(this);

    /** The id of the shown quest. */
    questID: number | undefined;

    private readonly renewLayout: boolean;

    constructor(name: string, renewLayout: boolean) {
        super(name, styles, { sheet: phoneStyles });
        this.renewLayout = renewLayout;
    }

    override render(): string {
        return this.renewLayout ? renewedMarkup : classicMarkup;
    }

    override init(): void {
        // Wired once on the root of the window, because setQuestInfo replaces the texts and their
        // links at each call.
        onGameLink(this.query('.ui-window'), {
            item: (ITID) => toggleItemDetails({ ITID, IsIdentified: true }, { from: this }),
            navigation: (info, name) => Navigation.followLink(info, name),
        });
        // The drop-down list of monsters belongs to the classic layout. The renewed one writes all
        // hunts below each other.
        if (!this.renewLayout) this.query('.monster').addEventListener('change', () => this.showChosenHunt());
        questLog.onChange(() => this.follow());
    }

    setQuestInfo(quest: QuestEntry): void {
        // Must be compared before questID is overwritten, or every call would look like an update
        // of the same quest.
        const isSame = this.questID === quest.questID;
        this.questID = quest.questID;
        const hunts = Object.values(quest.hunt_list);
        // The lines are joined first, so that the formatter sees the whole description as one
        // text.
        const description = formatQuestText(quest.description.join('\n'));
        this.fill('.title', formatQuestText(quest.title));
        if (!this.renewLayout) {
            this.fill('.summary', formatQuestText(quest.summary));
            this.fill('.objective', description);
            const list = this.query<HTMLSelectElement>('.monster');
            // Read before the options are replaced, which would lose the choice. An update of the
            // same quest keeps index 2 at 2, while another quest starts at 0.
            const chosen = isSame ? list.selectedIndex : 0;
            list.replaceChildren(...hunts.map(createHuntChoice));
            list.selectedIndex = chosen;
            // Setting selectedIndex from code fires no change event, so the counts have to be
            // refreshed by hand. This also blanks them when the quest has no hunts.
            this.showChosenHunt();
            return;
        }
        this.fill('.description', description);
        this.fill('.monsters', ...hunts.map(createHuntLine));
        // A reward of 0 leaves the field blank rather than showing a zero.
        this.fill('.exp', quest.reward_exp_base > 0 ? String(quest.reward_exp_base) : '');
        this.fill('.jexp', quest.reward_exp_job > 0 ? String(quest.reward_exp_job) : '');
        this.fill('.items', ...quest.reward_item_list.map(createReward));
        // end_time is in seconds and Date expects milliseconds, so 60 becomes 60000. A missing
        // time or 0 leaves the field blank.
        this.fill('.deadline', quest.end_time ? `Deadline [${new Date(quest.end_time * 1000).toLocaleString()}]` : '');
    }

    /**
     * Dropping the id also cuts the link to the log, so later changes don't fill the pane again.
     * The window itself stays as it is; clean also hides it.
     */
    clearQuestDesc(): void {
        this.questID = undefined;
        for (const field of this.queryAll('[data-field]')) field.replaceChildren();
    }

    clean(): void {
        this.clearQuestDesc();
        this.hide();
    }

    toggle(): void {
        this.frame.toggle();
    }

    /** Updates the window after a change of its quest, and closes it when the quest is gone. */
    private follow(): void {
        // Nothing is shown, so there is nothing to update.
        if (this.questID === undefined) return;
        const quest = questLog.get(this.questID);
        // The change isn't examined, so a change of another quest also refills the fields. The
        // chosen monster survives this, because the id is the same.
        if (quest) this.setQuestInfo(quest);
        else this.clean();
    }

    /**
     * Replaces the old content. Strings are inserted as text and not parsed as markup, and a call
     * without content empties the element.
     */
    private fill(selector: string, ...content: (Node | string)[]): void {
        this.query(selector).replaceChildren(...content);
    }

    private showChosenHunt(): void {
        // With no option selected the defaults give two empty strings.
        const { huntCount = '', maxCount = '' } =
            this.query<HTMLSelectElement>('.monster').selectedOptions[0]?.dataset ?? {};
        this.fill('.killed', huntCount);
        this.fill('.limited', maxCount);
    }
}

export const QuestHelper = UIManager.addComponent(new QuestHelperWindow('QuestHelper', true));
export const QuestHelperV1 = UIManager.addComponent(new QuestHelperWindow('QuestHelperV1', false));
