/*
 * Builds the rows for friends and members and fills them with current values. Each row starts from
 * fixed markup whose parts are then found by class name, so markup and code have to agree on those
 * names. `showMember` fills both the renewed rows and the detached frames. The two functions for
 * hit points also run alone on an element that is already in view, which is why they clear the old
 * bar first.
 */
import { Session } from '../../../core/state/Session';
import { getMapName } from '../../../db/lookups/maps';
import { JobNameTable } from '../../../db/tables/jobs/JobNameTable';
import { EntityManager } from '../../../entities/EntityManager';
import { type Friend, isFriendOnline } from '../../../player/company/friends';
import { isLeader, isOnline, type PartyMember } from '../../../player/company/party';
import { showPicture } from '../../../ui/kit/showPicture';

/**
 * The size goes into the markup of the canvas as well as into the drawing, so that a full bar
 * fills the canvas exactly.
 */
const BAR = { width: 75, height: 5, lowShare: 0.25, lowColor: '#ef1010', color: '#32cd32' } as const;
const CLASSIC_BAR = { width: 60, height: 5 } as const;
const ONLINE_PICTURE = 'basic_interface/grp_online.bmp';
const LEADER_PICTURE = 'basic_interface/grp_leader.bmp';

/** The markup that a row of the renewed list and a detached frame share. */
export const MEMBER_MARKUP = `
    <div class="job"><div class="job-icon"></div><div class="crown"></div></div>
    <div class="line"><span class="level"></span><span class="name"></span><span class="map"></span></div>
    <div class="line">
        <canvas class="life" width="${BAR.width}" height="${BAR.height}"></canvas>
        <span class="hp"></span><span class="status"></span>
    </div>`;

const CLASSIC_MARKUP = `<span class="name"></span> <span class="map"></span>
    <canvas class="life" width="${CLASSIC_BAR.width}" height="${CLASSIC_BAR.height}"></canvas><span class="hp"></span>`;

/**
 * The cast hides the `null` of a failed search, so the name must occur in the markup of the row at
 * hand. The classic markup, for example, has no `level`.
 */
const partOf = <E extends HTMLElement = HTMLElement>(row: HTMLElement, name: string) =>
    row.querySelector(`.${name}`) as E;

/** The member's map in parentheses. */
export const describePlace = ({ mapName }: PartyMember): string => `(${getMapName(mapName)})`;

/**
 * The markup is parsed as HTML, so only fixed strings go in here. The names of players are set
 * later through `textContent`.
 */
function createRow(markup: string): HTMLElement {
    return Object.assign(document.createElement('div'), { className: 'node', innerHTML: markup });
}

function showNames(row: HTMLElement, member: PartyMember): void {
    row.dataset.aid = String(member.AID);
    row.classList.toggle('leader', isLeader(member));
    row.classList.toggle('online', isOnline(member));
    partOf(row, 'name').textContent = member.characterName;
    partOf(row, 'map').textContent = describePlace(member);
}

/**
 * Leaves an empty bar even if nothing is drawn afterwards. Without a drawing context the result is
 * null, and the callers then skip the bar but still write the text.
 */
function clearBar(row: HTMLElement): CanvasRenderingContext2D | null {
    const canvas = partOf<HTMLCanvasElement>(row, 'life');
    const context = canvas.getContext('2d');
    context?.clearRect(0, 0, canvas.width, canvas.height);
    return context;
}

