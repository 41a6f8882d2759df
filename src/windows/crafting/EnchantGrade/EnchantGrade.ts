import { after } from '../../../core/after';
import { hasFeature } from '../../../core/state/features';
import { Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import { fillPlaceholders } from '../../../core/text/formatText';
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { getItemInfo } from '../../../db/lookups/items/itemInfo';
import { getMessage } from '../../../db/lookups/messages';
import { EffectIds } from '../../../db/tables/skills/EffectIds';
import { EffectManager } from '../../../effects/EffectManager';
import { getPlayer } from '../../../entities/getPlayer';
import { AwaitedAnswer } from '../../../network/AwaitedAnswer';
import type { PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { bag } from '../../../player/belongings/bag';
import { HeldItem } from '../../../player/belongings/HeldItem';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatType } from '../../../player/chat/lineKinds';
import { character } from '../../../player/status/character';
import { attachItemDropTarget } from '../../../ui/drag/attachDropTarget';
import { createElement } from '../../../ui/kit/createElement';
import { Frame } from '../../../ui/kit/Frame';
import { HoverLabel } from '../../../ui/kit/HoverLabel';
import { showPicture } from '../../../ui/kit/showPicture';
import { toLocalPoint } from '../../../ui/kit/withinReach';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { type Workbench, WorkbenchPriority } from '../../items/inventoryTransfer';
import { listFrames, PhasePlayer } from '../workbench/PhasePlayer';
import sharedStyles from '../workbench/workbench.css?raw';
import {
    attachDetails,
    attachTakeOut,
    changeInventoryItem,
    createFace,
    createMaterialIcon,
    createWorkpiece,
    FIRST_PLACE,
    showInventoryBeside,
} from '../workbench/workbenchParts';
import styles from './EnchantGrade.css?raw';
import markup from './EnchantGrade.html?raw';
import phoneStyles from './EnchantGrade.phone.css?raw';
import { type GradeNotice, type GradeOffer, GradeOrder } from './GradeOrder';

const FOLDER = 'grade_enchant/';
const RED = '#de0808';
const GREEN = '#00ef5a';

// biome-ignore format: a row for each set
const NOTICES: Readonly<Record<GradeNotice, readonly (readonly [message: number, color: string])[]>> = {
    initial: [[3870, RED], [3871, GREEN], [3872, GREEN]],
    waiting: [[3707, RED]],
    cannot_proceed: [[3821, RED]],
    insufficient: [[3708, RED]],
    destroyable: [[3712, RED]],
    non_destroyable: [[3822, GREEN]],
};

const MSG_CONFIRM = 3823;
const MSG_BLESSING_RESET = 3831;
const MSG_BLESSING_UNIT = 3976;
const MATERIAL_SLOTS = [0, 1, 2];
const NOTICE_LINES = 3;
const SUCCESS = 0;
const FAILURE = 1;
const EFFECT_MS = 2000;
/** By then, the server has taken away what a failure has destroyed. Later, the player may have moved the item. */
const LOSS_MS = 500;
const TOOLTIP_GAP_PX = 6;

function playEffect(effectId: number): void {
    const player = getPlayer();
    if (player) EffectManager.spam({ effectId, ownerAID: Session.AID, position: player.position });
}

const createRowContent = (itemId: number, amount: number): Node[] => [
    createMaterialIcon(itemId),
    createElement('span', 'name', getItemInfo(itemId).identifiedDisplayName),
    createElement('span', 'amount', `${amount} ea`),
];

function createNoticeLine([messageId, color]: readonly [number, string]): HTMLElement {
    const line = createElement('div', '');
    line.style.color = color;
    line.append(createElement('img', ''), getMessage(messageId));
    showPicture(line.firstElementChild as HTMLElement, `${FOLDER}caution.bmp`);
    return line;
}

/** The parts of the window, which exist once it is built. */
interface Parts {
    readonly tank: PhasePlayer;
    readonly wheel: PhasePlayer;
    order: GradeOrder;
}

class EnchantGradeWindow extends GUIComponent implements Workbench {
    readonly workbenchPriority = WorkbenchPriority.GRADE;
    readonly frame = new Frame(this, { close: () => this.close() });

    private readonly tooltip = new HoverLabel(this);
    private madeParts: Parts | undefined;
    private prompt: GUIComponent | undefined;
    private item: HeldItem | undefined;
    /** The position of the material that was pressed after a try. It is picked if the new offer has it there too. */
    private wanted: number | undefined;
    private readonly request = new AwaitedAnswer(
        () => this.queryAll('.start_grade'),
        () => this.markUsed(),
    );

    private get parts(): Parts {
        this.madeParts ??= {
            tank: new PhasePlayer(() => this.query('.grade_tank_container')),
            wheel: new PhasePlayer(() => this.query('.grade-wheel')),
            order: new GradeOrder(),
        };
        return this.madeParts;
    }

    override render(): string {
        return markup;
    }

    override init(): void {
        this.ui?.css(FIRST_PLACE);
        const request = (entry: ItemEntry) => this.onRequestItemEnchantGrade(entry);
        attachItemDropTarget(this.query('.enchant_drop_proxy'), { Inventory: request });
        attachTakeOut(this, this.query('.enchant_container'), () => this.clearGradeItem());
        attachDetails(this, '.bench');
        this.query('.start_grade').addEventListener('click', () => this.requestGradeEnchant());

        const add = this.query('.add_material_btn');
        add.addEventListener('click', () => {
            this.parts.order.addBlessing();
            this.drawFigures();
        });
        this.query('.remove_material_btn').addEventListener('click', () => {
            this.parts.order.removeBlessing();
            this.drawFigures();
        });
        for (const type of ['pointerenter', 'pointermove'] as const) {
            add.addEventListener(type, (event) => this.showTooltip(add, event));
        }
        add.addEventListener('pointerleave', () => this.tooltip.hide());
    }

    override onAppend(): void {
        this.draw();
        const check = () => {
            this.parts.order.check(bag.carried);
            this.drawStart();
        };
        this.whileShown.add(bag.carried.onChange(check));
        this.whileShown.add(character.onChange(({ zeny }) => zeny !== undefined && check()));
    }

    override onRemove(): void {
        this.request.settle();
        this.clearGradeItem();
        this.parts.order = new GradeOrder();
    }

    isEnchantGradeOpen(): boolean {
        return this.isShown;
    }

    onOpenEnchantGradeUI(): false {
        this.show();
        showInventoryBeside(this);
        return false;
    }

    onRequestItemEnchantGrade({ index }: ItemEntry): void {
        sendRequest(PACKET.CZ.GRADE_ENCHANT_SELECT_EQUIPMENT, { index });
    }

    receiveUsedEquipment(entry: ItemEntry): boolean {
        if (!hasFeature('gradingByUse')) return false;
        this.onRequestItemEnchantGrade(entry);
        return true;
    }

    onGradeEnchantMaterialList(offer: GradeOffer): void {
        if (!this.isEnchantGradeOpen() || offer.materialList.length === 0) return;
        const entry = bag.carried.get(offer.index);
        if (!entry) return;
        const { order } = this.parts;
        const { wanted = -1 } = this;
        const isKept = order.offer?.materialList[wanted]?.itemId === offer.materialList[wanted]?.itemId;
        this.clearGradeItem();
        this.item = new HeldItem(bag.carried, entry, { onGone: () => this.clearGradeItem() });
        order.take(offer, bag.carried);
        if (isKept) order.pick(wanted, bag.carried);
        this.parts.tank.play({ frames: listFrames(`${FOLDER}bg_gradeitem`, 1, 5, 1), delayMs: 225, loops: true });
        this.draw();
        // On a phone, the inventory from which the item came would otherwise cover this window.
        this.focus();
    }

    /** Plays the result. Its effects belong to the character, so they play to their end even if the window closes. */
    onGradeEnchantAck({ index, grade, result }: PacketOf<typeof PACKET.ZC.GRADE_ENCHANT_ACK>): void {
        const { wheel, order } = this.parts;
        // When an answer comes late, the window may already hold another item.
        const offer = order.offer?.index === index ? order.offer : undefined;
        this.request.settle();
        if (offer) this.markUsed();
        let loss = '';
        after(LOSS_MS, () => {
            if (!bag.find(index)) loss = ', and the item has shattered';
        });
        const tellFailure = spans.stay.bind(() =>
            chatLog.add(`The grade could not be raised${loss}.`, ChatType.BLUE | ChatType.ANSWER),
        );
        wheel.play({ frames: listFrames(`${FOLDER}gradewheel`, 1, 3, 1), delayMs: 200, loops: true });
        playEffect(EffectIds.EF_NEW_INTRO);
        after(EFFECT_MS, () => {
            wheel.stop();
            if (result !== SUCCESS && result !== FAILURE) return;
            if (result === FAILURE) tellFailure();
            playEffect(result === SUCCESS ? EffectIds.EF_NEW_SUCCESS : EffectIds.EF_NEW_FAILURE);
            after(EFFECT_MS, () => {
                if (offer && order.offer === offer) this.clearGradeItem();
            });
        });
        changeInventoryItem(index, { enchantgrade: grade, ...(result === SUCCESS && { RefiningLevel: 0 }) });
    }

    private close(): void {
        this.hide();
        sendRequest(PACKET.CZ.GRADE_ENCHANT_CLOSE_UI);
    }

    /** Ends the offer after a try, also if the server has told no result: the item may have been tried all the same. */
    private markUsed(): void {
        if (!this.parts.order.offer) return;
        this.parts.order.markUsed();
        this.draw();
    }

    private clearGradeItem(): void {
        const { tank, wheel, order } = this.parts;
        this.item?.release();
        this.wanted = undefined;
        tank.stop();
        wheel.stop();
        order.clear();
        this.tooltip.hide();
        this.draw();
    }

    private pickMaterial(position: number): void {
        const { order } = this.parts;
        this.prompt?.hide();
        if (order.isBlessed && this.wanted === undefined) {
            UIManager.showMessageBox(getMessage(MSG_BLESSING_RESET), 'ok', undefined, false, this);
        }
        if (order.isUsed) {
            // One request is enough: a second new offer would take back what the player has chosen meanwhile.
            if (this.item?.entry && this.wanted === undefined) this.onRequestItemEnchantGrade(this.item.entry);
            this.wanted = position;
            return;
        }
        order.pick(position, bag.carried);
        this.draw();
    }

    private requestGradeEnchant(): void {
        const { order } = this.parts;
        if (!order.canStart || this.request.isWaiting) return;
        this.prompt?.hide();
        const send = () =>
            sendRequest(PACKET.CZ.GRADE_ENCHANT_REQ, {
                index: order.offer?.index,
                material_index: order.picked,
                blessing_flag: Number(order.isBlessed),
                blessing_amount: order.blessingUnits,
                protect_flag: 0,
            });
        this.prompt = UIManager.showPromptBox(getMessage(MSG_CONFIRM), 'ok', 'cancel', () => this.request.ask(send));
    }

    private showTooltip(button: HTMLElement, { clientX, clientY }: MouseEvent): void {
        const blessing = this.parts.order.offer?.blessing_info;
        if (!blessing?.id) return;
        this.tooltip.show(button, fillPlaceholders(getMessage(MSG_BLESSING_UNIT), blessing.amount));
        const bench = this.query('.bench');
        const { x } = toLocalPoint(bench, clientX, clientY);
        const { y } = toLocalPoint(bench, clientX, button.getBoundingClientRect().top);
        Object.assign(this.query('.enchant_tooltip').style, { left: `${x}px`, top: `${y - TOOLTIP_GAP_PX}px` });
    }

    private draw(): void {
        const { offer, picked } = this.parts.order;
        const entry = offer && this.item?.entry;
        this.query('.grade_tank_container').hidden = !offer;
        this.query('.enchant_drop_proxy').hidden = Boolean(offer);
        this.query('.enchant_container').replaceChildren(entry ? createWorkpiece(entry) : '');
        this.query('.materials').replaceChildren(...MATERIAL_SLOTS.map((position) => this.createSlot(position)));
        const price = picked === undefined ? 0 : offer?.materialList[picked].price;
        this.query('.zeny_cost_container').textContent = offer ? String(price) : '';
        this.drawStart();
        this.drawFigures();
    }

    /** Shows whether the player can start, or why not. */
    private drawStart(): void {
        const { canStart, notices } = this.parts.order;
        const lines = notices.flatMap((name) => NOTICES[name]).slice(0, NOTICE_LINES);
        this.query('.notification_container').replaceChildren(...lines.map(createNoticeLine));
        const start = this.query('.start_grade');
        start.ariaDisabled = String(!canStart);
        showPicture(start, `${FOLDER}btn_start${canStart ? '' : '_disable'}.bmp`);
        // An open question is about this order. If it stayed, its OK button would start the next one.
        if (!canStart) this.prompt?.hide();
    }

    private drawFigures(): void {
        const { offer, chance, blessingUnits } = this.parts.order;
        const blessing = offer?.blessing_info;
        this.query('.probability').textContent = offer ? `${chance}%` : '';
        const row = blessing?.id ? createRowContent(blessing.id, blessingUnits * blessing.amount) : [];
        this.query('.BED_container').replaceChildren(...row);
    }

    private createSlot(position: number): HTMLElement {
        const { offer, picked } = this.parts.order;
        const material = offer?.materialList[position];
        const face =
            position === picked
                ? { background: `${FOLDER}btn_material_pick.bmp` }
                : { background: `${FOLDER}btn_material.bmp`, hover: offer && `${FOLDER}btn_material_over.bmp` };
        const slot = createFace(`face row material_slot${position + 1}`, face);
        slot.classList.toggle('picked', position === picked);
        if (!material) return slot;
        slot.append(...createRowContent(material.itemId, material.amount));
        slot.addEventListener('click', () => this.pickMaterial(position));
        return slot;
    }
}

/** Raises the grade of an item with one of up to three materials, and blessings that better the chance. */
export const EnchantGrade = UIManager.addComponent(
    new EnchantGradeWindow('EnchantGrade', sharedStyles + styles, {
        sheet: phoneStyles,
        form: 'own',
        takesItems: true,
    }),
);
