/*
 * Shows the player's guild in tabs and sends the master's changes to the server. The shared
 * `guild` state is the source: each change it reports goes through `follow`, which redraws the
 * part concerned, while the panes draw the tabs with more content. Selecting a tab asks the server
 * for its data, and the answer comes back as another change. Edits to grades, positions and the
 * notice wait until OK is pressed; closing the window drops them. `onRequestGuildEmblem` and
 * `onSendEmblem` do nothing until they are replaced from outside.
 */
import { getMessage } from '../../../db/lookups/messages';
import { companyRequests } from '../../../player/company/companyRequests';
import { type GuildChange, type GuildInformation, guild, UNKNOWN_ACCESS } from '../../../player/company/guild';
import { UIPreferences } from '../../../preferences/UIPreferences';
import { Frame } from '../../../ui/kit/Frame';
import { isEscape } from '../../../ui/kit/keys';
import { saveRecord } from '../../../ui/kit/placement';
import { TickBox } from '../../../ui/kit/TickBox';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import type { ShortCutCommand } from '../../../ui/window/windowTypes';
import { SkillViews } from '../../skills/SkillViews';
import { GuildCompanion } from '../GuildCompanion/GuildCompanion';
import { attachEmblemPicker } from './attachEmblemPicker';
import styles from './Guild.css?raw';
import markup from './Guild.html?raw';
import phoneStyles from './Guild.phone.css?raw';
import { type GuildTab, GuildTabs } from './GuildTabs';
import { createCell, createValue, nameOrNameless } from './guildCells';
import { readGuildConfig } from './guildConfig';
import { InfoPane } from './InfoPane';
import infoStyles from './InfoPane.css?raw';
import { MemberPane } from './MemberPane';
import memberStyles from './MemberPane.css?raw';
import { PositionPane } from './PositionPane';
import positionStyles from './PositionPane.css?raw';
import { SkillPane } from './SkillPane';
import skillStyles from './SkillPane.css?raw';

const STORAGE_WARNING = 'If you are using a guild storage, all items inside it will disappear.';
/**
 * The changes that redraw a part from `guild.told`. `init` and `empty` replay them all to bring
 * the window in line with the state. Each one must have its own branch in `follow`: a name that
 * fell through to the last branch would call `empty`, which replays this list, and so on without
 * end.
 */
const TOLD: readonly GuildChange[] = [
    'access',
    'information',
    'relations',
    'members',
    'positions',
    'notice',
    'expelled',
];

/** Draws the player's guild. */
export class GuildWindow extends GUIComponent {
    override staysAtWarp = true;
    override staysInPage = true;
    readonly frame = new Frame(this, { escape: true });

    // The engine sets these functions and keeps the emblems.
    onRequestGuildEmblem: (GDID: number, version: number, show: (image: HTMLImageElement) => void) => void = () => {};
    onSendEmblem: (bytes: Uint8Array<ArrayBuffer>) => void = () => {};

    private readonly tabs = new GuildTabs(this, (tab) => this.onTabSelected(tab));
    private readonly info = new InfoPane(this);
    private readonly members = new MemberPane(this);
    private readonly positions = new PositionPane(this);
    private readonly skills = new SkillPane(this);
    /**
     * Keeps a second request from going out while the first is unanswered. The `access` change
     * clears it, and so does the replay in `empty`, so a later guild can be asked about again.
     */
    private accessRequested = false;
    /** Whether the master has typed a notice that is not sent yet. */
    private isNoticeEdited = false;

    get activeTab(): GuildTab['name'] | undefined {
        return this.tabs.active?.name;
    }

    override render(): string {
        return markup;
    }

    /**
     * The tabs and panes are attached before the first replay at the end, which already draws into
     * them.
     */
    override init(): void {
        this.tabs.attach();
        this.skills.attach();
        attachEmblemPicker(this);
        this.query('.btn_ok').addEventListener('click', () => this.commitActiveTab());
        this.query('.btn_disband').addEventListener('click', () => this.promptDisbandGuild());
        // OK appears as soon as the master enters a notice field, before anything is typed. From
        // the first input on, `refreshCommitButton` decides.
        this.query('.notice .editing').addEventListener('focusin', () => this.showControl('.btn_ok', true));
        this.query('.notice .editing').addEventListener('input', () => {
            this.isNoticeEdited = true;
            this.refreshCommitButton();
        });
        // Typed text must not run the game's shortcuts.
        this.query('.panel').addEventListener('keydown', (event) => {
            if (!isEscape(event) && this.isEditableFocused()) event.stopPropagation();
        });
        // The choice is saved before the rows are put in order, so the ordering can read the new
        // preference.
        const onChange = (isSorted: boolean) => {
            UIPreferences.guildMemberListSorted = isSorted;
            saveRecord(UIPreferences);
            this.members.orderMemberRows();
        };
        const checked = UIPreferences.guildMemberListSorted;
        new TickBox(this.query('.sort .box'), { checked, label: this.query('.sort'), onChange });
        // Uses the base class's `hide`, since the one in this class would also discard edits, and
        // there are none yet.
        super.hide();
        // Subscribes first and then replays, so that guild data which came before this window
        // existed is drawn too.
        guild.onChange((change) => this.follow(change));
        for (const change of TOLD) this.follow(change);
    }

