/*
 * Shows the player's homunculus and can feed it automatically. News goes into the shared
 * homunculus record, and draw rebuilds every row from that record, not from the news itself. The
 * buttons and the name field call homunculusRequests. The feeding switch lives in the frame's
 * saved record; depending on a feature flag, the server also gets it as a setting, or a timer in
 * this window checks the hunger. That timer starts in onAppend and must end in onRemove.
 */
import { every } from '../../core/every';
import { ConfigStore } from '../../core/state/ConfigStore';
import type { HomunculusRecord } from '../../core/state/companionRecords';
import { hasFeature } from '../../core/state/features';
import { spans } from '../../core/state/spans';
import { getPlayer } from '../../entities/getPlayer';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { homunculus } from '../../player/company/companions';
import { Frame } from '../../ui/kit/Frame';
import { saveRecord } from '../../ui/kit/placement';
import type { TickBox } from '../../ui/kit/TickBox';
import { UIManager } from '../../ui/window/UIManager';
import { SkillListHOM } from '../skills/SkillList/CompanionSkillLists';
import { createFeedingBox, FEEDING_ROW, NameField } from './careControls';
import { homunculusRequests } from './companionRequests';
import { fighters } from './Fighter';
import { FighterWindow, renderGauge, renderRow, STRENGTH_KEYS } from './FighterWindow/FighterWindow';
import { describeIntimacy } from './moods';

/**
 * Names the feeding switch in the config request, where it goes out with 1 for on and 0 for off.
 */
const FEEDING_CONFIG = 3;
const FEEDING_MS = 60_000;
/**
 * The hunger limit when the configuration gives none. The limit itself still feeds: 30 does, 31
 * doesn't.
 */
const HUNGRY_PERCENT = 30;
const FULL = 100;
/** From this value of `bModified` on, the name can't be changed any more. */
const NAME_IS_FINAL = 5;

const NAME_ROW = `
    <div class="row">
        <span class="label">Name</span>
        <input class="name" type="text" data-max-bytes="23" aria-label="Name" data-no-drag>
        <ui-button class="rename" picture="btn_rewrite" data-no-drag>Rename</ui-button>
    </div>`;
const FEED_BUTTON = '<ui-button class="feed" picture="btn_feed" data-no-drag>Feed</ui-button>';

class HomunculusWindow extends FighterWindow {
    readonly frame = new Frame(this, {
        defaults: { x: 100, y: 200, show: false, autoFeed: 0 },
        handle: 'body',
        escape: true,
    });
    override captureKeyEvents = true;
    onConfigUpdate = (Config: number, Value: number) => sendRequest(PACKET.CZ.CONFIG, { Config, Value });

    protected readonly pointsSeparator = '/';
    /**
     * Created in init, so draw and onKeyDown depend on init having run.
     */
    private nameField!: NameField;
    private feedingBox: TickBox | undefined;
    private stopFeedingTimer: (() => void) | undefined;

    protected get skillList() {
        return SkillListHOM;
    }

    override render(): string {
        const care = renderGauge('Hunger', 'hunger') + renderRow('Intimacy', 'intimacy', FEED_BUTTON) + FEEDING_ROW;
        return this.renderFrame('Homunculus Info', NAME_ROW, renderGauge('EXP', 'exp') + care);
    }

    override init(): void {
        super.init();
        this.nameField = new NameField(this, (name) => homunculusRequests.rename(name));
        this.query('.feed').addEventListener('click', () => homunculusRequests.feed());
        // The server stores for each character whether the homunculus is fed automatically. Until it has sent this,
        // automatic feeding is off.
        spans.stay.onEnd(() => {
            // Where the server doesn't keep the switch, the player's saved choice stays for the
            // next stay.
            if (hasFeature('homunculusFeeding')) this.setFeedConfig(0);
        });
        this.feedingBox = createFeedingBox(this, () => {
            // Flips the stored switch, not the state of the box; setFeedConfig then brings the box
            // in line. The server is told only if it keeps the switch.
            const value = this.frame.record.autoFeed ? 0 : 1;
            this.setFeedConfig(value);
            if (hasFeature('homunculusFeeding')) this.onConfigUpdate(FEEDING_CONFIG, value);
        });
        // Shows what the record already holds. This has to come after nameField is created,
        // because draw uses it.
        this.draw();
    }

