/*
 * Shows the homunculus from the news passed to setInformations, and can feed it automatically.
 * Figures are written straight into the rows, and skill points are handed to the skill list.
 * Feeding, renaming and dismissal go out through function fields that do nothing until they are
 * assigned. The automatic feeding switch is kept in the frame's saved record, while the hunger it
 * acts on is read from the entity's life. Where the server doesn't offer feeding, a timer started
 * in onAppend does the checks until onRemove stops it.
 */
import { every } from '../../../core/every';
import { ConfigStore } from '../../../core/state/ConfigStore';
import { hasFeature } from '../../../core/state/features';
import { getPlayer } from '../../../entities/getPlayer';
import { Frame } from '../../../ui/kit/Frame';
import { saveRecord } from '../../../ui/kit/placement';
import type { TickBox } from '../../../ui/kit/TickBox';
import { UIManager } from '../../../ui/window/UIManager';
import { SkillListHOM } from '../../skills/SkillList/CompanionSkillLists';
import { createFeedingBox, FEEDING_ROW, NameField } from '../careControls';
import { homunculus } from '../Fighter';
import { FighterWindow, renderGauge, renderRow, STRENGTH_KEYS, type Strength } from '../FighterWindow/FighterWindow';
import { describeIntimacy } from '../moods';

/**
 * Sent as the config number together with 1 for on or 0 for off when the player flips the box.
 */
const FEEDING_CONFIG = 3;
/**
 * The pause between two hunger checks when the configuration gives no positive number.
 */
const FEEDING_MS = 60_000;
const HUNGRY_PERCENT = 30;
/** `bModified` from which the name stays. */
const NAME_IS_FINAL = 5;

/**
 * maxlength makes the browser stop typed input at 23 UTF-16 units, which is a count of characters
 * and not of bytes.
 */
const NAME_ROW = `
    <div class="row">
        <span class="label">Name</span>
        <input class="name" type="text" maxlength="23" aria-label="Name" data-no-drag>
        <ui-button class="rename" picture="btn_rewrite" data-no-drag>Rename</ui-button>
    </div>`;
const FEED_BUTTON = '<ui-button class="feed" picture="btn_feed" data-no-drag>Feed</ui-button>';

type Figure = 'bModified' | 'nLevel' | 'nFullness' | 'nRelationship' | 'SKPoint';
type Amount = 'hp' | 'maxHP' | 'sp' | 'maxSP' | 'exp' | 'maxEXP';
/** What a record lacks stays as it is. */
type HomunculusNews = Partial<Strength & Readonly<Record<Figure | Amount, number> & { szName: string }>>;

class HomunculusWindow extends FighterWindow {
    readonly frame = new Frame(this, {
        defaults: { x: 100, y: 200, show: false, autoFeed: 0 },
        handle: 'body',
        escape: true,
    });
    override captureKeyEvents = true;
    /**
     * The pair last given to setExp. The starting values 0 and 1 stand for no progress with a
     * maximum that can be divided by.
     */
    base_exp = 0;
    base_exp_next = 1;

    /**
     * These fields start as empty functions, so a click before they are assigned has no effect and
     * raises no error.
     */
    reqHomunFeed: () => void = () => {};
    /** Feeds without asking the player. */
    sendHomunFeed: () => void = () => {};
    reqDeleteHomun: () => void = () => {};
    reqHomunAction: (command: number) => void = () => {};
    reqNameEdit: (name: string) => void = () => {};
    onConfigUpdate: (config: number, value: number) => void = () => {};

