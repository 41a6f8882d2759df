import { groupThousands, readWholeNumber } from '../../../core/text/formatText';
import { countOf, type ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { AwaitedAnswer } from '../../../network/AwaitedAnswer';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { bag } from '../../../player/belongings/bag';
import { isStillIn } from '../../../player/belongings/HeldItem';
import { ItemList } from '../../../player/belongings/ItemList';
import { type InventoryStackReceiver, InventoryTransferPriority } from '../../../player/belongings/stackRoute';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatType } from '../../../player/chat/lineKinds';
import { character } from '../../../player/status/character';
import { attachItemDropTarget } from '../../../ui/drag/attachDropTarget';
import { clampTo } from '../../../ui/kit/clampTo';
import { Frame } from '../../../ui/kit/Frame';
import { HoverLabel } from '../../../ui/kit/HoverLabel';
import { ItemListView } from '../../../ui/kit/items/ItemListView';
import { createOfferedName, createOfferedRow } from '../../../ui/kit/items/itemCells';
import { askAmount } from '../../../ui/kit/prompts';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { standAt } from '../../../ui/window/holdPlace';
import { isSidewaysPhone } from '../../../ui/window/isSidewaysPhone';
import { UIManager } from '../../../ui/window/UIManager';
import { showItemDetails } from '../../items/ItemInfo/itemDetails';
import { routeFormKey } from '../routeFormKey';
import styles from './Trade.css?raw';
import markup from './Trade.html?raw';
import phoneStyles from './Trade.phone.css?raw';
import { TradeOffer, ZENY_INDEX } from './TradeOffer';

const { CZ } = PACKET;
/** The player's side and the partner's. */
const SIDES = ['send', 'recv'] as const;
type Side = (typeof SIDES)[number];

/** An item in the trade window. It has no index of its own, and in the oldest packet it has no type. */
export type TradedItem = Omit<ItemEntry, 'index' | 'type'> & { readonly type?: number };

class TradeWindow extends GUIComponent implements InventoryStackReceiver {
    readonly frame = new Frame(this, { close: () => this.cancel() });
    override captureKeyEvents = true;
    /** The name of the trade partner. */
    title = '';

    reqAddItem = (index: number, count: number) => sendRequest(CZ.ADD_EXCHANGE_ITEM, { index, count });
    onConclude = () => sendRequest(CZ.CONCLUDE_EXCHANGE_ITEM);
    onTradeSubmit = () => sendRequest(CZ.EXEC_EXCHANGE_ITEM);
    onCancel = () => sendRequest(CZ.CANCEL_EXCHANGE_ITEM);

    private readonly label = new HoverLabel(this);
    private readonly offer = new TradeOffer();
    private readonly boxes = { send: new ItemList(), recv: new ItemList() };
    private readonly concluded = new Set<Side>();
    private readonly conclusion = new AwaitedAnswer(() => this.queryAll('.ok'));

    get inventoryTransferPriority(): number {
        return InventoryTransferPriority.TRADE;
    }

    /** Asks another player for a trade. */
    reqExchange(AID: number, name: string): void {
        this.title = name;
        chatLog.add(`You have asked ${name} to trade.`, ChatType.BLUE | ChatType.ANSWER);
        sendRequest(CZ.REQ_EXCHANGE_ITEM, { AID });
    }

    override render(): string {
        return markup;
    }

    override init(): void {
        for (const side of SIDES) {
            new ItemListView(this.boxes[side], {
                layout: 'rows',
                label: this.label,
                labelOffset: { dx: 30, dy: 5 },
                createCell: createOfferedRow,
                createLabel: createOfferedName,
                onDetails: (entry) => showItemDetails(entry, { from: this }),
            }).attach(this.query(`.box.${side}`));
        }
        attachItemDropTarget(this.query('#Trade'), { Inventory: (entry) => this.onItemDrop(entry) });
        this.zenyField.addEventListener('click', () => this.zenyField.select());
        this.query('.ok.enabled').addEventListener('click', () => this.confirm());
        this.query('.trade.enabled').addEventListener('click', () => {
            this.onTradeSubmit();
            this.enable('trade', false);
        });
    }

