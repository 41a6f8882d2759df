/*
 * Runs a prize wheel whose results come from the server. Opening and spinning just send requests;
 * the answers arrive through `onOpen`, `onRouletteInfo`, `onResult` and `onRefusal`, which update
 * the shared `state` or end the wait. A result shows the new points at once, but the prize appears
 * after the ring has come to rest.
 */
import { after } from '../../../core/after';
import { spans } from '../../../core/state/spans';
import { AwaitedAnswer } from '../../../network/AwaitedAnswer';
import type { PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { createElement } from '../../../ui/kit/createElement';
import { Frame } from '../../../ui/kit/Frame';
import { showItemIcon } from '../../../ui/kit/items/itemCells';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import styles from './Roulette.css?raw';
import markup from './Roulette.html?raw';
import phoneStyles from './Roulette.phone.css?raw';

const { CZ } = PACKET;

type Opened = PacketOf<typeof PACKET.ZC.ACK_OPEN_ROULETTE>;
type PrizeList = PacketOf<typeof PACKET.ZC.ACK_ROULETTE_INFO>;
type Spun = PacketOf<typeof PACKET.ZC.ACK_GENERATE_ROULETTE>;

/**
 * Used while the prize list is empty. It also keeps the angle calculations from dividing by zero.
 */
const SLOTS_WITHOUT_PRIZES = 10;
const SLOT_RADIUS = 120;
/**
 * Five whole turns. Being a multiple of 360, they don't affect the place where the ring stops.
 */
const FULL_TURNS_DEGREES = 1800;
/** The duration of the ring's transition in the stylesheet. */
const SPIN_MS = 3000;

class RouletteWindow extends GUIComponent {
    readonly frame = new Frame(this, {
        defaults: { x: 200, y: 200, show: false },
        // This doesn't show the window yet. `onOpen` does so when the answer comes.
        open: () => sendRequest(CZ.REQ_OPEN_ROULETTE),
        close: () => this.onClose(),
    });

    /** The latest values from the server. */
    readonly state = spans.stay.keep(() => ({
        step: 0,
        idx: 0,
        goldPoint: 0,
        silverPoint: 0,
        bronzePoint: 0,
        additionItemID: 0,
        items: [] as PrizeList['items'],
        serial: undefined as number | undefined,
    }));
    /**
     * True from the start of a turn until its end. It is separate from the wait for the answer,
     * which is over before the ring starts to move.
     */
    private isSpinning = false;

    override render(): string {
        return markup;
    }

    override init(): void {
        this.query('.spin').addEventListener('click', () => this.onSpin());
        spans.stay.onEnd(() => {
            this.hide();
            this.setSpinning(false);
            showItemIcon(this.query('.result'), undefined);
            this.updateUI();
        });
    }

    /**
     * Covers the time between the click and the answer. Both `onResult` and `onRefusal` have to
     * settle it.
     */
    private readonly request = new AwaitedAnswer(() => this.queryAll('.spin'));

    /**
     * Without a packet the window opens with the values it already has.
     */
    onOpen(packet?: Opened): void {
        if (packet) {
            const { step, idx, goldPoint, silverPoint, bronzePoint, additionItemID } = packet;
            Object.assign(this.state, { step, idx, goldPoint, silverPoint, bronzePoint, additionItemID });
        }
        this.show();
        this.updateUI();
    }

    onClose(): void {
        this.hide();
        sendRequest(CZ.REQ_CLOSE_ROULETTE);
    }

    onSpin(): void {
        if (!this.isSpinning) this.request.ask(() => sendRequest(CZ.REQ_GENERATE_ROULETTE));
    }

    onRouletteInfo({ items, serial }: PrizeList): void {
        // The length of the list sets the number of slots and their angles, so the ring is built
        // anew.
        Object.assign(this.state, { items, serial });
        this.generateWheelSlots();
    }

    /**
     * The packet's `remain` fields are renamed to those of `state`, so that `Object.assign`
     * overwrites the points and adds no new fields.
     */
    onResult({ step, idx, remainGold: goldPoint, remainSilver: silverPoint, remainBronze: bronzePoint }: Spun): void {
        Object.assign(this.state, { step, idx, goldPoint, silverPoint, bronzePoint });
        this.request.settle();
        this.showPoints();
        this.startSpin(idx);
    }

    onRefusal(): void {
        this.request.settle();
    }

    onItemReceived(): void {
        this.updateUI();
    }

    requestReceiveItem(condition = 0): void {
        sendRequest(CZ.RECV_ROULETTE_ITEM, { condition });
    }

    updateUI(): void {
        this.generateWheelSlots();
        this.showPoints();
        this.setSpinning(this.isSpinning);
    }

    generateWheelSlots(): void {
        const slots = Array.from({ length: this.slotCount }, (_, index) => {
            const slot = createElement('div', 'slot');
            slot.dataset.index = String(index);
            // The slot is turned first and then moved outwards along its turned axis. Slot 3 of 10
            // stands at 108 degrees, 120 pixels from the centre; in the reverse order the slots
            // would turn on one spot.
            slot.style.transform = `rotate(${(index * 360) / this.slotCount}deg) translateY(${-SLOT_RADIUS}px)`;
            this.showPrize(slot, index);
            return slot;
        });
        this.query('.ring').replaceChildren(...slots);
    }

    /** Turns the wheel until its pointer shows this slot. */
    startSpin(idx: number): void {
        // A result that comes during a turn doesn't move the ring again, but `state` already holds
        // its values.
        if (this.isSpinning) return;
        this.setSpinning(true);
        // The ring turns back by the slot's own angle. For slot 3 of 10 that is 1800 - 108 = 1692
        // degrees; with the slot's 108 this makes 1800, so the slot ends at the top.
        this.query('.ring').style.transform = `rotate(${FULL_TURNS_DEGREES - (idx * 360) / this.slotCount}deg)`;
        const stop = () => {
            this.setSpinning(false);
            // A further result may have come while the wheel was turning.
            this.showResult(this.state.idx);
        };
        after(SPIN_MS, spans.stay.bind(stop));
    }

    showResult(idx: number): void {
        const box = this.query('.result');
        // The box is emptied first, because `showPrize` leaves an element as it is when the slot
        // has no prize.
        showItemIcon(box, undefined);
        this.showPrize(box, idx);
    }

    private get slotCount(): number {
        return this.state.items.length || SLOTS_WITHOUT_PRIZES;
    }

    private showPrize(element: HTMLElement, index: number): void {
        // An index beyond the list gives undefined. That and an item number of 0 both count as no
        // prize.
        const ITID = this.state.items[index]?.itemId;
        if (ITID) showItemIcon(element, { ITID, IsIdentified: true });
    }

    private showPoints(): void {
        const { goldPoint, silverPoint, bronzePoint } = this.state;
        this.query('.points').textContent = `${goldPoint} gold, ${silverPoint} silver, ${bronzePoint} bronze`;
    }

    /**
     * Changes the flag and the button together, so that they can't disagree.
     */
    private setSpinning(isSpinning: boolean): void {
        this.isSpinning = isSpinning;
        this.query('.spin').toggleAttribute('disabled', isSpinning);
    }
}

/** The server's prize wheel. The window asks, and shows what is answered. */
export const Roulette = UIManager.addComponent(new RouletteWindow('Roulette', styles, { sheet: phoneStyles }));