    override onAppend(): void {
        this.refreshControls();
    }

    override onRemove(): void {
        this.members.setPainting(false);
        this.discardEdits();
    }

    override onShortCut({ cmd }: ShortCutCommand): void {
        if (cmd === 'TOGGLE') this.toggle();
    }

    toggle(): void {
        // Without a guild the same shortcut opens or closes the dialog for founding one.
        if (!guild.exists) this.promptCreateGuild();
        else this.frame.toggle();
    }

    override show(): void {
        // Must be read before the base class shows the window. Showing a window that is already
        // open then neither selects a tab nor sends a request.
        const wasShown = this.isShown;
        super.show();
        if (wasShown) return;
        // Only the first opening, or the first after `empty`, selects the default tab. Later
        // openings return to the tab that was last active.
        if (!this.activeTab) this.tabs.selectTab();
        this.requestAccessIfUnknown();
        this.refreshControls();
    }

    override hide(): void {
        super.hide();
        this.members.setPainting(false);
        this.discardEdits();
    }

    promptCreateGuild(): void {
        GuildCompanion.toggleCreate();
    }

    promptDisbandGuild(): void {
        // Only the master gets further. The disband dialog opens from the message box's OK, so the
        // storage warning is always seen first.
        if (!guild.isLed) return;
        UIManager.showMessageBox(getMessage(2564, STORAGE_WARNING), 'ok', () => GuildCompanion.openDisband());
    }

    requestAccessIfUnknown(): void {
        // Asks only when all three hold: the access flags are unknown, no request is under way,
        // and there is a guild to ask about.
        if (guild.told.access !== UNKNOWN_ACCESS || this.accessRequested || !guild.exists) return;
        this.accessRequested = true;
        companyRequests.guild.tellAccess();
    }

    /** Updates the window when the player becomes the guild's master, or stops being the master. */
    updateMasterView(): void {
        // Mastership decides which fields can be edited and which buttons appear in several tabs,
        // so they are all redrawn here and not just the open one.
        this.updatePositionView();
        this.updateNoticeView();
        this.skills.refreshLevelUpButtons();
        this.drawMembers();
        this.refreshControls();
    }

    setEmblem(image: HTMLImageElement): void {
        this.info.setEmblem(image);
    }

    updatePositionView(): void {
        this.positions.draw();
        if (!guild.isLed) this.refreshCommitButton();
    }

    /** Shows the notice in force. What the master is typing stays, whatever the server sends meanwhile. */
    updateNoticeView(): void {
        // A player who is no longer master loses the mark of an unsent notice, so the loop below
        // puts the server's text back into the fields.
        this.isNoticeEdited &&= guild.isLed;
        this.showControl('.notice .editing', guild.isLed);
        this.showControl('.notice .reading', !guild.isLed);
        // The keys of the notice double as class names in the markup, for both the editing and the
        // reading version. The reading version is updated even while typed text is being kept.
        for (const [part, text] of Object.entries(guild.told.notice)) {
            if (!this.isNoticeEdited) this.getNoticeField(part).value = text;
            this.query(`.reading .${part}`).textContent = text;
        }
    }

    /** Shows the OK button while there are changes to send. */
    refreshCommitButton(): void {
        const { activeTab } = this;
        // Each tab counts its own edits only. Grades waiting in the members tab do not show the
        // button while the notice tab is open, and it returns when the members tab does.
        const isEdited =
            (activeTab === 'members' && guild.roster.hasPendingGrades) ||
            (activeTab === 'positions' && this.positions.isEdited) ||
            (activeTab === 'notice' && this.isNoticeEdited);
        this.showControl('.btn_ok', isEdited);
    }

    private follow(change: GuildChange): void {
        const { information, access, relations } = guild.told;
        if (change === 'standing') this.updateMasterView();
        else if (change === 'access') {
            // Cleared before the tabs are updated. `setAccess` may move the player to the first
            // tab when the open one is now denied, which in turn requests that tab's data.
            this.accessRequested = false;
            this.tabs.setAccess(access);
        } else if (change === 'information') this.showInformation(information);
        else if (change === 'relations') this.info.showRelations(relations);
        else if (change === 'members') this.drawMembers();
        else if (change === 'positions') this.updatePositionView();
        else if (change === 'notice') this.updateNoticeView();
        else if (change === 'expelled') this.drawExpelled();
        else this.empty();
    }

