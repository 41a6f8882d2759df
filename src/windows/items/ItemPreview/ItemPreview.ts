/*
 * Draws the player's figure with a headgear or robe tried on, beside the details window.
 * `toggleItem` opens the window and `setItem` stores the item's location bits and its view. While
 * the window is in the page, a draw callback is registered with the renderer, and it dresses a
 * copy of the player's look before drawing. The buttons change only `direction` and `isBare`,
 * which the next drawing picks up.
 */
import type { BareItem } from '../../../db/lookups/items/ItemEntry';
import { EquipLocations } from '../../../db/tables/items/EquipLocations';
import type { Entity } from '../../../entities/Entity';
import { getPlayer } from '../../../entities/getPlayer';
import { Renderer } from '../../../renderer/frame/Renderer';
import { Frame } from '../../../ui/kit/Frame';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import type { PlaceRule } from '../../../ui/window/holdPlace';
import { UIManager } from '../../../ui/window/UIManager';
import { bindCanvas, type ChangingLook, copyBody, Figure } from '../../kit/Figure';
import { ItemInfo } from '../ItemInfo/ItemInfo';
import { getItemLocation, getItemView } from '../ItemInfo/itemFacts';
import styles from './ItemPreview.css?raw';
import markup from './ItemPreview.html?raw';
import phoneStyles from './ItemPreview.phone.css?raw';

const CLOSED = -1;
const DIRECTIONS = 8;
/** The direction in which a figure on a canvas faces the viewer. */
const FRONT = 4;
const GROUND_POINT = { x: 27, y: 145 } as const;
const GAP_PX = 10;

/**
 * Pairs each field of the look with the location bits that fill it. The numbers don't follow the
 * height on the head: `accessory3` is the middle and `accessory2` the top. Together the bits match
 * those that `canPreview` accepts, so a new location has to be added in both places.
 */
const LAYERS = [
    { layer: 'accessory', locations: EquipLocations.HEAD_BOTTOM | EquipLocations.COSTUME_HEAD_BOTTOM },
    { layer: 'accessory3', locations: EquipLocations.HEAD_MID | EquipLocations.COSTUME_HEAD_MID },
    { layer: 'accessory2', locations: EquipLocations.HEAD_TOP | EquipLocations.COSTUME_HEAD_TOP },
    { layer: 'robe', locations: EquipLocations.COSTUME_ROBE },
] as const;

class ItemPreviewWindow extends GUIComponent {
    readonly frame = new Frame(this);
    /**
     * The partner is given as a function because this module and `ItemInfo.ts` import each other,
     * and `ItemInfo` may not have its value yet when this field is set.
     */
    override placeRule: PlaceRule = { partner: () => ItemInfo, sides: ['right', 'left'], gap: GAP_PX };
    uid = CLOSED;
    item: BareItem | undefined;
    readonly figure = new Figure();

    /**
     * One object is kept and changed in place at each drawing, then handed to the figure.
     */
    private readonly look: ChangingLook = {};
    private model: Entity | undefined;
    private locations = 0;
    private view = 0;
    private direction = 0;
    /** Whether the player is shown without the item. This stays so for other items, and after closing the window. */
    private isBare = false;

    override render(): string {
        return markup;
    }

    override init(): void {
        this.query('.rot_left').addEventListener('click', () => this.turn(1));
        // Seven steps forward equal one step back. Adding -1 would not do, since `%` keeps the
        // sign in JavaScript and 0 would become -1.
        this.query('.rot_right').addEventListener('click', () => this.turn(DIRECTIONS - 1));
        this.query('.reset').addEventListener('click', () => {
            this.isBare = !this.isBare;
            this.direction = 0;
        });
    }

    override onAppend(): void {
        const canvas = this.query<HTMLCanvasElement>('canvas');
        // The same function object must go to `render` and `stop`, so it is kept in a constant for
        // the time that the window is shown.
        const draw = () => this.draw(canvas);
        Renderer.render(draw);
        this.whileShown.add(() => Renderer.stop(draw));
    }

    override onRemove(): void {
        this.uid = CLOSED;
        // Zero locations and a zero view make `draw` leave out the figure until the next
        // `setItem`.
        this.locations = this.view = this.direction = 0;
    }

    setItem(item: BareItem): void {
        this.item = item;
        this.locations = getItemLocation(item);
        this.view = getItemView(item);
        this.direction = 0;
    }

    /** Tries an item on. If the window shows an item of that id, this closes it, or uncovers it. */
    toggleItem(item: BareItem): void {
        // `uid` is -1 while the window is closed, so a closed window goes on to the opening below.
        if (this.uid === Number(item.ITID)) {
            this.frame.toggle();
            return;
        }
        this.show();
        this.uid = Number(item.ITID);
        this.setItem(item);
    }

    private turn(steps: number): void {
        this.direction = (this.direction + steps) % DIRECTIONS;
    }

    private draw(canvas: HTMLCanvasElement): void {
        const { x, y } = GROUND_POINT;
        const player = getPlayer();
        if (!player || !this.view || !this.locations) {
            bindCanvas(canvas, x, y);
            return;
        }
        this.dress(player);
        // Direction 0 faces the viewer. One press on the left button gives 4 + 1 = 5, and one on
        // the right gives (4 + 7) % 8 = 3.
        this.figure.entity.direction = (FRONT + this.direction) % DIRECTIONS;
        this.figure.draw(canvas, x, y);
    }

    private dress(player: Entity): void {
        const { look } = this;
        // The suffix keeps the figure's id apart from the player's own. It is built again only
        // when the player's entity is another object.
        if (player !== this.model) look.GID = `${player.GID}_PREVIEW`;
        this.model = player;
        copyBody(look, player);
        for (const { layer, locations } of LAYERS) {
            // `&` binds tighter than `&&`, so the bits are tested first. A headgear for top and
            // middle with view 5 puts 5 into both `accessory2` and `accessory3`, while the other
            // layers keep what the player wears.
            look[layer] = !this.isBare && this.locations & locations ? this.view : player[layer];
        }
        this.figure.setLook(look);
    }
}

/** The window with the player's figure in a headgear or robe that is not worn yet. */
export const ItemPreview = UIManager.addComponent(new ItemPreviewWindow('ItemPreview', styles, { sheet: phoneStyles }));
