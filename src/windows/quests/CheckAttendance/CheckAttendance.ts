import { spans } from '../../../core/state/spans';
import { getCheckAttendanceInfo } from '../../../db/lookups/contents';
import { getItemInfo } from '../../../db/lookups/items/itemInfo';
import { NetworkManager } from '../../../network/NetworkManager';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatType } from '../../../player/chat/lineKinds';
import { applyDataAttributes } from '../../../ui/elements/applyDataAttributes';
import { createElement } from '../../../ui/kit/createElement';
import { Frame } from '../../../ui/kit/Frame';
import { HoverLabel } from '../../../ui/kit/HoverLabel';
import { showPicture } from '../../../ui/kit/showPicture';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import styles from './CheckAttendance.css?raw';
import markup from './CheckAttendance.html?raw';
import phoneStyles from './CheckAttendance.phone.css?raw';

const DAY_COUNT = 20;
const DAY_MS = 86_400_000;
const ATTENDANCE_UI_TYPE = 5;

/** The month and day of a date that is written as the number yyyymmdd. */
const monthAndDay = (date: number) => `${String(date).slice(4, 6)}/${String(date).slice(6, 8)}`;
const toTime = (date: number) => Date.UTC(Math.floor(date / 10_000), (Math.floor(date / 100) % 100) - 1, date % 100);

const describeSuccess = (days: number) => `${days} Day attendance success`;

/** Creates the slot of a day. If the table has no reward for the day, only its number is shown. */
function createSlot(day: number): HTMLElement {
    const slot = createElement('div', 'day');
    const icon = slot.appendChild(createElement('div', 'icon'));
    slot.append(`${day} Day`);
    const reward = getCheckAttendanceInfo().Rewards[day - 1];
    if (!reward) return slot;
    const { identifiedResourceName, identifiedDisplayName } = getItemInfo(reward.item_id);
    showPicture(icon, `item/${identifiedResourceName}.bmp`);
    icon.dataset.name = identifiedDisplayName;
    slot.append(createElement('span', 'quantity', String(reward.quantity)));
    return slot;
}

function stamp(slot: HTMLElement, look: 'complete' | 'off'): void {
    showPicture(slot.appendChild(createElement('div', `stamp ${look}`)), `check_attendance/bt_slot_${look}.tga`);
}

const askForState = () => sendRequest(PACKET.CZ.UI_OPEN, { UIType: ATTENDANCE_UI_TYPE });

/** The window with a reward for each day on which the player logs in. */
class CheckAttendanceWindow extends GUIComponent {
    override staysInPage = true;
    readonly frame = new Frame(this, {
        defaults: { x: 200, y: 200 },
        handle: 'body',
        open: askForState,
    });
    private readonly label = new HoverLabel(this);

    /** The server's state: ten times the number of claimed days, plus a last digit above 0 if today is one of them. */
    private readonly told = spans.stay.keep(() => ({ state: undefined as number | undefined }));

    override render(): string {
        return markup;
    }

    override init(): void {
        this.label.attach(this.query('.days'), '.icon', (icon) => icon.dataset.name, { dx: 0, dy: -18 });
        this.onShown(() => {
            this.whileShown.add(NetworkManager.onResumed(() => this.checkClaim()));
            this.whileShown.add(() => {
                this.staysAtWarp = false;
            });
            this.updateUI();
            if (this.isEventOn) return;
            chatLog.add('Currently there is no attendance check event.', ChatType.ERROR | ChatType.SELF);
        });
        spans.stay.onEnd(() => {
            this.hide();
            this.cleanUI();
        });
    }

    override onAppend(): void {
        this.hide();
    }

    /** Hides the window, or asks the server to open it. */
    toggle(): void {
        this.frame.toggle();
    }

    setData(state: number): void {
        this.told.state = state;
        if (this.isShown) this.updateUI();
    }

    cleanUI(): void {
        for (const part of this.queryAll('.period, .days, .total, .days-left')) part.replaceChildren();
    }

    updateUI(): void {
        this.cleanUI();
        const { StartDate, EndDate } = getCheckAttendanceInfo().Config;
        if (this.told.state === undefined || !StartDate || !EndDate) return;
        const days = Math.floor(this.told.state / 10);
        const isTodayClaimed = this.told.state % 10 !== 0;
        const canClaim = !isTodayClaimed && days < DAY_COUNT;
        this.query('.period').textContent =
            `Event Period: From ${monthAndDay(StartDate)} ~ Until ${monthAndDay(EndDate)} (Month/Day) 24:00`;
        this.query('.total').textContent = canClaim
            ? `Click the item to claim day ${days + 1} reward`
            : describeSuccess(days);
        this.query('.days-left').textContent = String(Math.round(Math.abs(toTime(EndDate) - Date.now()) / DAY_MS));
        for (let day = 1; day <= DAY_COUNT; day++) {
            const slot = this.query('.days').appendChild(createSlot(day));
            if (day <= days) stamp(slot, day === days && isTodayClaimed ? 'complete' : 'off');
            else if (day === days + 1 && canClaim) this.offer(slot, day);
        }
    }

    /**
     * Asks again for the state, because a claim that was sent as the connection broke may not have arrived. The window
     * stays open for the answer while the server sends the player back to the map.
     */
    private checkClaim(): void {
        this.staysAtWarp = true;
        askForState();
    }

    private get isEventOn(): boolean {
        const { StartDate, EndDate } = getCheckAttendanceInfo().Config;
        return this.told.state !== undefined && Boolean(StartDate && EndDate);
    }

    private offer(slot: HTMLElement, day: number): void {
        slot.classList.add('claim');
        Object.assign(slot.dataset, {
            noDrag: '',
            background: 'check_attendance/bt_slot_a.bmp',
            down: 'check_attendance/bt_slot_press.bmp',
        });
        applyDataAttributes(slot);
        const claim = () => {
            // The window may be shown again before the server's update comes. The claimed day must then not be on offer
            // any more.
            this.told.state = day * 10 + 1;
            this.updateUI();
            sendRequest(PACKET.CZ.REQ_CHECK_ATTENDANCE);
        };
        slot.addEventListener('click', claim, { once: true });
    }
}

export const CheckAttendance = UIManager.addComponent(
    new CheckAttendanceWindow('CheckAttendance', styles, { sheet: phoneStyles }),
);
