import { hasFeature } from '../../../core/state/features';
import { getItemName } from '../../../db/lookups/items/getItemName';
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { getEnchantGroup } from '../../../db/lookups/items/itemRecipes';
import { getMessage } from '../../../db/lookups/messages';
import { AwaitedAnswer } from '../../../network/AwaitedAnswer';
import type { PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { bag } from '../../../player/belongings/bag';
import { isSameThing } from '../../../player/belongings/HeldItem';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { character } from '../../../player/status/character';
import { Frame } from '../../../ui/kit/Frame';
import { HoverLabel } from '../../../ui/kit/HoverLabel';
import { consumeKey, isEscape } from '../../../ui/kit/keys';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { ItemInfo } from '../../items/ItemInfo/ItemInfo';
import { type Workbench, WorkbenchPriority } from '../../items/inventoryTransfer';
import sharedStyles from '../workbench/workbench.css?raw';
import styles from './Enchant.css?raw';
import markup from './Enchant.html?raw';
import phoneStyles from './Enchant.phone.css?raw';
import { EnchantBoard } from './EnchantBoard';
import { EnchantEffectPlayer } from './EnchantEffectPlayer';
import { type EnchantPlan, EnchantSelection } from './EnchantSelection';
import { applyEnchant, ENCHANT_ACTIONS, type EnchantAction, findRefusal, listEnchantSlots } from './enchantRules';

const MSG_SUCCESS = 3857;
const FIRST_PLACE = { left: 360, top: 200 } as const;

const getResetQuestion = (item: ItemEntry) =>
    `Do you want to remove all enchants from ${getItemName(item, { showAllCards: true, plainText: true })}?`;

/** The last request. An answer that comes late also belongs to it. */
interface Pending {
    readonly action: EnchantAction;
    readonly item: ItemEntry;
    /** The item's slots whose enchants change if the request succeeds. */
    readonly slots: readonly number[];
}

class EnchantWindow extends GUIComponent implements Workbench {
    readonly workbenchPriority = WorkbenchPriority.ENCHANT;
    readonly frame = new Frame(this, { close: () => this.requestClose() });
    override captureKeyEvents = true;

    private readonly label = new HoverLabel(this);
    private board: EnchantBoard | undefined;
    private selection: EnchantSelection | undefined;
    private question: GUIComponent | undefined;
    private pending: Pending | undefined;
    private readonly request = new AwaitedAnswer(
        () => this.queryAll('.action_button, .close'),
        () => this.showStatus(''),
    );

    override render(): string {
        return markup;
    }

    override init(): void {
        this.ui?.css(FIRST_PLACE);
        this.board = new EnchantBoard(this, this.label, {
            onItem: (entry) => this.onRequestItemEnchant(entry),
            onChange: () => this.refresh(),
            onStart: (plan) => this.start(plan),
        });
        for (const [position, tab] of this.queryAll('.tabs button').entries()) {
            tab.addEventListener('click', () => {
                if (this.selection) this.selection.action = ENCHANT_ACTIONS[position];
                this.refresh();
            });
        }
        EnchantEffectPlayer.probeEffectDurations();
    }

    override onAppend(): void {
        this.showStatus('');
        this.refresh();
        this.whileShown.add(bag.carried.onChange(() => this.draw()));
        this.whileShown.add(character.onChange(({ zeny }) => zeny !== undefined && this.draw()));
    }

    override onRemove(): void {
        this.selection = undefined;
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        if (!isEscape(event) || !this.isEnchantOpen() || this.isEditableFocused()) return true;
        this.requestClose();
        return consumeKey(event);
    }

    isEnchantOpen(): boolean {
        return this.isShown;
    }

    onOpenEnchantUI(groupId: number): void {
        this.hide();
        this.selection = new EnchantSelection(groupId, getEnchantGroup(groupId));
        this.show();
        // The error box has a button that leaves the game, so this is an ordinary message box.
        if (!this.selection.group) UIManager.showMessageBox(`Enchant data missing for group ${groupId}.`, 'ok');
    }

    onRequestItemEnchant(item: ItemEntry | null | undefined): void {
        const refusal = findRefusal(this.selection?.group ?? null, item);
        this.showStatus(refusal ?? '', true);
        if (refusal || !item) return;
        this.selection?.select(item);
        this.refresh();
    }

    receiveUsedEquipment(entry: ItemEntry): boolean {
        if (!hasFeature('enchanting')) return false;
        this.onRequestItemEnchant(entry);
        return true;
    }

    onEnchantResult({ msgId, ITID }: PacketOf<typeof PACKET.ZC.RESPONSE_ENCHANT>): void {
        if (!this.pending) return;
        const { action, item, slots } = this.pending;
        this.pending = undefined;
        const isAwaited = this.request.settle();
        const line = getMessage(msgId, '') || `Enchant result: ${msgId}`;
        chatLog.add(line, ChatType.BLUE | ChatType.ANSWER, ChatFilter.PUBLIC_LOG);
        if (isAwaited) EnchantEffectPlayer.playResult(action, msgId === MSG_SUCCESS);
        // The server may have sent a new inventory since the request, so the item is looked up again.
        const held = bag.carried.get(item.index);
        if (held && isSameThing(held, item) && msgId === MSG_SUCCESS && (action === 'reset' || ITID !== 0)) {
            applyEnchant(held, slots, action === 'reset' ? 0 : ITID);
            bag.carried.touch(held.index);
            if (ItemInfo.isShown && ItemInfo.uid === held.ITID) ItemInfo.setItem(held);
        }
        if (isAwaited) this.hide();
    }

    /** Shows what the player has just chosen. An open question is about an earlier choice. */
    private refresh(): void {
        this.question?.hide();
        this.draw();
    }

    private draw(): void {
        this.board?.draw(this.selection ?? new EnchantSelection(0, null));
        if (!this.selection?.item) this.question?.hide();
    }

    /** Sends the request. A reset destroys all enchants, so the player is asked first. */
    private start(plan: EnchantPlan): void {
        this.question?.hide();
        const item = this.selection?.item;
        if (!item) return;
        const send = () => this.send(plan);
        if (plan.action !== 'reset') send();
        else this.question = UIManager.showPromptBox(getResetQuestion(item), 'ok', 'cancel', send, undefined, this);
    }

    private send({ action, slot, enchantId }: EnchantPlan): void {
        const { selection } = this;
        if (!selection?.group || !selection.item) return;
        const { group, item } = selection;
        if (action === 'perfect' && !enchantId) {
            this.showStatus('Invalid perfect enchant selection.', true);
            return;
        }
        const { CZ } = PACKET;
        const target = { enchant_group: selection.groupId, index: item.index };
        const send = () => {
            if (action === 'random') sendRequest(CZ.REQUEST_RANDOM_ENCHANT, target);
            else if (action === 'perfect') sendRequest(CZ.REQUEST_PERFECT_ENCHANT, { ...target, ITID: enchantId });
            else if (action === 'upgrade') sendRequest(CZ.REQUEST_UPGRADE_ENCHANT, { ...target, slot });
            else sendRequest(CZ.REQUEST_RESET_ENCHANT, target);
        };
        if (!this.request.ask(send)) return;
        this.pending = { action, item, slots: slot === undefined ? listEnchantSlots(group, item) : [slot] };
        EnchantEffectPlayer.playIntro(action);
        this.showStatus('Request sent...');
    }

    private requestClose(): void {
        if (this.request.isWaiting) {
            this.showStatus('Request in progress...');
            return;
        }
        if (hasFeature('enchanting')) sendRequest(PACKET.CZ.CLOSE_UI_ENCHANT);
        this.hide();
    }

    private showStatus(text: string, isError = false): void {
        const status = this.query('.status');
        status.textContent = text;
        status.classList.toggle('error', isError);
    }
}

/** Adds, chooses, upgrades or clears the enchants of an item, by the rules of the group that the server names. */
export const Enchant = UIManager.addComponent(
    new EnchantWindow('Enchant', sharedStyles + styles, { sheet: phoneStyles }),
);