    protected readonly pointsSeparator = '/';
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
        // The arrow reads reqNameEdit when the name is sent, so a function assigned after init is
        // still used. Passing the field itself would keep the empty one. The feed button below
        // works the same way.
        this.nameField = new NameField(this, (name) => this.reqNameEdit(name));
        this.query('.feed').addEventListener('click', () => this.reqHomunFeed());
        this.feedingBox = createFeedingBox(this, () => {
            // The next value comes from the saved switch and not from the box, which setFeedConfig
            // updates afterwards.
            const value = this.frame.record.autoFeed ? 0 : 1;
            this.setFeedConfig(value);
            if (hasFeature('homunculusFeeding')) this.onConfigUpdate(FEEDING_CONFIG, value);
        });
    }

    override onAppend(): void {
        this.showFeeding();
        const isServerFeeding = hasFeature('homunculusFeeding');
        // Feeding by this window needs both a server without the feature and consent in the
        // configuration, which is off by default. If neither way applies, the row is hidden.
        const isClientFeeding = !isServerFeeding && ConfigStore.get('enableHomunAutoFeed', false);
        this.query('.feeding').hidden = !isServerFeeding && !isClientFeeding;
        if (isClientFeeding) this.startAutoFeed();
    }

    override onRemove(): void {
        // Stops the AI loop through the base class; the feeding timer is this class's own and has
        // to be ended separately.
        super.onRemove();
        this.stopAutoFeed();
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        // Typing in a field goes to the name field alone; the frame sees keys only while no field
        // has the focus.
        return this.isEditableFocused() ? this.nameField.onKeyDown(event) : this.frame.onKeyDown(event);
    }

    setInformations(news: HomunculusNews | undefined): void {
        if (!news) return;
        // Comes before the writes below, which need nameField and the rendered rows.
        this.buildHidden();
        const { bModified, szName, aspd, hp, maxHP, sp, maxSP, exp, maxEXP, nFullness, nRelationship, SKPoint } = news;
        // The name can be changed while bModified is 0 to 4; from 5 on, renaming is off.
        if (bModified !== undefined) this.nameField.allowRenaming(bModified < NAME_IS_FINAL);
        if (szName !== undefined) this.nameField.show(szName);
        this.write('level', news.nLevel);
        for (const key of STRENGTH_KEYS) this.write(key, news[key]);
        // Replaces the raw figure that the loop has just put into this row, so it can't move above
        // the loop. A raw 500 gives 200 - 50 = 150.
        if (aspd !== undefined) this.write('aspd', Math.floor(200 - aspd / 10));
        // A bar needs both the value and its maximum, so news with only one of them leaves the bar
        // untouched. Spell points and experience follow the same rule.
        if (hp !== undefined && maxHP !== undefined) this.setHpSpBar('hp', hp, maxHP);
        if (sp !== undefined && maxSP !== undefined) this.setHpSpBar('sp', sp, maxSP);
        if (exp !== undefined && maxEXP !== undefined) this.setExp(exp, maxEXP);
        if (nFullness !== undefined) this.setHunger(nFullness);
        if (nRelationship !== undefined) this.setIntimacy(nRelationship);
        if (SKPoint !== undefined) SkillListHOM.setPoints(SKPoint);
    }

    setExp(exp: number, next: number): void {
        this.base_exp = exp;
        this.base_exp_next = next;
        this.write('exp', `${exp}/${next}`);
        // 50 of 200 gives a share of 0.25, and a maximum of 0 gives an empty gauge. This gauge
        // never turns red, since it doesn't ask for the warning.
        this.drawGauge('exp', next > 0 ? exp / next : 0);
    }

    setHunger(fullness: number): void {
        this.write('hunger', `${fullness}/100`);
        // The last argument asks for the warning colour: a fullness of 20 is a share of 0.2, below
        // the limit of 0.25, and so is drawn red.
        this.drawGauge('hunger', fullness / 100, true);
    }

    setIntimacy(intimacy: number): void {
        this.write('intimacy', describeIntimacy(intimacy));
    }

    setFeedConfig(value: number): void {
        // The value is stored before the box is updated and the hunger checked, because both read
        // it from the record. Only 1 counts as on.
        this.frame.record.autoFeed = value;
        saveRecord(this.frame.record);
        this.showFeeding();
        this.feedIfHungry();
    }

    startAutoFeed(): void {
        // Makes a repeated start harmless: the old timer ends before its stop function is
        // overwritten and lost.
        this.stopAutoFeed();
        // Number turns a missing setting into a value that isn't above 0, so FEEDING_MS applies.
        const periodMs = Number(ConfigStore.get('homunAutoFeedTimeMs'));
        this.stopFeedingTimer = every(periodMs > 0 ? periodMs : FEEDING_MS, () => this.feedIfHungry());
        this.feedIfHungry();
    }

    stopAutoFeed(): void {
        this.stopFeedingTimer?.();
        this.stopFeedingTimer = undefined;
    }

    protected requestDismissal(): void {
        this.reqDeleteHomun();
    }

    protected override forget(): void {
        super.forget();
        // Returns to the starting pair, so the old fighter's experience isn't kept for the next
        // one.
        this.base_exp = 0;
        this.base_exp_next = 1;
    }

    private showFeeding(): void {
        // The box is created in init, so the switch can be set earlier without one; onAppend then
        // brings it in line.
        if (this.feedingBox) this.feedingBox.checked = this.frame.record.autoFeed === 1;
    }

    private feedIfHungry(): void {
        const life = this.fighter.entity?.life;
        // Feeding needs the switch on, the homunculus present as an entity and alive, and a living
        // player. An absent player counts as having 0 health.
        if (this.frame.record.autoFeed !== 1 || !life || life.hp <= 0 || (getPlayer()?.life.hp ?? 0) <= 0) return;
        // Until the server has told it, the hunger is -1.
        const isHungry = life.hunger >= 0 && life.hunger <= ConfigStore.get('homunAutoFeedPercent', HUNGRY_PERCENT);
        if (isHungry) this.sendHomunFeed();
    }
}

/**
 * Creates the single window of this module, bound to the homunculus, and registers it under the
 * name that is also the id of its root element.
 */
export const HomunInformations = UIManager.addComponent(new HomunculusWindow('HomunInformations', homunculus));
