import { after } from '../../../core/after';
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { getItemInfo } from '../../../db/lookups/items/itemInfo';
import { getMessage } from '../../../db/lookups/messages';
import { AwaitedAnswer } from '../../../network/AwaitedAnswer';
import type { PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { bag } from '../../../player/belongings/bag';
import { HeldItem } from '../../../player/belongings/HeldItem';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { ChatType } from '../../../player/chat/lineKinds';
import { attachItemDropTarget } from '../../../ui/drag/attachDropTarget';
import { createElement } from '../../../ui/kit/createElement';
import { Frame } from '../../../ui/kit/Frame';
import { HoverLabel } from '../../../ui/kit/HoverLabel';
import { isNear, SLOW_SECOND_TAP_MS } from '../../../ui/kit/onSinglePress';
import { showPicture } from '../../../ui/kit/showPicture';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { type Workbench, WorkbenchPriority } from '../../items/inventoryTransfer';
import { countHeld } from '../workbench/Holdings';
import { PhasePlayer } from '../workbench/PhasePlayer';
import sharedStyles from '../workbench/workbench.css?raw';
import {
    attachDetails,
    attachTakeOut,
    changeInventoryItem,
    createMaterialIcon,
    createName,
    createWorkpiece,
    FIRST_PLACE,
    showInventoryBeside,
} from '../workbench/workbenchParts';
import styles from './Refine.css?raw';
import markup from './Refine.html?raw';
import phoneStyles from './Refine.phone.css?raw';
import { BLESSING_ID, MSG_WITHDRAWN, REFINE_SUCCESS, type RefineOffer, RefineSeries } from './RefineSeries';
import { listRefinePhases, type RefinePhase } from './refinePhases';

const MSG = {
    BLESSED: 2967,
    NO_ZENY: 2968,
    NO_BLESSING: 2969,
    NOT_REFINABLE: 2970,
    SUCCESS: 2971,
    FAILURE: 2972,
    ITEM_LOST: 3246,
    AGAIN_CHANCE: 3285,
    CHANCE: 3724,
} as const;

/** The chat line of each result: success, failure, downgrade, failure. */
export const REFINE_RESULT_LINES: readonly (number | undefined)[] = [498, 499, 1537, 499];

const MATERIAL_NOTICES: readonly (readonly [message: number, itemIds: readonly number[]])[] = [
    [2988, [1_000_336, 1_000_355, 1_000_368, 1_000_369, 1_000_370, 1_000_371]],
    [2989, [6225, 6226, 1_000_331, 1_000_333]],
    [2990, [6223, 6624]],
];

const ERROR_NOTICE_MS = 3000;
const MATERIAL_SLOTS = [0, 1, 2, 3];
const CHANCE_PLACE = '%d%';
const TIP_DY = -25;

/** A message with the chance as an element of its own. */
function createChance(messageId: number, chance: number): (Node | string)[] {
    const [before, ...rest] = getMessage(messageId).split(CHANCE_PLACE);
    return rest.length > 0 ? [before, createElement('em', '', String(chance)), rest.join(CHANCE_PLACE)] : [before];
}

class RefineWindow extends GUIComponent implements Workbench {
    readonly workbenchPriority = WorkbenchPriority.REFINE;
    readonly frame = new Frame(this, { close: () => this.close() });

    private readonly tip = new HoverLabel(this);
    private phases: PhasePlayer | undefined;
    /** What the server offers for the item, and what the player has picked; undefined while the window is empty. */
    private series: RefineSeries | undefined;
    private item: HeldItem | undefined;
    private readonly request = new AwaitedAnswer(undefined, () => this.onSilence());
    /** "busy" lasts from a request until its result has been played. */
    private stage: 'picking' | 'busy' | 'result' = 'picking';
    /** The chat line of the result that is playing. */
    private untoldLine: number | undefined;
    private cancelNoticeEnd: (() => void) | undefined;
    /** The last press on "Back", until the player picks something. */
    private backPress: MouseEvent | undefined;

    override render(): string {
        return markup;
    }

    override init(): void {
        this.ui?.css(FIRST_PLACE);
        this.phases = new PhasePlayer(() => this.query('.panel'));
        const onClick = (selector: string, action: (press: MouseEvent) => void) => {
            for (const element of this.queryAll<HTMLElement>(selector)) element.addEventListener('click', action);
        };
        for (const slot of MATERIAL_SLOTS) onClick(`.mat_${slot}`, () => this.pickMaterial(slot));
        onClick('.blessing', () => this.toggleBlessing());
        onClick('.refine_enabled, .again', (press) => {
            // A second tap on "Back" must not press "Refine", which appears there with the last picks.
            if (!this.backPress || !isNear(this.backPress, press, SLOW_SECOND_TAP_MS)) this.requestRefine();
        });
        onClick('.back_button', (press) => {
            this.backPress = press;
            this.goBack();
        });

        const itemArea = this.query('.item_to_refine');
        attachItemDropTarget(itemArea, { Inventory: (entry) => this.onRequestItemRefine(entry) });
        attachTakeOut(this, itemArea, () => this.stage !== 'busy' && this.empty());
        attachDetails(this, '.panel');
        const name = ({ dataset: { itemId } }: HTMLElement) => itemId && getItemInfo(itemId).identifiedDisplayName;
        this.tip.attach(this.query('.materials'), '.icon', name, { dx: -9, dy: TIP_DY });
        this.tip.attach(this.query('.refine_cont'), '.refine_cont', name, { dx: 1, dy: TIP_DY });
    }

    override onAppend(): void {
        this.empty();
        this.whileShown.add(
            bag.onArrival(() => {
                if (this.series) this.drawRefineMaterials();
            }),
        );
    }

    override onRemove(): void {
        this.request.settle();
        this.reset();
    }

    isRefineOpen(): boolean {
        return this.isShown;
    }

    onOpenRefiningUI(): void {
        this.hide();
        this.show();
        showInventoryBeside(this);
    }

    onRequestItemRefine({ index }: ItemEntry): void {
        sendRequest(PACKET.CZ.REFINING_SELECT_ITEM, { index });
    }

    receiveUsedEquipment(entry: ItemEntry): boolean {
        this.onRequestItemRefine(entry);
        return true;
    }

    onRefiningMaterialList(offer: RefineOffer): void {
        if (!this.isRefineOpen()) return;
        // A new item may have got the index of the lost one.
        const isSeriesItem = this.series?.offer.itemIndex === offer.itemIndex && !this.series.isItemLost;
        if (offer.MaterialInfo.length === 0) {
            if (isSeriesItem) this.endSeries();
            this.showRefineNotice(MSG.NOT_REFINABLE);
            return;
        }
        const entry = bag.carried.get(offer.itemIndex);
        if (isSeriesItem) this.series?.renew(offer);
        else if (entry) this.takeItem(entry, offer);
        if (!this.series || !entry) return;

        if (this.series.hammer === 0) this.startPicking(this.series);
        else if (!this.series.picked) this.showRefineNotice(MSG_WITHDRAWN);
        this.draw();
        // On a phone, the inventory from which the item came would otherwise cover this window.
        this.focus();
    }

    onRefineResult({ result, itemIndex, RefiningLevel }: PacketOf<typeof PACKET.ZC.ACK_ITEMREFINING>): void {
        changeInventoryItem(itemIndex, { RefiningLevel });
        this.tellResult();
        this.untoldLine = REFINE_RESULT_LINES[result];
        const { series } = this;
        // Nothing is played for an answer that this window does not wait for. It may come from a smith's dialog, or so
        // late that the player has already chosen another item.
        if (!this.request.settle() || series?.offer.itemIndex !== itemIndex) {
            this.tellResult();
            return;
        }
        this.phases?.stop();
        this.stage = 'busy';
        series.takeResult(result);
        this.draw();
        if (this.untoldLine === undefined) return;
        const outcome = result === REFINE_SUCCESS ? 'success' : 'fail';
        this.playRefinePhase(series.blessingInUse ? 'processa' : 'processb', () =>
            this.playRefinePhase(outcome, () => {
                this.showRefineResult(series);
                this.playRefinePhase(`${outcome}_wait`);
            }),
        );
    }

    private close(): void {
        this.hide();
        sendRequest(PACKET.CZ.CLOSE_REFINING_UI);
    }

    private playRefinePhase(phase: RefinePhase, onEnd?: () => void): void {
        this.phases?.play(listRefinePhases()[phase], onEnd);
    }

    private takeItem(entry: ItemEntry, offer: RefineOffer): void {
        this.reset();
        this.series = new RefineSeries(bag.carried, offer);
        this.item = new HeldItem(bag.carried, entry, { onGone: () => this.onItemGone() });
    }

    /** Reacts when the item has left the inventory. During a refine it may be destroyed, and the result says so. */
    private onItemGone(): void {
        if (this.stage === 'picking') {
            this.empty();
            return;
        }
        this.series?.loseItem();
        if (this.stage === 'result') this.draw();
    }

    private endSeries(): void {
        if (this.stage === 'picking') this.empty();
        this.series?.finish();
        if (this.stage === 'result') this.draw();
    }

    private onSilence(): void {
        if (this.stage !== 'busy') return;
        this.stage = 'picking';
        this.draw();
        // The item may have been refined all the same. Its next level has another chance, price and risk.
        if (this.item?.entry) this.onRequestItemRefine(this.item.entry);
    }

    private reset(): void {
        this.item?.release();
        this.tellResult();
        this.phases?.stop();
        this.hideNotice();
        this.series = undefined;
        this.stage = 'picking';
    }

    private empty(): void {
        this.reset();
        this.playRefinePhase('waiting');
        this.draw();
    }

    private startPicking(series: RefineSeries): void {
        this.tellResult();
        series.hammer = 0;
        this.stage = 'picking';
        this.playRefinePhase(series.offer.blacksmithBlessing > 0 ? 'readya' : 'readyb');
    }

    private pickMaterial(slot: number): void {
        this.backPress = undefined;
        const material = this.series?.offer.MaterialInfo[slot];
        if (this.stage !== 'picking' || !material || !this.series?.pick(material)) return;
        const [notice] = MATERIAL_NOTICES.find(([, itemIds]) => itemIds.includes(material.itemId)) ?? [];
        if (notice) this.showRefineNotice(notice, 'info');
        this.draw();
    }

    private toggleBlessing(): void {
        this.backPress = undefined;
        const { series } = this;
        if (this.stage !== 'picking' || !series?.offer.blacksmithBlessing) return;
        if (!series.toggleBlessing()) this.showRefineNotice(MSG.NO_BLESSING);
        else if (series.blessingInUse) this.showRefineNotice(MSG.BLESSED, 'info');
        else this.hideNotice();
        this.draw();
    }

    private requestRefine(): void {
        const { series } = this;
        const obstacle = series?.findObstacle();
        if (obstacle === 'zeny') this.showRefineNotice(MSG.NO_ZENY);
        if (obstacle === 'blessing') this.showRefineNotice(MSG.NO_BLESSING);
        if (obstacle || !series?.picked) return;
        const { offer, picked, blessingInUse } = series;
        const order = { index: offer.itemIndex, itemId: picked.itemId, blacksmithBlessing: blessingInUse };
        if (!this.request.ask(() => sendRequest(PACKET.CZ.REQ_REFINING, order))) return;
        series.hammer++;
        this.stage = 'busy';
        this.draw();
    }

    private showRefineResult(series: RefineSeries): void {
        this.tellResult();
        if (series.shortage) this.showRefineNotice(series.shortage);
        this.stage = 'result';
        this.draw();
    }

    private tellResult(): void {
        if (this.untoldLine) addChatMessage(this.untoldLine, ChatType.BLUE);
        this.untoldLine = undefined;
    }

    private goBack(): void {
        if (!this.series || this.series.isItemLost || this.series.offer.MaterialInfo.length === 0) {
            this.empty();
            return;
        }
        this.startPicking(this.series);
        this.draw();
    }

    /** Shows a message. An error disappears after a while, and information stays. */
    private showRefineNotice(messageId: number, kind: 'error' | 'info' = 'error'): void {
        this.cancelNoticeEnd?.();
        const notice = this.query('.notice');
        notice.hidden = false;
        notice.classList.toggle('info', kind === 'info');
        this.query('.notice span').textContent = getMessage(messageId);
        if (kind === 'error') this.cancelNoticeEnd = after(ERROR_NOTICE_MS, () => this.hideNotice());
    }

    private hideNotice(): void {
        this.cancelNoticeEnd?.();
        this.query('.notice').hidden = true;
        this.query('.notice span').textContent = '';
    }

    private draw(): void {
        const { series, stage } = this;
        const picked = series?.picked;
        const header = this.query('.success');
        header.hidden = stage === 'busy';
        if (stage === 'picking') header.replaceChildren(...createChance(MSG.CHANCE, picked?.chance ?? 0));
        else header.textContent = getMessage(series?.lastResult === REFINE_SUCCESS ? MSG.SUCCESS : MSG.FAILURE);

        const entry = series && this.item?.entry;
        const name = this.query('.item_to_refine_name');
        this.query('.item_to_refine').replaceChildren(entry ? createWorkpiece(entry) : '');
        name.hidden = stage === 'busy';
        name.replaceChildren(
            series?.isItemLost ? getMessage(MSG.ITEM_LOST) : entry ? createName(entry, { showAllCards: true }) : '',
        );

        this.query('.refine_button').hidden = stage !== 'picking';
        this.query('.refine_button .cost').textContent = String(picked?.zeny ?? '');
        this.drawRefineMaterials();
        this.drawResultControls();
    }

    private drawRefineMaterials(): void {
        const { offer, picked, blessingInUse } = (this.stage === 'picking' && this.series) || {};
        this.tip.hide();
        for (const slot of MATERIAL_SLOTS) {
            const material = offer?.MaterialInfo[slot];
            const highlight = material && material === picked ? `blue${slot}` : undefined;
            this.drawSlot(`.mat_${slot}`, material?.itemId, 1, highlight);
        }
        const need = offer?.blacksmithBlessing ?? 0;
        this.drawSlot('.blessing', need > 0 ? BLESSING_ID : undefined, need, blessingInUse ? 'red' : undefined);
        this.query('.refine_enabled').hidden = !picked || countHeld(bag.carried, picked.itemId) === 0;
        this.query('.selected_mat').replaceChildren(picked ? createMaterialIcon(picked.itemId) : '');
        this.query('.bsb_selected').replaceChildren(blessingInUse ? createMaterialIcon(BLESSING_ID) : '');
    }

    private drawSlot(selector: string, itemId: number | undefined, need: number, highlight?: string): void {
        const slot = this.query(selector);
        slot.classList.toggle('selected', highlight !== undefined);
        showPicture(slot, highlight && `refining_renewal/slot_select_${highlight}.bmp`);
        slot.replaceChildren();
        if (itemId === undefined) return;
        const held = countHeld(bag.carried, itemId);
        const count = createElement('div', 'count');
        count.append(createElement('span', held ? '' : 'none', String(held)), `/${need}`);
        slot.append(createMaterialIcon(itemId), count);
    }

    private drawResultControls(): void {
        const { series } = this;
        const again = this.query('.refine_cont');
        again.hidden = this.query('.back_button').hidden = this.stage !== 'result';
        if (!series || again.hidden) return;
        this.query('.back_success').hidden = series.lastResult !== REFINE_SUCCESS;
        this.query('.back_fail').hidden = series.lastResult === REFINE_SUCCESS;
        for (const control of this.queryAll('.refine_cont .face')) {
            control.hidden = !series.againControl || !control.classList.contains(series.againControl);
        }
        const next = series.canRepeat ? series.picked : undefined;
        const chance = next ? getMessage(MSG.AGAIN_CHANCE).replace(CHANCE_PLACE, String(next.chance)) : '';
        again.dataset.itemId = String(next?.itemId ?? '');
        this.query('.refine_cont .chance').textContent = chance;
        const cost = this.query('.refine_cont .cost');
        cost.replaceChildren(String(next?.zeny ?? ''));
        // The next level may take more blessings than the last one.
        if (next && series.blessingInUse) cost.append(` + ${series.blessingInUse}`, createMaterialIcon(BLESSING_ID));
    }
}

/** Refines an item with one of the materials that the server offers for it, once or several times in a row. */
export const Refine = UIManager.addComponent(
    new RefineWindow('Refine', sharedStyles + styles, { sheet: phoneStyles, takesItems: true }),
);