/** Draws a member's hit points in a row or a frame. The element has the class `has-life` while they are known. */
export function drawMemberHpBar(row: HTMLElement, { life }: PartyMember): void {
    const context = clearBar(row);
    // A maximum of 0 counts as unknown, which also keeps the division below from having a zero
    // divisor.
    const isKnown = life !== undefined && life.hp_max > 0;
    row.classList.toggle('has-life', isKnown);
    partOf(row, 'hp').textContent = isKnown ? `${life.hp}/${life.hp_max}` : '';
    if (!isKnown || !context) return;
    const share = life.hp / life.hp_max;
    // The limit itself still counts as low: 30 of 120 is a share of 0.25 and gets the low colour,
    // 31 of 120 doesn't.
    context.fillStyle = share <= BAR.lowShare ? BAR.lowColor : BAR.color;
    // Rounding down keeps the bar short of full until the hit points are: 119 of 120 gives 74 of
    // 75 pixels. At the other end, 1 of 120 gives no pixel at all.
    context.fillRect(0, 0, Math.floor(share * BAR.width), BAR.height);
}

/** Copies the bar with the hit points that the map shows under the member's figure. */
export function drawClassicLife(row: HTMLElement, { AID, life }: PartyMember): void {
    const context = clearBar(row);
    // The numbers come from the member's record, but the bar comes from the figure. A member whose
    // figure isn't there can therefore have numbers and an empty bar.
    partOf(row, 'hp').textContent = life ? `${life.hp}/${life.hp_max}` : '';
    const bar = life && EntityManager.get(AID)?.life.canvas;
    // The copy is cut to the size of this canvas, so that it shows only the hit points. A canvas without pixels can't
    // be copied.
    if (bar?.width && bar.height) context?.drawImage(bar, 0, 0);
}

/** Shows a member in an element that has the `MEMBER_MARKUP`. */
export function showMember(row: HTMLElement, member: PartyMember): void {
    // An unknown job or level is shown as 0.
    const { class_: job = 0, baseLevel = 0, isDead } = member;
    showNames(row, member);
    partOf(row, 'level').textContent = `Lv. ${baseLevel}`;
    showPicture(partOf(row, 'job-icon'), `renewalparty/icon_jobs_${job}${isDead ? '_die' : ''}.bmp`);
    // The call is also made for members who don't lead, since a frame is filled again in place and
    // may still show the crown from before.
    showPicture(partOf(row, 'crown'), isLeader(member) ? 'renewalparty/ico_partycrown.bmp' : undefined);
    drawMemberHpBar(row, member);
}

interface RowMarks {
    /** The colour of the member's mark on the mini map. */
    readonly color: string;
    readonly isDetached: boolean;
}

/**
 * Adds what a detached frame doesn't show: the mark for being detached, the member's colour, the
 * name of the job and the status picture.
 */
export function createMemberRow(member: PartyMember, { color, isDetached }: RowMarks): HTMLElement {
    const row = createRow(MEMBER_MARKUP);
    showMember(row, member);
    row.classList.toggle('detached', isDetached);
    row.dataset.tooltip = isOnline(member) ? `${member.characterName} ${describePlace(member)}` : '';
    row.style.setProperty('--member-color', color);
    partOf(row, 'job').dataset.tooltip = JobNameTable[member.class_ ?? 0] ?? 'Unknown';
    const presence = isOnline(member) ? 'on' : 'off';
    // The player's own row gets the picture for `me` whatever its state is.
    showPicture(partOf(row, 'status'), `renewalparty/icon_party_${member.AID === Session.AID ? 'me' : presence}.bmp`);
    return row;
}

export function createClassicRow(member: PartyMember): HTMLElement {
    const row = createRow(CLASSIC_MARKUP);
    showNames(row, member);
    drawClassicLife(row, member);
    // The picture belongs to the row itself. A leader who is offline gets none, though the row
    // keeps its `leader` class.
    if (isOnline(member)) showPicture(row, isLeader(member) ? LEADER_PICTURE : ONLINE_PICTURE);
    return row;
}

export function createFriendRow(friend: Friend): HTMLElement {
    const row = createRow('<span class="name"></span>');
    partOf(row, 'name').textContent = friend.Name;
    row.classList.toggle('online', isFriendOnline(friend));
    if (isFriendOnline(friend)) showPicture(row, ONLINE_PICTURE);
    return row;
}