    override onAppend(): void {
        this.resetWindow();
        this.query('.titlebar .text').textContent = `Trade : ${this.title}`;
        standAt(this, (screen, own) => ({
            left: (screen.width - own.width) / 2,
            // On a phone held sideways, the partner's words and "Menu" stay in sight beneath the window.
            top: isSidewaysPhone() ? 0 : (screen.height - own.height) / 2,
        }));
    }

    override onRemove(): void {
        this.resetWindow();
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        const leaveField = () => this.zenyField.blur();
        return routeFormKey(this, event, { enter: leaveField, escape: leaveField });
    }

    resetWindow(): void {
        this.conclusion.settle();
        this.offer.clear();
        this.concluded.clear();
        for (const side of SIDES) this.boxes[side].clear();
        this.zenyField.value = '0';
        this.query('.zeny.recv').textContent = '0';
        this.showProgress();
    }

    /** Handles the server's answer to one of the player's offers. */
    addItemFromInventory(index: number, isAccepted: boolean): void {
        const offered = this.offer.settle(index, isAccepted);
        if (!offered) {
            const late = this.offer.settleLate(index);
            if (late?.entry && isAccepted) bag.removeItem(index, late.amount);
            return;
        }
        const { entry, amount } = offered;
        if (!entry) {
            this.zenyField.value = groupThousands(amount);
            return;
        }
        this.addRow('send', { ...(bag.removeItem(index, amount) ?? entry), count: amount });
    }

    /** Shows an item that the partner offers. The item id 0 stands for money. */
    addItem(item: TradedItem): void {
        if (item.ITID === 0) this.query('.zeny.recv').textContent = groupThousands(item.count ?? 0);
        else this.addRow('recv', item);
    }

    /** Marks one side's offer as final. */
    conclude(side: Side): void {
        if (side === 'send') this.conclusion.settle();
        this.concluded.add(side);
        this.showProgress();
    }

    receiveInventoryItemStack(entry: ItemEntry | undefined): boolean {
        if (!entry || this.concluded.has('send')) return false;
        this.propose(entry.index, countOf(entry), entry);
        return true;
    }

    private get zenyField(): HTMLInputElement {
        return this.query<HTMLInputElement>('.zeny.send');
    }

    private onItemDrop(entry: ItemEntry): void {
        askAmount(entry.count, (typed) => {
            const amount = clampTo(typed || 0, { min: 0, max: countOf(entry) });
            // While the box was open, the trade may have ended, or the item may have gone.
            if (amount > 0 && this.isShown && isStillIn(bag.carried, entry)) this.propose(entry.index, amount, entry);
        });
    }

    private propose(index: number, amount: number, entry?: ItemEntry): void {
        const refusal = this.offer.propose(index, { amount, entry: entry && { ...entry } });
        if (refusal) addChatMessage(refusal);
        else this.reqAddItem(index, amount);
    }

    private confirm(): void {
        const typed = readWholeNumber(this.zenyField.value) ?? 0;
        this.conclusion.ask(() => {
            this.propose(ZENY_INDEX, clampTo(typed, { min: 0, max: character.figures.zeny }));
            this.onConclude();
        });
    }

    private cancel(): void {
        this.hide();
        this.onCancel();
    }

    private addRow(side: Side, item: TradedItem): void {
        const box = this.boxes[side];
        box.set({ type: 0, ...item, index: box.entries.length, count: countOf(item) });
    }

    private enable(button: 'ok' | 'trade', isEnabled: boolean): void {
        this.query(`.${button}.enabled`).hidden = !isEnabled;
        this.query(`.${button}.disabled`).hidden = isEnabled;
    }

    private showProgress(): void {
        const { concluded } = this;
        for (const side of SIDES) this.query(`.box.${side}`).classList.toggle('disabled', concluded.has(side));
        this.zenyField.readOnly = concluded.has('send');
        this.enable('ok', !concluded.has('send'));
        this.enable('trade', concluded.size === SIDES.length);
    }
}

/** The window for a trade with another player. The player's offer is on the left, and the partner's on the right. */
export const Trade = UIManager.addComponent(new TradeWindow('Trade', styles, { sheet: phoneStyles, takesItems: true }));
