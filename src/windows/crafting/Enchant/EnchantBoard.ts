import { groupThousands } from '../../../core/text/formatText';
import type { BareItem, ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { getItemInfo, getResourceName } from '../../../db/lookups/items/itemInfo';
import type { EnchantMaterial } from '../../../db/state/itemRecords';
import { bag } from '../../../player/belongings/bag';
import { loadInterfacePicture, toBackground } from '../../../ui/elements/interfacePictures';
import { createElement } from '../../../ui/kit/createElement';
import { createGameText } from '../../../ui/kit/gameText';
import type { HoverLabel } from '../../../ui/kit/HoverLabel';
import { showPicture } from '../../../ui/kit/showPicture';
import type { GUIComponent } from '../../../ui/window/GUIComponent';
import { toggleItemDetails } from '../../items/ItemInfo/itemDetails';
import { countHeld } from '../workbench/Holdings';
import { createFace, createIcon, createName, type Face } from '../workbench/workbenchParts';
import type { EnchantChoice, EnchantPlan, EnchantSelection } from './EnchantSelection';
import { countSockets, ENCHANT_ACTIONS, getEnchant, getGrade, resolveId, SLOT_FIELDS } from './enchantRules';

const BOARDS = { random: 'bg_subpage', perfect: 'bg_subpage', upgrade: 'bg_subpageb', reset: 'bg_subpagey' } as const;
const SCROLL_BAR = { up: 'scroll_arrow_up', down: 'scroll_arrow_dowm', track: 'scroll_bg', thumb: 'scroll_btn' };

const picture = (name: string) => `enchantui/${name}.bmp`;

const getButtonFace = (name: string, isSelected = false): Face =>
    isSelected
        ? { background: picture(`${name}_press`) }
        : { background: picture(name), hover: picture(`${name}_over`), down: picture(`${name}_press`) };

interface EnchantBoardActions {
    onItem(entry: ItemEntry): void;
    /** Called when the selection has changed. */
    onChange(): void;
    onStart(plan: EnchantPlan): void;
}

/** Draws a selection into the enchant window. */
export class EnchantBoard {
    private readonly owner: GUIComponent;
    private readonly label: HoverLabel;
    private readonly actions: EnchantBoardActions;

    constructor(owner: GUIComponent, label: HoverLabel, actions: EnchantBoardActions) {
        this.owner = owner;
        this.label = label;
        this.actions = actions;
        const bench = owner.query('.bench');
        bench.addEventListener('contextmenu', (event) => event.preventDefault());
        for (const [part, name] of Object.entries(SCROLL_BAR)) {
            const use = (address: string) => bench.style.setProperty(`--scroll-${part}`, toBackground(address));
            loadInterfacePicture(picture(name), use);
        }
    }

    draw(selection: EnchantSelection): void {
        const entries = selection.sift(bag.carried.entries);
        const plan = selection.plan(bag.carried);
        const { group, item } = selection;
        const hint = (text: string) => [createElement('div', 'hint', text)];
        const rows = entries.map((entry) => this.createItemRow(entry, entry === item));
        this.label.hide();
        this.fill(
            '.item_list',
            rows.length > 0 ? rows : hint(group ? 'No enchantable items.' : 'Enchant data missing.'),
        );
        this.fill('.sockets', item ? this.createSockets(item, plan.slot) : hint('Select an item'));
        this.fill(
            '.enchant_list',
            plan.choices.map((choice) => this.createChoice(choice)),
        );
        this.fill('.materials', plan.cost?.materials.map((material) => this.createMaterial(material)) ?? []);
        this.fill('.cost', [groupThousands(plan.cost?.zeny ?? 0)]);
        this.fill('.caution', [createGameText(group?.caution ?? '')]);
        this.drawPicture(item);
        this.drawActions(plan);
    }

    private fill(selector: string, content: readonly (Node | string)[]): void {
        this.owner.query(selector).replaceChildren(...content);
    }

    private drawPicture(item: ItemEntry | undefined): void {
        const element = this.owner.query('.picture');
        const name = item && `${getResourceName(item)}.bmp`;
        element.dataset.name = name ?? '';
        const show = (folder: string) => element.dataset.name === name && showPicture(element, folder + name);
        if (name)
            loadInterfacePicture(
                `collection/${name}`,
                () => show('collection/'),
                () => show('item/'),
            );
        else showPicture(element, undefined);
    }

    private drawActions(plan: EnchantPlan): void {
        const { action } = plan;
        for (const [position, tab] of this.owner.queryAll<HTMLButtonElement>('.tabs button').entries()) {
            tab.disabled = !plan.available.includes(ENCHANT_ACTIONS[position]);
            tab.classList.toggle('selected', ENCHANT_ACTIONS[position] === action);
        }
        showPicture(this.owner.query('.tabs'), picture(`bg_enc_menu${ENCHANT_ACTIONS.indexOf(action)}`));
        showPicture(this.owner.query('.board'), picture(BOARDS[action]));
        const face = plan.canStart ? getButtonFace('btn_enc') : { background: picture('btn_enc_dis') };
        const button = createFace('face action_button', face);
        button.role = 'button';
        button.title = action === 'reset' ? 'Reset' : 'Enchant';
        button.ariaDisabled = String(!plan.canStart);
        if (plan.canStart) button.addEventListener('click', () => this.actions.onStart(plan));
        this.fill('.action', [button]);
    }

    /** An icon that names its item, and shows its details at a right click. */
    private createHintedIcon(item: BareItem): HTMLElement {
        const icon = createIcon(item);
        icon.addEventListener('pointerenter', () =>
            this.label.show(icon, createName(item, { showItemOptions: false }), { isGrey: !item.IsIdentified }),
        );
        icon.addEventListener('pointerleave', () => this.label.hide());
        icon.addEventListener('contextmenu', () => toggleItemDetails(item, { from: this.owner }));
        return icon;
    }

    private createIconOfId(itemId: number): HTMLElement | string {
        return itemId ? this.createHintedIcon({ ITID: itemId, IsIdentified: true }) : '';
    }

    private createItemRow(entry: ItemEntry, isSelected: boolean): HTMLElement {
        const name = createElement('span', 'name');
        name.append(createName(entry, { showItemGrade: false, showAllCards: true }));
        const icon = this.createHintedIcon({ ...entry, enchantgrade: getGrade(entry) });
        // The window must work on the item that the player has just looked at.
        icon.addEventListener('contextmenu', () => isSelected || this.actions.onItem(entry));
        const row = createFace('face entry', getButtonFace('bg_enc_gear', isSelected), icon, name);
        row.classList.toggle('selected', isSelected);
        row.addEventListener('click', () => this.actions.onItem(entry));
        return row;
    }

    private createSockets(item: ItemEntry, selectedSlot: number | undefined): HTMLElement[] {
        return SLOT_FIELDS.map((_, slot) => {
            const enchantId = getEnchant(item, slot);
            const face =
                slot === selectedSlot
                    ? { background: picture('btn_socket_select') }
                    : { background: picture('btn_socket_out'), hover: picture('btn_socket_over') };
            const socket = createFace('socket', enchantId ? face : {}, this.createIconOfId(enchantId));
            socket.classList.toggle('selected', slot === selectedSlot);
            socket.classList.toggle('locked', slot < countSockets(item));
            return socket;
        });
    }

    private createChoice({ enchant, isChosen = false, choose }: EnchantChoice): HTMLElement {
        const itemId = resolveId(enchant);
        const name = (itemId && getItemInfo(itemId).identifiedDisplayName) || enchant.base || 'Unknown';
        const face = choose ? getButtonFace('btn_enc_item', isChosen) : { background: picture('btn_enc_item') };
        const row = createFace('face entry', face, this.createIconOfId(itemId), name);
        row.classList.toggle('selected', isChosen);
        row.ariaDisabled = String(!choose);
        row.addEventListener('click', () => {
            if (!choose) return;
            choose();
            this.actions.onChange();
        });
        return row;
    }

    private createMaterial(material: EnchantMaterial): HTMLElement {
        const itemId = resolveId(material);
        const held = countHeld(bag.carried, itemId);
        const isShort = held < material.count;
        const count = itemId ? `${held}/${material.count}` : `x${material.count}`;
        const face = { background: picture(isShort ? 'bg_enc_off' : 'bg_enc_on') };
        return createFace(`face material${isShort ? ' short' : ''}`, face, this.createIconOfId(itemId), count);
    }
}
