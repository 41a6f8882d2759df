import { swallow } from '../../controls/touch/keepFromMap';
import { clock } from '../../core/clock';
import { spans } from '../../core/state/spans';
import { countOf, type ItemEntry } from '../../db/lookups/items/ItemEntry';
import { bag } from '../../player/belongings/bag';
import { character } from '../../player/status/character';
import { describeMeans, listMeans } from '../../player/status/listMeans';
import { createButton, createElement } from '../../ui/kit/createElement';
import { keepTypedKeys } from '../../ui/kit/keys';
import { oncePerFrame } from '../../ui/kit/oncePerFrame';
import { showPicture } from '../../ui/kit/showPicture';
import { Inventory } from '../../windows/items/Inventory/Inventory';
import { toggleItemDetails } from '../../windows/items/ItemInfo/itemDetails';
import { Hud } from '../hud/Hud';
import { createLineIcon, getLineIconAddress } from '../kit/HudLineIcons';
import { getPlainItemName } from '../kit/showIcon';
import { setAttribute, setHidden, setLabel, setStyle, setText } from '../kit/writeChanges';
import { installReferenceLayer } from '../restyle/installReferenceLayer';
import { makeSwipeSurface } from '../restyle/swipeScroll';
import { isEquipmentItem } from '../slots/slotEntries';
import { placeItemDetails } from './placeItemDetails';

const DOUBLE_TAP_MS = 350;
/** After two taps that put on equipment, the browser also sends a double click. It is ignored for this long. */
const ECHO_MS = 500;
const MIN_ROWS = 3;
const CELL = '.item[data-index]';

const TABS: Readonly<Record<string, { readonly kind: string; readonly label: string } | undefined>> = {
    item: { kind: 'USABLE ITEMS', label: 'Items' },
    equip: { kind: 'EQUIPMENT', label: 'Equip' },
    etc: { kind: 'ETC. ITEMS', label: 'Etc' },
    fav: { kind: 'FAVORITES', label: 'Favorite' },
};

const CONTROL_LABELS = {
    '.item_drop_lock': 'Drop lock',
    '.item_compare': 'Compare',
    '.item_expansion': 'Expand',
    '.titlebar .close': 'Close inventory',
};

type InventoryWindow = NonNullable<ReturnType<typeof Inventory.getUI>>;

function getName(entry: ItemEntry): string {
    try {
        return getPlainItemName(entry, { showItemSlots: true, showItemOptions: false });
    } catch {
        return String(entry.ITID);
    }
}

/** The numbers below the items: money first, then the weight. */
const listSummary = () =>
    [...listMeans(character.figures)].sort((a, b) => Number(a.max !== undefined) - Number(b.max !== undefined));

/**
 * Makes one layout of the inventory usable by fingers: a grid, a search field, and a button that uses the chosen item.
 */
class PhoneInventory {
    private readonly window: InventoryWindow;
    private readonly content: HTMLElement;
    private readonly kind = createElement('div', { className: 'hvl-inventory-kind' });
    private readonly search = createElement('input', {
        className: 'hvl-inventory-search',
        label: 'Search inventory',
        hidden: true,
        attributes: { type: 'search', placeholder: 'Search inventory' },
    });
    private readonly summary = listSummary().map(({ key }) => createElement('b', { data: { field: key } }));
    private readonly selectedName = createElement('span', { className: 'hvl-inventory-name' });
    private readonly useButton = createButton('Use', () => this.useSelected(), { label: 'Use / Equip' });
    private readonly findButton = createButton('Item Search', () => this.toggleSearch(), {
        className: 'hvl-inventory-find',
        label: 'Item Search',
        attributes: { 'aria-expanded': false },
    });
    private readonly capacityIcon = createElement('span', { className: 'hvl-capacity-icon' });
    private readonly watch = new MutationObserver(() => this.refresh());
    private selected: { readonly entry: ItemEntry; readonly itemId: number; tappedAt?: number } | undefined;
    private usedAt = Number.NEGATIVE_INFINITY;