    override onAppend(): void {
        this.showFeeding();
        const isServerFeeding = hasFeature('homunculusFeeding');
        // The timer stands in for servers without the feature and must be enabled in the
        // configuration. The two ways exclude each other, and with neither the feeding row is
        // hidden.
        const isClientFeeding = !isServerFeeding && ConfigStore.get('enableHomunAutoFeed', false);
        this.query('.feeding').hidden = !isServerFeeding && !isClientFeeding;
        if (isClientFeeding) this.startAutoFeed();
    }

    override onRemove(): void {
        // The base class stops the AI loop here, so the call must stay beside the end of the
        // feeding timer.
        super.onRemove();
        this.stopAutoFeed();
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        // While the player types in a field, keys go to the name field, so they don't reach the
        // frame's own key handling.
        return this.isEditableFocused() ? this.nameField.onKeyDown(event) : this.frame.onKeyDown(event);
    }

    setInformations(news: Partial<HomunculusRecord> | undefined): void {
        // Nothing is drawn here; drawing is left to the onChange callback that the base class
        // registers in init.
        if (news) homunculus.learn(news);
    }

    setFeedConfig(value: number): void {
        // Only 1 counts as on, since the readers compare with exactly that number. Turning it on
        // also checks the hunger at once.
        this.frame.record.autoFeed = value;
        saveRecord(this.frame.record);
        this.showFeeding();
        this.feedIfHungry();
    }

    startAutoFeed(): void {
        // Ends a running timer first, so a repeated start can't leave two of them feeding.
        this.stopAutoFeed();
        // A missing, unreadable, zero or negative period fails the test below and gives one
        // minute; 30000 gives half a minute.
        const periodMs = Number(ConfigStore.get('homunAutoFeedTimeMs'));
        this.stopFeedingTimer = every(periodMs > 0 ? periodMs : FEEDING_MS, () => this.feedIfHungry());
        this.feedIfHungry();
    }

    stopAutoFeed(): void {
        this.stopFeedingTimer?.();
        this.stopFeedingTimer = undefined;
    }

    protected requestDismissal(): void {
        homunculusRequests.dismiss();
    }

    protected override draw(): void {
        const { record } = homunculus;
        // As long as bModified is unknown, the default makes the name count as final, so renaming
        // stays off.
        const { bModified = NAME_IS_FINAL, aspd, exp, maxEXP = 0, nFullness, nRelationship } = record;
        this.nameField.allowRenaming(bModified < NAME_IS_FINAL);
        this.nameField.show(record.szName ?? '');
        this.write('level', record.nLevel);
        for (const key of STRENGTH_KEYS) this.write(key, record[key]);
        // Must follow the loop, which has just written the raw value into the same row. A raw 455
        // gives 200 - 45.5 = 154.5, shown as 154.
        if (aspd !== undefined) this.write('aspd', Math.floor(200 - aspd / 10));
        this.drawPoints(record);
        this.write('exp', exp === undefined ? '' : `${exp}/${maxEXP}`);
        // An unknown exp, or a maximum of 0, gives an empty gauge instead of an invalid share.
        this.drawGauge('exp', exp && maxEXP > 0 ? exp / maxEXP : 0);
        this.write('hunger', nFullness === undefined ? '' : `${nFullness}/${FULL}`);
        this.drawGauge('hunger', (nFullness ?? 0) / FULL, true);
        this.write('intimacy', nRelationship === undefined ? '' : describeIntimacy(nRelationship));
    }

    private showFeeding(): void {
        if (this.feedingBox) this.feedingBox.checked = this.frame.record.autoFeed === 1;
    }

    private feedIfHungry(): void {
        // Health that isn't known counts as 0, so nothing is fed before the record has it. The
        // player must be alive too.
        const { hp = 0, nFullness } = homunculus.record;
        const isAlive = homunculus.id !== 0 && hp > 0 && (getPlayer()?.life.hp ?? 0) > 0;
        if (this.frame.record.autoFeed !== 1 || !isAlive || nFullness === undefined) return;
        const isHungry = nFullness <= ConfigStore.get('homunAutoFeedPercent', HUNGRY_PERCENT);
        if (isHungry) homunculusRequests.feedUnasked();
    }
}

export const HomunInformations = UIManager.addComponent(new HomunculusWindow('HomunInformations', fighters.homunculus));
