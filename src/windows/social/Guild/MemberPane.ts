/*
 * Shows the guild's roster as table rows and sends the player's requests about its members. draw
 * matches the rows to the roster, fills each one through drawMember and then orders them;
 * drawMember can also refresh one member, but does nothing before draw has made its row. Rows are
 * keyed by the member object itself, so a member keeps its row and avatar only as long as the
 * roster keeps that object. Rows and cells are replaced around the one with the focus, so an open
 * list survives an update. Avatars are painted on a separate path, driven by the renderer.
 */
import { Session } from '../../../core/state/Session';
import { fillPlaceholders } from '../../../core/text/formatText';
import { getMessage } from '../../../db/lookups/messages';
import { JobNameTable } from '../../../db/tables/jobs/JobNameTable';
import { companyRequests } from '../../../player/company/companyRequests';
import { type GuildMember, MASTER_POSITION, sortOnlineFirst } from '../../../player/company/GuildRoster';
import { guild } from '../../../player/company/guild';
import { Renderer } from '../../../renderer/frame/Renderer';
import { showMenu } from '../../../ui/boxes/ContextMenu/showMenu';
import { InputBox } from '../../../ui/boxes/InputBox/InputBox';
import { createElement } from '../../../ui/kit/createElement';
import { askText } from '../../../ui/kit/prompts';
import { UIManager } from '../../../ui/window/UIManager';
import type { GuildWindow } from './Guild';
import { createCell, createValue, nameOrNameless } from './guildCells';
import { isMemberListSorted, readGuildConfig } from './guildConfig';
import { MemberAvatar } from './MemberAvatar';

const PAINT_INTERVAL_MS = 1000;
const REASON_BYTES = 39;
const MESSAGES = { view: 129, leave: 508, expel: 509, leaveReason: 523, expelReason: 524 };
const ASSIGN_QUESTION =
    'Are you sure you want to assign %s as guild leader? After assigning your position will become %s';

interface MemberRow {
    readonly element: HTMLElement;
    readonly avatar: MemberAvatar;
}

/**
 * Takes seconds, while Date wants milliseconds, and gives the date in local time. The message may
 * order the parts as it likes, but each placeholder is replaced only once. 5 March 2024 becomes
 * 2024.03.05 with the fallback pattern, and %y would give 24.
 */
function formatLoginDate(seconds: number): string {
    const date = new Date(seconds * 1000);
    const twoDigits = (value: number) => String(value % 100).padStart(2, '0');
    return getMessage(3011, '%Y.%m.%d')
        .replace('%Y', String(date.getFullYear()))
        .replace('%y', twoDigits(date.getFullYear()))
        .replace('%m', twoDigits(date.getMonth() + 1))
        .replace('%d', twoDigits(date.getDate()));
}

function askReason(messageId: number, onReason: (reason: string) => void): void {
    // The prompt is opened first, because the byte limit and the text are then set on the InputBox
    // itself.
    askText('text', onReason);
    InputBox.query('input').dataset.maxBytes = String(REASON_BYTES);
    InputBox.query('.text').textContent = getMessage(messageId);
}

const getChoice = (cell: HTMLElement | undefined) => cell?.querySelector('select')?.value;
const hasFocus = (element: Element): boolean => element.matches(':focus-within');

/** Puts the rows in order. A row in which the player has a list open is not moved; the others move around it. */
function placeRows(table: HTMLElement, rows: readonly HTMLElement[]): void {
    // The index is that of the first row containing the focus, or -1, in which case all rows can
    // simply be replaced.
    const held = rows.findIndex(hasFocus);
    if (held < 0) {
        table.replaceChildren(...rows);
        return;
    }
    // Only rows that are no longer listed are removed here. The held row must not leave the
    // document, since it would lose the focus and its open list would close.
    for (const row of [...table.children]) if (!rows.some((other) => other === row)) row.remove();
    // Inserting a row that is already in the table moves it. With the third of five rows held, the
    // first two go before it and the last two after it.
    rows[held].before(...rows.slice(0, held));
    rows[held].after(...rows.slice(held + 1));
}

