import { Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import { getMessage } from '../../../db/lookups/messages';
import { getPlayer } from '../../../entities/getPlayer';
import type { SkillRecord, SkillUpdate } from '../../../player/skills/SkillRecord';
import { guildSkills } from '../../../player/skills/skillBooks';
import { UIPreferences } from '../../../preferences/UIPreferences';
import { Frame } from '../../../ui/kit/Frame';
import { saveRecord } from '../../../ui/kit/placement';
import { TickBox } from '../../../ui/kit/TickBox';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import type { ShortCutCommand } from '../../../ui/window/windowTypes';
import { ChatBox } from '../../chat/ChatBox/ChatBox';
import { ChatFilter, ChatType } from '../../chat/lineKinds';
import { addChatMessage } from '../../kit/addChatMessage';
import { SkillViews } from '../../skills/SkillViews';
import { WinStats } from '../../status/WinStats/WinStats';
import { GuildCompanion } from '../GuildCompanion/GuildCompanion';
import { attachEmblemPicker } from './attachEmblemPicker';
import styles from './Guild.css?raw';
import markup from './Guild.html?raw';
import {
    type GradeChange,
    type GuildMember,
    type GuildPosition,
    GuildRoster,
    MASTER_POSITION,
    type MemberStatus,
    type PositionRights,
} from './GuildRoster';
import { type GuildTab, GuildTabs, UNKNOWN_ACCESS } from './GuildTabs';
import { createCell, createValue, nameOrNameless } from './guildCells';
import { readGuildConfig } from './guildConfig';
import { type GuildInformation, type GuildRelation, InfoPane } from './InfoPane';
import infoStyles from './InfoPane.css?raw';
import { MemberPane } from './MemberPane';
import memberStyles from './MemberPane.css?raw';
import { PositionPane } from './PositionPane';
import positionStyles from './PositionPane.css?raw';
import { SkillPane } from './SkillPane';
import skillStyles from './SkillPane.css?raw';

const GRADE_DROPPED = 'The guild member list changed. The grade waiting to be applied was dropped.';
const STORAGE_WARNING = 'If you are using a guild storage, all items inside it will disappear.';
const CONNECTED = { id: 485, fallback: 'Guild Member %s has connected.' };
const DISCONNECTED = { id: 486, fallback: 'Guild Member %s has disconnected.' };

const addError = (text: string) => ChatBox.addText(text, ChatType.ERROR, ChatFilter.GUILD);

export class GuildWindow extends GUIComponent {
    readonly frame = new Frame(this, { close: () => this.hide(), escape: true });

    // The requests, filled by the handlers.
    onGuildInfoRequest: (flag: number) => void = () => {};
    onRequestAccess: () => void = () => {};
    onChangeMemberPosRequest: (changes: GradeChange[]) => void = () => {};
    onPositionUpdateRequest: (positions: GuildPosition[]) => void = () => {};
    onNoticeUpdateRequest: (subject: string, body: string) => void = () => {};
    onRequestMemberInfo: (AID: number) => void = () => {};
    onRequestLeave: (AID: number, GID: number, reason: string) => void = () => {};
    onRequestMemberExpel: (AID: number, GID: number, reason: string) => void = () => {};
    onRequestDeleteRelation: (GDID: number, relation: number) => void = () => {};
    onRequestGuildEmblem: (GDID: number, version: number, show: (image: HTMLImageElement) => void) => void = () => {};
    onSendEmblem: (bytes: Uint8Array<ArrayBuffer>) => void = () => {};

    private readonly roster = new GuildRoster();
    private readonly tabs = new GuildTabs(this, (tab) => this.onTabSelected(tab));
    private readonly info = new InfoPane(this);
    private readonly members = new MemberPane(this, this.roster);
    private readonly positions = new PositionPane(this, this.roster);
    private readonly skills = new SkillPane(this);
    private noticeRecord = { subject: '', body: '' };
    private accessRequested = false;

    get activeTab(): GuildTab['name'] | undefined {
        return this.tabs.active?.name;
    }

    get onUseSkill(): (skillId: number, level: number) => void {
        return guildSkills.onUse;
    }

    set onUseSkill(onUse) {
        guildSkills.onUse = onUse;
    }

    get onIncreaseSkill(): (skillId: number) => void {
        return guildSkills.onRaise;
    }

    set onIncreaseSkill(onRaise) {
        guildSkills.onRaise = onRaise;
    }

    override render(): string {
        return markup;
    }

    override init(): void {
        this.tabs.attach();
        this.skills.attach();
        attachEmblemPicker(this);
        this.query('.btn_ok').addEventListener('click', () => this.commitActiveTab());
        this.query('.btn_disband').addEventListener('click', () => this.promptDisbandGuild());
        for (const type of ['focusin', 'input']) {
            this.query('.notice .editing').addEventListener(type, () => this.showControl('.btn_ok', true));
        }
        // What is typed here reaches no shortcut.
        this.query('.panel').addEventListener('keydown', (event) => {
            if (event.key !== 'Escape' && this.isEditableFocused()) event.stopPropagation();
        });
        const onChange = (isSorted: boolean) => {
            UIPreferences.guildMemberListSorted = isSorted;
            saveRecord(UIPreferences);
            this.members.orderMemberRows();
        };
        const checked = UIPreferences.guildMemberListSorted;
        new TickBox(this.query('.sort .box'), { checked, label: this.query('.sort'), onChange });
        this.info.clear();
        this.ui?.hide();
        spans.stay.onEnd(() => {
            this.hide();
            this.reset();
        });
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
        if (!Session.hasGuild) this.promptCreateGuild();
        else if (this.frame.isShown) this.hide();
        else this.show();
    }

    show(): void {
        const wasShown = this.frame.isShown;
        this.frame.show();
        if (wasShown) return;
        if (!this.activeTab) this.tabs.selectTab();
        this.requestAccessIfUnknown();
        this.refreshControls();
    }

    hide(): void {
        this.frame.hide();
        this.members.setPainting(false);
        this.discardEdits();
    }

    reset(): void {
        this.roster.clear();
        this.accessRequested = false;
        this.tabs.reset();
        this.discardEdits();
        this.info.clear();
        guildSkills.clear();
        this.setExpelList([]);
        this.setNotice('', '');
        this.refreshControls();
    }

    promptCreateGuild(): void {
        GuildCompanion.toggleCreate();
    }

    promptDisbandGuild(): void {
        if (!Session.isGuildMaster) return;
        UIManager.showMessageBox(getMessage(2564, STORAGE_WARNING), 'ok', () => GuildCompanion.openDisband());
    }

    setAccess(flags: number): void {
        this.accessRequested = false;
        this.tabs.setAccess(flags);
    }

    invalidateAccess(): void {
        this.setAccess(UNKNOWN_ACCESS);
    }

    requestAccessIfUnknown(): void {
        if (this.tabs.accessFlags !== UNKNOWN_ACCESS || this.accessRequested || !Session.hasGuild) return;
        this.accessRequested = true;
        this.onRequestAccess();
    }

    /** The player has become the master, or is so no longer. */
    updateMasterView(): void {
        this.updatePositionView();
        this.updateNoticeView();
        this.skills.refreshLevelUpButtons();
        this.revertPendingGrades();
        this.refreshControls();
    }

    setGuildInformations(info: GuildInformation): void {
        this.info.show(info);
        this.updateSession(info);
        const showEmblem = spans.stay.bind((image: HTMLImageElement) => this.setEmblem(image));
        this.onRequestGuildEmblem(info.GDID, info.emblemVersion, showEmblem);
        this.refreshControls();
        WinStats.getUI()?.update('guildname', info.guildname);
    }

    updateSession({ guildname, GDID, emblemVersion }: GuildInformation): void {
        Session.hasGuild = true;
        Session.guildName = guildname;
        const player = getPlayer();
        if (player) Object.assign(player, { GUID: GDID, GEmblemVer: emblemVersion });
    }

    setEmblem(image: HTMLImageElement): void {
        this.info.setEmblem(image);
    }

    setRelations(relations: readonly GuildRelation[]): void {
        this.info.setRelations(relations);
    }

    addRelation(relation: GuildRelation): void {
        this.info.addRelation(relation);
    }

    removeRelation(GDID: number, relation: number): void {
        this.info.removeRelation(GDID, relation);
    }

    setMembers(members: readonly GuildMember[], hasMemo: boolean): void {
        if (this.roster.hasPendingGrades) {
            addError(GRADE_DROPPED);
            this.revertPendingGrades();
        }
        this.roster.setMembers(members, hasMemo);
        this.drawMembers();
    }

    setMember(member: GuildMember): void {
        this.roster.setMember(member);
        this.drawMembers();
    }

    updateMemberStatus(status: MemberStatus): void {
        const member = this.roster.setStatus(status);
        if (!member) return;
        this.members.drawMember(member);
        this.members.orderMemberRows();
        this.info.showCounts(this.roster.members);
        if (!UIPreferences.li) return;
        const { id, fallback } = member.CurrentState ? CONNECTED : DISCONNECTED;
        const values = [nameOrNameless(member.CharName)];
        addChatMessage(id, ChatType.BLUE, { values, fallback, filter: ChatFilter.GUILD });
    }

    /** By the character's id or name; unknown until the list of members has been asked for. */
    findMember(character: number | string): GuildMember | undefined {
        return this.roster.members.find(({ GID, CharName }) => GID === character || CharName === character);
    }

    getMemberName(GID: number): string {
        return nameOrNameless(this.findMember(GID)?.CharName);
    }

    /** A pending change is the master's choice, which waits for the OK button. False when it is refused. */
    updateMemberPosition(AID: number, GID: number, positionID: number, asPending: boolean): boolean {
        const member = this.roster.setGrade({ AID, GID, positionID }, asPending);
        if (!member) return false;
        if (asPending) this.refreshCommitButton();
        else this.members.drawMember(member);
        return true;
    }

    setMemberPositions(changes: readonly GradeChange[]): void {
        this.revertPendingGrades();
        for (const { AID, GID, positionID } of changes) {
            if (positionID !== MASTER_POSITION) this.updateMemberPosition(AID, GID, positionID, false);
        }
    }

    setPositions(positions: readonly PositionRights[], replace: boolean): void {
        for (const payRate of this.roster.setPositions(positions, replace)) {
            addError(getMessage(3486, "You can't enter value more than 50%.").replace(/%[ds]|\d+/, String(payRate)));
        }
        this.updatePositionView();
    }

    setPositionsName(names: readonly Pick<GuildPosition, 'positionID' | 'posName'>[]): void {
        this.roster.setPositionNames(names);
        this.revertPendingGrades();
        this.updatePositionView();
    }

    updatePositionView(): void {
        this.positions.draw();
        if (!Session.isGuildMaster) this.refreshCommitButton();
    }

    setPoints(points: number): void {
        guildSkills.setPoints(points);
    }

    setSkills(skills: readonly SkillRecord[]): void {
        guildSkills.setSkills(skills);
    }

    addSkill(skill: SkillRecord): void {
        guildSkills.add(skill);
    }

    updateSkill(update: SkillUpdate): void {
        guildSkills.update(update);
    }

    getSkillById(skillId: number): SkillRecord | null {
        return guildSkills.owned.get(skillId) ?? null;
    }

    /** Uses a skill that is learned and not passive. */
    useSkillID(skillId: number, level?: number): void {
        guildSkills.useById(skillId, level);
    }

    useSkill(skill: SkillRecord, level?: number): void {
        guildSkills.use(skill, level);
    }

    setExpelList(expelled: readonly { readonly charname: string; readonly reason: string }[]): void {
        const rows = expelled.map(({ charname, reason }) => {
            const row = document.createElement('tr');
            row.append(createCell('name', createValue(nameOrNameless(charname))), createCell('reason', reason));
            return row;
        });
        this.query('.content.history tbody').replaceChildren(...rows);
    }

    setNotice(subject: string, body: string): void {
        this.noticeRecord = { subject, body };
        this.updateNoticeView();
    }

    updateNoticeView(): void {
        this.showControl('.notice .editing', Session.isGuildMaster);
        this.showControl('.notice .reading', !Session.isGuildMaster);
        for (const [part, text] of Object.entries(this.noticeRecord)) {
            this.getNoticeField(part).value = text;
            this.query(`.reading .${part}`).textContent = text;
        }
    }

    /** The OK button shows while something waits to be sent. */
    refreshCommitButton(): void {
        const waitsOnMembers = this.activeTab === 'members' && this.roster.hasPendingGrades;
        this.showControl('.btn_ok', waitsOnMembers || (this.activeTab === 'positions' && this.positions.isEdited));
    }

    private onTabSelected({ name, flag }: GuildTab): void {
        // The answer would drop the grades that the master has chosen.
        const keepsChoices = this.roster.hasPendingGrades && (name === 'members' || name === 'positions');
        if (!keepsChoices) this.onGuildInfoRequest(flag);
        this.refreshCommitButton();
        this.refreshControls();
    }

    private refreshControls(): void {
        const { activeTab } = this;
        const { isGuildMaster } = Session;
        const { memberListSort, showTendency, showTaxPoint } = readGuildConfig();
        this.showControl('.btn_disband', activeTab === 'info' && isGuildMaster);
        this.showControl('.btn_use', activeTab === 'skills');
        this.showControl('.skpoints', activeTab === 'skills' && isGuildMaster);
        this.showControl('.sort', activeTab === 'members' && memberListSort === 'checkbox');
        this.showControl('.emblem_edit', isGuildMaster);
        this.showControl('.tendency', showTendency);
        this.showControl('.line.tax', showTaxPoint);
        this.query('.emblem_container').classList.toggle('editable', isGuildMaster);
        this.members.setPainting(activeTab === 'members' && this.frame.isShown);
    }

    private showControl(selector: string, isShown: boolean): void {
        this.query(selector).hidden = !isShown;
    }

    private getNoticeField(part: string): HTMLInputElement | HTMLTextAreaElement {
        return this.query<HTMLInputElement | HTMLTextAreaElement>(`.editing .${part}`);
    }

    private drawMembers(): void {
        this.members.draw();
        this.info.showCounts(this.roster.members);
    }

    private commitActiveTab(): void {
        this.showControl('.btn_ok', false);
        if (!Session.isGuildMaster) return;
        if (this.activeTab === 'notice') {
            this.onNoticeUpdateRequest(this.getNoticeField('subject').value, this.getNoticeField('body').value);
        } else if (this.activeTab === 'positions') {
            const changes = this.positions.takeChanges();
            if (changes.length > 0) this.onPositionUpdateRequest(changes);
        } else if (this.activeTab === 'members' && this.roster.hasPendingGrades) {
            this.onChangeMemberPosRequest(this.roster.takePendingGrades());
            this.members.draw();
        }
    }

    private revertPendingGrades(): void {
        this.roster.revertPendingGrades();
        this.members.draw();
        if (this.activeTab === 'members') this.refreshCommitButton();
    }

    private discardEdits(): void {
        this.revertPendingGrades();
        this.positions.discardEdits();
        this.refreshCommitButton();
    }
}

const allStyles = SkillViews.styles + styles + infoStyles + memberStyles + positionStyles + skillStyles;

export const Guild = UIManager.addComponent(new GuildWindow('Guild', allStyles));
