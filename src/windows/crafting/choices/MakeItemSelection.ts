import { spans } from '../../../core/state/spans';
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { getItemInfo } from '../../../db/lookups/items/itemInfo';
import { getMessage } from '../../../db/lookups/messages';
import { bag } from '../../../player/belongings/bag';
import { attachItemDropTarget } from '../../../ui/drag/attachDropTarget';
import { createElement } from '../../../ui/kit/createElement';
import { createMarkup } from '../../../ui/kit/gameText';
import { showItemIcon } from '../../../ui/kit/items/itemCells';
import { isEscape, takeEscape } from '../../../ui/kit/keys';
import { showPicture } from '../../../ui/kit/showPicture';
import { UIManager } from '../../../ui/window/UIManager';
import { CANCELLED, ChoiceWindow, describeItemId } from './ChoiceWindow';
import { canAddMaterial, takesMaterials } from './forgingRules';

const MSG_MAKING = 426;
const MSG_MATERIALS = 427;
const DEFAULT_RECIPE = 'Optional: drag an elemental stone and/or up to three Star Crumbs from your inventory.';

class MakeItemSelectionWindow extends ChoiceWindow {
    /** The kind of a cooking list; 0 for forging. */
    mkType = 0;
    /**
     * The added materials, one piece each. They have already left the inventory, because the server does not report
     * their use.
     */
    material: ItemEntry[] = [];
    /** The listed items that lead to the step in which materials are added. */
    optionalMaterialItems: ReadonlySet<number> = new Set();
    override onIndexSelected: (itemId: number, materials?: readonly ItemEntry[], mkType?: number) => void = () => {};

    override init(): void {
        super.init();
        const strip = this.query('.panel').appendChild(createElement('div', 'materials'));
        strip.hidden = true;
        showPicture(strip, 'basic_interface/itemwin_mid.bmp');
        attachItemDropTarget(strip, { Inventory: ({ index }) => this.addMaterial(index) });
        // The window is removed only after the bag has been emptied for the next character.
        spans.stay.onEnd(() => {
            this.material = [];
        });
    }

    /**
     * Does nothing, so that the window stays where the player left it. Other choice windows open in the middle of the
     * screen.
     */
    override onAppend(): void {}

    /** Also called at a warp, which ends the choice without an answer. */
    override onRemove(): void {
        super.onRemove();
        this.returnMaterials();
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        if (!isEscape(event)) return true;
        this.cancel();
        return takeEscape(event);
    }

    setList(entries: readonly { readonly ITID: number }[]): void {
        const itemIds = entries.map(({ ITID }) => ITID);
        this.setCookingList(itemIds, 0);
        this.optionalMaterialItems = new Set(itemIds.filter(takesMaterials));
    }

    setCookingList(itemIds: readonly number[], mkType: number): void {
        this.returnMaterials();
        this.mkType = mkType;
        this.optionalMaterialItems = new Set();
        this.showRecipeStep(false);
        this.showChoices(itemIds.map(describeItemId), itemIds[0]);
    }

    override setIndex(itemId: number): void {
        super.setIndex(itemId || this.index);
    }

    /** Shows the materials of the chosen item. From now on, the player can add some. */
    advance(): void {
        const { identifiedDisplayName: name, processitemlist: recipe } = getItemInfo(this.index);
        this.setTitle(`${name} ${getMessage(MSG_MAKING)}`);
        const text = `${name} - ${getMessage(MSG_MATERIALS)}\n${recipe || DEFAULT_RECIPE}`;
        this.query('.list').replaceChildren(createMarkup(text));
        this.showRecipeStep(true);
    }

    /** Adds one piece from the inventory to the materials, if the forged item can take it. */
    addMaterial(index: number): void {
        const entry = bag.carried.get(index);
        if (!entry || !canAddMaterial(this.material, entry)) return;
        this.material.push({ ...entry, count: 1 });
        bag.removeItem(index, 1);
        const icon = this.query('.materials').appendChild(createElement('div', 'icon'));
        icon.dataset.index = String(index);
        showItemIcon(icon, entry);
    }

    override selectIndex(): void {
        this.onIndexSelected(this.index, this.material, this.mkType);
        if (this.index !== CANCELLED) this.material = [];
        this.hide();
    }

    protected override confirm(): void {
        if (this.query('.materials').hidden && this.optionalMaterialItems.has(this.index)) this.advance();
        else this.selectIndex();
    }

    private showRecipeStep(isShown: boolean): void {
        const strip = this.query('.materials');
        strip.replaceChildren();
        strip.hidden = !isShown;
        this.query('.list').classList.toggle('recipe', isShown);
    }

    private returnMaterials(): void {
        for (const entry of this.material) bag.addItem(entry);
        this.material = [];
    }
}

/** Asks what is to be forged or cooked. */
export const MakeItemSelection = UIManager.addComponent(new MakeItemSelectionWindow('MakeItemSelection', true));