/** Replaces the cells of a row. The cell with the focus stays, unless its content has changed. */
function fillRow(row: HTMLElement, cells: readonly HTMLElement[]): void {
    const held = row.querySelector<HTMLElement>(':scope > :focus-within') ?? undefined;
    // isEqualNode compares markup but not what is currently chosen in a list, so the choice is
    // compared separately. For cells without a list both choices are undefined and count as equal.
    const at = cells.findIndex((cell) => held?.isEqualNode(cell) && getChoice(held) === getChoice(cell));
    // When the focused cell has no equal among the new ones, it is replaced like the others and
    // the focus is lost.
    if (!held || at < 0) {
        row.replaceChildren(...cells);
        return;
    }
    for (const cell of [...row.children]) if (cell !== held) cell.remove();
    held.before(...cells.slice(0, at));
    held.after(...cells.slice(at + 1));
}

/** The guild window's list of members. */
export class MemberPane {
    private readonly owner: GuildWindow;
    private rows = new Map<GuildMember, MemberRow>();
    private nextPaintTick = 0;

    constructor(owner: GuildWindow) {
        this.owner = owner;
    }

    /** Updates the rows from the guild's list of members. */
    draw(): void {
        const { members, hasMemo } = guild.roster;
        const table = this.owner.query('.content.members table');
        table.classList.toggle('with-notes', hasMemo);
        table.classList.toggle('with-login', !hasMemo && readGuildConfig().showLastLogin);
        // Known members keep their row, and members who left drop out of the map. Their elements
        // stay in the table until orderMemberRows places the rows.
        this.rows = new Map(members.map((member) => [member, this.rows.get(member) ?? this.createRow(member)]));
        for (const member of members) this.drawMember(member);
        this.orderMemberRows();
    }

    drawMember(member: GuildMember): void {
        const row = this.rows.get(member);
        if (!row) return;
        // The avatar's canvas is a single element, so putting it into the new cell takes it out of
        // the old one. What is painted on it stays.
        const name = createCell('name', row.avatar.canvas, createValue(nameOrNameless(member.CharName)));
        // A missing or zero login time adds no line.
        if (member.LastLogin && readGuildConfig().showLastLogin) {
            const line = fillPlaceholders(getMessage(3012, 'Last login: %s'), formatLoginDate(member.LastLogin));
            name.append(createElement('div', 'lastlogin', line));
        }
        row.element.classList.toggle('online', member.CurrentState !== 0);
        row.element.classList.toggle('pending', guild.roster.isPending(member));
        fillRow(row.element, [
            name,
            createCell('position', this.createPosition(member)),
            createCell('job', createValue(JobNameTable[member.Job] ?? '')),
            createCell('level', String(member.Level)),
            createCell('note', createValue(member.Memo)),
            createCell('devotion', `${guild.roster.getShare(member)} %`),
            createCell('tax', createValue(member.MemberExp)),
        ]);
    }

    orderMemberRows(): void {
        const { members } = guild.roster;
        const ordered = isMemberListSorted() ? sortOnlineFirst(members) : members;
        // A member for whom draw has not made a row yet is skipped.
        const elements = ordered.flatMap((member) => this.rows.get(member)?.element ?? []);
        placeRows(this.owner.query('.content.members tbody'), elements);
        // Lets the next frame paint at once, so new rows do not wait for the rest of the interval.
        this.nextPaintTick = 0;
    }

    /**
     * Starts or stops painting the avatars. They are painted in every frame while they are visible, since their sprites
     * load late.
     */
    setPainting(isInView: boolean): void {
        if (isInView) Renderer.render(this.paintMemberAvatars);
        else Renderer.stop(this.paintMemberAvatars);
    }