    constructor(window: InventoryWindow) {
        this.window = window;
        this.content = window.query('.content');
        this.build();
        this.wire();
    }

    onShown(): void {
        this.window.whileShown.add(character.onChange(() => this.showFigures()));
        // The number of columns changes with the window's size: when the phone is turned, and beside another window.
        const sizes = new ResizeObserver(oncePerFrame(() => this.refresh()));
        sizes.observe(this.window._host!);
        this.window.whileShown.add(() => sizes.disconnect());
        this.window.whileShown.add(() => {
            this.selected = undefined;
        });
        this.refresh();
    }

    private build(): void {
        const { window } = this;
        window._host?.toggleAttribute('data-hvl-inventory', true);
        installReferenceLayer();
        setStyle(document.documentElement, '--reference-inventory-icon', `url("${getLineIconAddress('bag')}")`);
        // Unfolds the window, since the phone's inventory has no button for it.
        window.frame.setFolded(false);

        const figures = listSummary().map(({ label }, i) => createElement('div', { text: label }, this.summary[i]));
        const buttons = [this.selectedName, this.useButton, this.findButton];
        const actions = createElement('div', { className: 'hvl-inventory-actions' }, ...buttons);
        const panel = window.query('.panel');
        panel.prepend(this.kind, this.search);
        panel.append(
            createElement('div', { className: 'hvl-inventory-summary' }, ...figures),
            createElement('div', { className: 'hvl-inventory-bottom' }, window.query('.footer'), actions),
        );
        this.findButton.prepend(createLineIcon('search'));
        window.query('.expand').prepend(this.capacityIcon);
        // A finger can't hover over a button to see its caption, so the caption becomes its name.
        for (const caption of window.queryAll('.control > .name')) {
            const button = caption.parentElement?.querySelector('button');
            if (button) setLabel(button, caption.textContent);
        }
        for (const [selector, label] of Object.entries(CONTROL_LABELS)) {
            for (const control of window.queryAll(selector)) setLabel(control, label);
        }
        for (const expansion of window.queryAll('.item_expansion')) {
            expansion.textContent = '+';
            showPicture(this.capacityIcon, expansion.dataset.background);
        }
        for (const tab of window.queryAll('.tabs button')) {
            tab.textContent = TABS[tab.dataset.tab ?? '']?.label ?? tab.textContent;
        }
    }

    private wire(): void {
        const { window, content, search } = this;
        makeSwipeSurface(window.query('.scroll-host'), { allowButtons: true });
        this.watch.observe(content, { childList: true, subtree: true });
        search.addEventListener('input', () => this.refresh());
        // Ends the search when the character leaves the game. It would hide items of the next one.
        spans.stay.onEnd(() => search.hidden || this.toggleSearch());
        keepTypedKeys(search, () => search.blur());
        window.query('.tabs').addEventListener('click', () => {
            this.selected = undefined;
            this.refresh();
        });
        window.query('.footer').addEventListener('click', () => this.refresh());
        content.addEventListener('click', (event) => event.shiftKey || this.tap(event.target as Element));
        // "Use" must take the item whose details a long press has just opened. The list stops this event, so it is caught
        // on its way there.
        const onLongPress = ({ target }: Event) => this.select(this.findEntry(target as Element));
        content.addEventListener('contextmenu', onLongPress, { capture: true });
        const swallowEcho = (event: Event) => clock.frameTime() - this.usedAt < ECHO_MS && swallow(event);
        content.addEventListener('dblclick', swallowEcho, { capture: true });
    }

    private findEntry(target: Element): ItemEntry | undefined {
        const cell = target.closest<HTMLElement>(CELL);
        return cell ? bag.carried.get(Number(cell.dataset.index)) : undefined;
    }

    private select(entry: ItemEntry | undefined, tappedAt?: number): void {
        if (!entry) return;
        this.selected = { entry, itemId: entry.ITID, tappedAt };
        this.refresh();
    }