    private showInformation(info: GuildInformation | undefined): void {
        this.info.show(info);
        this.refreshControls();
        if (!info) return;
        // The emblem may arrive later, when the player has already left or changed guilds. The
        // callback therefore compares the guild ids again and drops an image that belongs to
        // another guild.
        this.onRequestGuildEmblem(info.GDID, info.emblemVersion, (image) => {
            if (guild.told.information?.GDID === info.GDID) this.setEmblem(image);
        });
    }

    private drawExpelled(): void {
        const rows = guild.told.expelled.map(({ charname, reason }) => {
            const row = document.createElement('tr');
            row.append(createCell('name', createValue(nameOrNameless(charname))), createCell('reason', reason));
            return row;
        });
        this.query('.content.history tbody').replaceChildren(...rows);
    }

    /** Hides and empties the window when the player has left the guild or the game. */
    private empty(): void {
        // Hiding comes first and discards all edits, so no unsent change keeps old text in the
        // fields. The reset then leaves no tab active, which makes the next `show` start at the
        // first tab. The replay redraws every part from what `guild.told` holds now, and the
        // emblem is cleared separately because no replayed change removes it.
        this.hide();
        this.tabs.reset();
        for (const change of TOLD) this.follow(change);
        this.info.setEmblem();
    }

    private onTabSelected({ name, flag }: GuildTab): void {
        // A new list would remove the grades that the master has chosen but not sent yet.
        const keepsChoices = guild.roster.hasPendingGrades && (name === 'members' || name === 'positions');
        if (!keepsChoices) companyRequests.guild.tell(flag);
        this.refreshCommitButton();
        this.refreshControls();
    }

    /**
     * Run after each change of tab, mastership, visibility or guild information, since the
     * controls depend on a mix of these. It only sets visibility and can be called again at any
     * time.
     */
    private refreshControls(): void {
        const { activeTab } = this;
        const { isLed } = guild;
        const { memberListSort, showTendency, showTaxPoint } = readGuildConfig();
        this.showControl('.btn_disband', activeTab === 'info' && isLed);
        this.showControl('.btn_use', activeTab === 'skills');
        this.showControl('.skpoints', activeTab === 'skills' && isLed);
        this.showControl('.sort', activeTab === 'members' && memberListSort === 'checkbox');
        this.showControl('.emblem_edit', isLed);
        this.showControl('.tendency', showTendency);
        this.showControl('.line.tax', showTaxPoint);
        this.query('.emblem_container').classList.toggle('editable', isLed);
        // Painting is on only while the members tab is both active and shown, so nothing is
        // painted for a window nobody sees.
        this.members.setPainting(activeTab === 'members' && this.isShown);
    }

    private showControl(selector: string, isShown: boolean): void {
        this.query(selector).hidden = !isShown;
    }

    private getNoticeField(part: string): HTMLInputElement | HTMLTextAreaElement {
        return this.query<HTMLInputElement | HTMLTextAreaElement>(`.editing .${part}`);
    }

    private drawMembers(): void {
        this.members.draw();
        // Until the list of members has arrived, the numbers from the guild's own data are shown.
        if (guild.roster.members.length > 0) this.info.showCounts(guild.roster.members);
        if (this.activeTab === 'members') this.refreshCommitButton();
    }

    private commitActiveTab(): void {
        // The button goes away at once, so a second click cannot send the same changes again. A
        // player who lost the mastership meanwhile sends nothing.
        this.showControl('.btn_ok', false);
        if (!guild.isLed) return;
        if (this.activeTab === 'notice') {
            // Ending the edited state lets the server's answer fill the fields again;
            // `updateNoticeView` would otherwise keep the typed text.
            this.isNoticeEdited = false;
            companyRequests.guild.setNotice(this.getNoticeField('subject').value, this.getNoticeField('body').value);
        } else if (this.activeTab === 'positions') {
            // An edit can leave no actual change, and then no request is sent.
            const changes = this.positions.takeChanges();
            if (changes.length > 0) companyRequests.guild.setPositions(changes);
        } else if (this.activeTab === 'members' && guild.roster.hasPendingGrades) {
            // Taking the grades hands them to the request, and the list is then redrawn from the
            // roster as it stands without them.
            companyRequests.guild.setGrades(guild.roster.takePendingGrades());
            this.members.draw();
        }
    }

    private discardEdits(): void {
        guild.dropGrades();
        this.positions.discardEdits();
        // The mark is cleared before `updateNoticeView`, which then overwrites the typed notice
        // with the one in force. The button is refreshed last, when none of the three kinds of
        // edit is left.
        this.isNoticeEdited = false;
        this.updateNoticeView();
        this.refreshCommitButton();
    }
}

/**
 * The order matters in CSS: where two rules are equally specific the later one wins, so the panes'
 * styles can override the window's, and those the shared skill styles.
 */
const allStyles = SkillViews.styles + styles + infoStyles + memberStyles + positionStyles + skillStyles;

export const Guild = UIManager.addComponent(new GuildWindow('Guild', allStyles, { sheet: phoneStyles, form: 'list' }));
