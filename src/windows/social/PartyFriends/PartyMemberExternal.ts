/*
 * Shows one party member in a frame that can be dragged, and hands presses, drops and menu clicks
 * on to the list and the shared actions. `DetachedFrames` creates the frame, places it and shows
 * it; later changes of the member come in through `update` and `updateMemberLife`. A press records
 * the place in `lastPlace`, and the drop calls `settle`, which may give that place to another
 * frame. The member's record is shared with the list, so drawing always reads its current values.
 */
import type { PartyMember } from '../../../player/company/party';
import { ContextMenu } from '../../../ui/boxes/ContextMenu/ContextMenu';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { SkillTargetSelection } from '../../skills/SkillTargetSelection/SkillTargetSelection';
import { describePlace, drawMemberHpBar, MEMBER_MARKUP, showMember } from './memberRows';
import rowStyles from './memberRows.css?raw';
import type { PartyFriendsWindow } from './PartyFriends';
import styles from './PartyMemberExternal.css?raw';
import { aimAtMember, isAiming, showFrameMenu, takeMenuClick } from './partyActions';
import { attachPartyTooltip, hidePartyTooltip } from './partyTooltip';

/** A top left corner, in pixels. */
export interface FramePlace {
    readonly x: number;
    readonly y: number;
}

/** One member of the party, in a small frame that stays in view while the list is hidden. */
export class PartyMemberExternal extends GUIComponent {
    override holdsTargets = true;
    /**
     * The height equals `SLOT_HEIGHT` in `DetachedFrames`. The two have to change together, or
     * dropped frames and newly pulled out ones would follow different rows.
     */
    override gridSnap = { width: 172, height: 48, padX: 0, padY: 4 };
    override snapDuration = 80;
    /** The frame's place at the last press. */
    lastPlace: FramePlace = { x: 0, y: 0 };
    private readonly member: PartyMember;
    private readonly list: PartyFriendsWindow;

    constructor(member: PartyMember, list: PartyFriendsWindow) {
        // The account id makes the name distinct for each member. `DetachedFrames` uses this name
        // to take the frame out of `UIManager.components`.
        super(`PartyMemberExternal_${member.AID}`, rowStyles + styles);
        this.member = member;
        this.list = list;
    }

    get place(): FramePlace {
        // The place is read from the inline style, so `148px` gives 148. A frame without an
        // element or without a set position counts as being at 0, 0.
        const { left = '', top = '' } = this._host?.style ?? {};
        return { x: Number.parseFloat(left) || 0, y: Number.parseFloat(top) || 0 };
    }

    set place({ x, y }: FramePlace) {
        // The element has to exist before it can be moved. `detachMember` sets the place before it
        // shows the frame, and without this step that place would be lost.
        this.prepare();
        this.ui?.css({ left: x, top: y });
        this._fixPositionOverflow();
    }

    override render(): string {
        return `<div class="info-v2">
            <div class="node" data-background="renewalparty/img_partymini_bg.tga">${MEMBER_MARKUP}</div>
        </div>`;
    }

    override init(): void {
        const body = this.query('.node');
        body.addEventListener('pointerdown', (event) => this.onPress(body, event));
        body.addEventListener('contextmenu', (event) => {
            if (takeMenuClick(this.list, event)) showFrameMenu(this.list, this.member, event);
        });
        // Handlers further up in the document don't get to see a press on the frame.
        this._host?.addEventListener('mousedown', (event) => event.stopPropagation());
        attachPartyTooltip(body);
        this.draggable();
    }

    override onAppend(): void {
        this.update();
    }

    override onRemove(): void {
        hidePartyTooltip();
    }

    override onDragEnd(): void {
        this.list.frames.settle(this);
    }

    update(): void {
        const { member } = this;
        const body = this.query('.node');
        showMember(body, member);
        body.dataset.tooltip = `Lv.${member.baseLevel ?? 0} ${member.characterName}${describePlace(member)}`;
    }

    updateMemberLife(): void {
        drawMemberHpBar(this.query('.node'), this.member);
    }

    /** Handles a press on the frame. It runs before the event of the mouse or the finger that starts the drag. */
    private onPress(body: HTMLElement, press: PointerEvent): void {
        this.lastPlace = this.place;
        ContextMenu.hide();
        // Decided anew at each press, because the aiming and the lock may have changed since the
        // last one.
        body.toggleAttribute('data-no-drag', isAiming() || this.list.isLocked());
        if (!isAiming()) return;
        // Button 0 is the left button or a finger. Any other button gives up the aiming.
        if (press.button === 0) aimAtMember(this.member, press);
        else SkillTargetSelection.hide();
    }
}
