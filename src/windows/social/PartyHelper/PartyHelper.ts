import { hasFeature } from '../../../core/state/features';
import { spans } from '../../../core/state/spans';
import { getMessage } from '../../../db/lookups/messages';
import { companyRequests, LONGEST_NAME_BYTES } from '../../../player/company/companyRequests';
import type { PartyOptions } from '../../../player/company/party';
import { Frame } from '../../../ui/kit/Frame';
import { saveRecord } from '../../../ui/kit/placement';
import { showPicture } from '../../../ui/kit/showPicture';
import { TickBox } from '../../../ui/kit/TickBox';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import type { PlaceRule } from '../../../ui/window/holdPlace';
import { keepAbove } from '../../../ui/window/layers';
import { UIManager } from '../../../ui/window/UIManager';
import { WhisperBox } from '../../chat/WhisperBox/WhisperBox';
import { PartyFriends } from '../PartyFriends/PartyFriends';
import { routeFormKey } from '../routeFormKey';
import styles from './PartyHelper.css?raw';
import markup from './PartyHelper.html?raw';
import phoneStyles from './PartyHelper.phone.css?raw';

const Type = Object.freeze({ CREATE: 0, SETUP: 1, INVITE: 2, FRIEND_SETUP: 3 } as const);
type Mode = (typeof Type)[keyof typeof Type];

/**
 * For each mode: its word in the markup's `data-modes`, the message of its title, and the title without that message.
 */
const MODES = [
    ['create', 2054, 'Create Party'],
    ['setup', 291, 'Party Setup'],
    ['invite', 2056, 'Party Invitation'],
    ['friends', 355, 'Friend Setup'],
] as const;
const GROUPS = ['exp_share', 'item_share', 'item_sharing_type'] as const;
const SETTINGS = ['open1to1Stranger', 'open1to1Friend', 'alarm1to1'] as const;
type Setting = (typeof SETTINGS)[number];
const GAP_PX = 10;

class PartyHelperWindow extends GUIComponent {
    readonly Type = Type;
    readonly frame = new Frame(this);
    override captureKeyEvents = true;
    override placeRule: PlaceRule = { partner: () => PartyFriends, gap: GAP_PX, isPartOfPartner: true };
    private mode: Mode = Type.CREATE;
    private isEditable = true;
    private readonly chosen: Record<keyof PartyOptions, number> = { exp_share: 0, item_share: 0, item_sharing_type: 0 };
    private readonly boxes = new Map<Setting, TickBox>();

    override render(): string {
        return markup;
    }

    override init(): void {
        for (const group of GROUPS) {
            for (const [value, option] of this.queryAll(`.${group} .option`).entries()) {
                option.role = 'radio';
                option.addEventListener('click', () => this.isEditable && this.choose(group, value));
            }
            this.choose(group, 0);
        }
        for (const setting of SETTINGS) {
            const options = { checked: true, label: this.query(`.${setting}`), onChange: () => this.saveSettings() };
            this.boxes.set(setting, new TickBox(this.query(`.${setting} > span`), options));
        }
        this.query('.ok').addEventListener('click', () => this.submit());
        // Upright, a phone has no free place beside the list. There, the dialog would disappear under it.
        this.onShown(() => this._host && PartyFriends._host && keepAbove(this._host, PartyFriends._host));
        spans.stay.onEnd(() => {
            for (const group of GROUPS) this.choose(group, 0);
            this.nameField.value = '';
        });
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        const close = () => this.hide();
        return routeFormKey(this, event, { enter: () => this.submit(), escape: close }, { escape: close });
    }

    /** Shows the dialog in a mode, or closes it if it is open in that mode. True when the dialog is open afterwards. */
    toggle(mode: Mode): boolean {
        if (this.isShown && this.mode === mode) {
            this.hide();
            return false;
        }
        this.nameField.value = '';
        this.show();
        this.setType(mode);
        return true;
    }

    setType(mode: Mode): void {
        this.mode = mode === Type.FRIEND_SETUP && !hasFeature('whisperWindows') ? Type.SETUP : mode;
        const [word, title, fallback] = MODES[this.mode];
        this.setEditable(true);
        this.query('#PartyHelper').dataset.mode = word;
        this.query('.titlebar .text').textContent = getMessage(title, fallback);
        for (const part of this.queryAll('[data-modes]')) part.hidden = !part.matches(`[data-modes~="${word}"]`);
        this._fixPositionOverflow();
        // The name of a player to invite may be longer, if it was given in another code page.
        this.nameField.dataset.maxBytes = this.mode === Type.CREATE ? String(LONGEST_NAME_BYTES) : '';
        this.nameField.focus({ preventScroll: true });
    }

    setOptions(options: Readonly<Partial<PartyOptions>>, isEditable: boolean): void {
        for (const group of GROUPS) this.choose(group, options[group] ?? this.chosen[group]);
        this.setEditable(isEditable);
    }

    setFriendOptions(preferences: Readonly<Record<Setting, boolean | number>>): void {
        this.prepare();
        for (const [setting, box] of this.boxes) box.checked = Number(preferences[setting]) === 1;
    }

    submit(): void {
        const { exp_share, item_share, item_sharing_type } = this.chosen;
        const name = this.nameField.value;
        if (this.mode === Type.INVITE && name) {
            companyRequests.party.invite(0, name);
        } else if (this.mode === Type.CREATE && name) {
            companyRequests.party.create(name, { ItemPickupRule: item_share, ItemDivisionRule: item_sharing_type });
            this.hide();
        } else if (this.mode === Type.SETUP) {
            companyRequests.party.setOptions(exp_share, item_share, item_sharing_type);
            this.hide();
        }
    }

    private get nameField(): HTMLInputElement {
        return this.query<HTMLInputElement>('.name');
    }

    private setEditable(isEditable: boolean): void {
        this.isEditable = isEditable;
        this.query('.content').classList.toggle('disabled', !isEditable);
    }

    /**
     * Selects a value of a group. A value without a button, such as the server's word for a refused even share, selects
     * none and counts as 0.
     */
    private choose(group: keyof PartyOptions, value: number): void {
        const options = this.queryAll(`.${group} .option`);
        this.chosen[group] = options[value] ? value : 0;
        for (const option of options) {
            const isChosen = option === options[value];
            option.ariaChecked = String(isChosen);
            option.classList.toggle('on', isChosen);
            showPicture(option.firstElementChild as HTMLElement, `radiobtn_${isChosen ? 'on' : 'off'}.bmp`);
        }
    }

    private saveSettings(): void {
        for (const [setting, box] of this.boxes) WhisperBox.preferences[setting] = box.checked;
        saveRecord(WhisperBox.preferences);
    }
}

/** The dialog beside the party list: a new party, an invitation, the party's options or the whisper settings. */
export const PartyHelper = UIManager.addComponent(new PartyHelperWindow('PartyHelper', styles, { sheet: phoneStyles }));