    private tap(target: Element): void {
        const entry = this.findEntry(target);
        if (!entry) return;
        const now = clock.frameTime();
        const { entry: lastEntry, tappedAt = Number.NEGATIVE_INFINITY } = this.selected ?? {};
        const isSecondTap = lastEntry === entry && now - tappedAt <= DOUBLE_TAP_MS;
        this.select(entry, isSecondTap ? undefined : now);
        if (!isEquipmentItem(entry)) toggleItemDetails(entry, { compare: true, from: this.window });
        else if (isSecondTap) this.useSelected();
    }

    private useSelected(): void {
        this.refresh();
        if (!this.selected) return;
        this.usedAt = clock.frameTime();
        this.window.useItem(this.selected.entry);
    }

    private toggleSearch(): void {
        const { search } = this;
        search.hidden = !search.hidden;
        search.value = '';
        this.findButton.ariaExpanded = String(!search.hidden);
        if (!search.hidden) search.focus();
        this.refresh();
    }

    private refresh(): void {
        const { window } = this;
        if (!window.isShown) return;
        this.showSelection();
        this.showCells();
        this.showFigures();
        setText(this.kind, TABS[window.queryAll('.tabs .selected')[0]?.dataset.tab ?? 'item']?.kind ?? '');
        setAttribute(window.query('.item_drop_lock'), 'aria-pressed', Boolean(bag.locks.itemlock));
        this.watch.takeRecords();
    }

    private showFigures(): void {
        for (const [i, means] of listSummary().entries()) setText(this.summary[i], describeMeans(means));
    }

    private showSelection(): void {
        const { entry, itemId } = this.selected ?? {};
        if (entry && (bag.carried.get(entry.index) !== entry || entry.ITID !== itemId)) {
            this.selected = undefined;
        }
        const chosen = this.selected?.entry;
        setText(this.selectedName, chosen ? getName(chosen) : '');
        setText(this.useButton, chosen && isEquipmentItem(chosen) ? 'Equip' : 'Use');
        setHidden(this.useButton, !chosen);
        this.useButton.toggleAttribute('disabled', !chosen);
    }

    private showCells(): void {
        const { content } = this;
        const query = this.search.value.trim().toLocaleLowerCase();
        const cells = [...content.querySelectorAll<HTMLElement>(CELL)];
        for (const cell of cells) {
            const entry = this.findEntry(cell);
            const name = entry ? getName(entry) : '';
            setHidden(cell, !name.toLocaleLowerCase().includes(query));
            if (entry) setAttribute(cell, 'aria-label', `${name} × ${countOf(entry)}`);
            cell.classList.toggle('hvl-selected', entry === this.selected?.entry);
        }
        const least = MIN_ROWS * Number(getComputedStyle(content).getPropertyValue('--grid-columns'));
        const wanted = Math.max(0, least - cells.filter((cell) => !cell.hidden).length);
        const empty = [...content.querySelectorAll('.hvl-inventory-placeholder')];
        if (empty.length === wanted && (wanted === 0 || !content.lastElementChild?.matches(CELL))) return;
        for (const placeholder of empty) placeholder.remove();
        const options = { className: 'hvl-inventory-placeholder', attributes: { 'aria-hidden': true } };
        content.append(...Array.from({ length: wanted }, () => createElement('div', options)));
    }
}

const decorated = new WeakSet<object>();

function decorate(window: InventoryWindow | undefined): void {
    if (!window || decorated.has(window) || window.phoneLook.form !== 'own') return;
    decorated.add(window);
    let phoneInventory: PhoneInventory | undefined;
    window.onShown(() => {
        phoneInventory ??= new PhoneInventory(window);
        phoneInventory.onShown();
    });
}

/** Makes the inventory a touch panel, in each of its layouts except the oldest. */
export function installReferenceInventory(): void {
    if (decorated.has(Inventory)) return;
    decorated.add(Inventory);
    placeItemDetails();
    Inventory.onUnusable = () => void Hud.message("This can't be used by itself.");
    Inventory.onLayoutChosen(decorate);
    decorate(Inventory.getUI());
}