    /**
     * An arrow function in a field, so that starting and stopping pass the same function and
     * "this" stays bound. It is called in each frame but paints at most once per interval: after a
     * paint at tick 5000, the next is at 6000 or later.
     */
    private readonly paintMemberAvatars = (tick: number): void => {
        if (tick < this.nextPaintTick) return;
        this.nextPaintTick = tick + PAINT_INTERVAL_MS;
        for (const [member, { avatar }] of this.rows) avatar.paint(member);
    };

    private createRow(member: GuildMember): MemberRow {
        const element = createElement('tr', 'member');
        const select = () => {
            for (const row of this.rows.values()) row.element.classList.toggle('active', row.element === element);
        };
        element.addEventListener('mousedown', select);
        element.addEventListener('contextmenu', (event) => {
            event.preventDefault();
            // The row is selected here as well, because a context menu can be opened from the
            // keyboard without a mousedown.
            select();
            this.openMenu(event, member);
        });
        return { element, avatar: new MemberAvatar() };
    }

    /**
     * Gives an empty text for an unknown position, plain text to a player who does not lead the
     * guild, and a list of all positions to the one who does.
     */
    private createPosition(member: GuildMember): Node | string {
        const position = guild.roster.getPosition(member.GPositionID);
        if (!position) return '';
        if (!guild.isLed) return createValue(position.posName ?? '');
        const list = createElement('select', 'changePosition');
        list.append(
            ...guild.roster.positions.map(({ posName, positionID }) => new Option(posName, String(positionID))),
        );
        // Set after the options are added, because a list can only take a value that one of its
        // options has.
        list.value = String(member.GPositionID);
        // The master's own position cannot be changed in the list. Leadership is handed over
        // through the context menu of another member.
        list.disabled = member.GPositionID === MASTER_POSITION;
        list.addEventListener('change', () => {
            // The IDs are read at the time of the change, not when the list was made. If the
            // update is not accepted, the list goes back to the position the member still has.
            const { AID, GID } = member;
            const isAccepted = guild.updateMemberPosition({ AID, GID, positionID: Number(list.value) }, true);
            if (!isAccepted) list.value = String(member.GPositionID);
        });
        return list;
    }

    private openMenu(event: MouseEvent, member: GuildMember): void {
        const { AID, GID } = member;
        // Both IDs have to match, so another character with the same AID does not count as the
        // player's own.
        const isOwn = AID === Session.AID && GID === Session.GID;
        const leave = () => askReason(MESSAGES.leaveReason, (reason) => companyRequests.guild.leave(AID, GID, reason));
        const expel = () => askReason(MESSAGES.expelReason, (reason) => companyRequests.guild.expel(AID, GID, reason));
        const assign = () => this.askToAssignLeader(member);
        // An entry whose condition fails is passed as false. A leader is not offered to leave, and
        // nobody is offered to expel or promote themselves.
        showMenu(event, [
            [getMessage(MESSAGES.view), () => companyRequests.guild.viewMember(AID)],
            isOwn && !guild.isLed && [getMessage(MESSAGES.leave), leave],
            !isOwn && guild.isLed && [getMessage(2923, 'Assign Guild Leader'), assign],
            !isOwn && guild.mayExpel && [getMessage(MESSAGES.expel), expel],
        ]);
    }

    /**
     * The question names the member and the position that member holds now, which it announces as
     * the leader's next one. Only after "ok" is the member sent with the master's position.
     */
    private askToAssignLeader({ AID, GID, CharName, GPositionID }: GuildMember): void {
        const position = guild.roster.getPosition(GPositionID)?.posName ?? '';
        const question = fillPlaceholders(getMessage(2924, ASSIGN_QUESTION), nameOrNameless(CharName), position);
        const assign = () => companyRequests.guild.setGrades([{ AID, GID, positionID: MASTER_POSITION }]);
        UIManager.showPromptBox(question, 'ok', 'cancel', assign);
    }
}
