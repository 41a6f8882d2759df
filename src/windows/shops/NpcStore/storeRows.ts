import { groupThousands } from '../../../core/text/formatText';
import { getItemInfo } from '../../../db/lookups/items/itemInfo';
import { createElement } from '../../../ui/kit/createElement';
import { createItemCell, createOfferedRow, showItemIcon } from '../../../ui/kit/items/itemCells';
import { showPicture } from '../../../ui/kit/showPicture';
import { createPriceText } from '../createPriceText';
import { type BarterCurrency, type StoreEntry, UNLIMITED } from './Basket';

const ICON_FRAME = 'basic_interface/itemwin_mid.bmp';

export type RowPainter = (entry: StoreEntry, isInBasket: boolean) => HTMLElement;

const nameOf = (itemId: number) => getItemInfo(itemId).identifiedDisplayName;
const currencyDue = ({ currencyamount = 0, count }: StoreEntry, isInBasket: boolean) =>
    currencyamount * (isInBasket ? count : 1);

export const getAmountText = ({ count }: StoreEntry): string => (count === UNLIMITED ? '' : String(count));

function createRow(entry: StoreEntry, ...columns: HTMLElement[]): HTMLElement {
    const row = createItemCell({ ...entry, count: entry.count === UNLIMITED ? 0 : entry.count }, 'rows');
    row.append(...columns);
    return row;
}

function createPrice({ price = 0, discountprice, overchargeprice }: StoreEntry, isColored: boolean): HTMLElement[] {
    const changed = [discountprice, overchargeprice].find((other) => other && other !== price);
    const column = createElement('span', 'price');
    const usual = createElement('span', 'usual');
    usual.append(isColored ? createPriceText(price) : groupThousands(price), changed ? ' ->' : '');
    column.append(usual, changed ? ` ${groupThousands(changed)}` : '');
    return [column, createElement('span', 'unit', 'Z')];
}

function createCurrency({ ITID, refine_level, amount }: BarterCurrency, isFramed = false): HTMLElement {
    const icon = createElement('div', 'coin', refine_level > 0 ? `+${refine_level}` : '');
    showItemIcon(icon, { ITID, IsIdentified: true });
    const frame = createElement('div', 'coin-frame');
    if (isFramed) showPicture(frame, ICON_FRAME);
    frame.append(icon);
    const slot = createElement('div', 'currency');
    slot.append(frame, createElement('span', 'due', String(amount)));
    return slot;
}

export const createDealerRow: RowPainter = (entry) => createRow(entry, ...createPrice(entry, false));

/** The row of an item that the player can sell to a dealer. */
export const createSaleRow: RowPainter = (entry) => {
    const row = createOfferedRow(entry);
    row.append(...createPrice(entry, false));
    return row;
};

export const createVendorRow: RowPainter = (entry) => createRow(entry, ...createPrice(entry, true));

/** The row of an item that a buying store wants, or that the player sells to it. */
export const createWantedRow: RowPainter = (entry) => {
    const row = createOfferedRow({ ...entry, count: 0 });
    const wanted = createElement('span', 'wanted-amount', `${getAmountText(entry) || 0} ea.`);
    row.append(wanted, ...createPrice(entry, true));
    return row;
};

export const createBarterRow: RowPainter = (entry, isInBasket) => {
    const { currencyITID: ITID = 0 } = entry;
    return createRow(entry, createCurrency({ ITID, refine_level: 0, amount: currencyDue(entry, isInBasket) }));
};

export const createExtendedBarterRow: RowPainter = (entry) => {
    const currencies = createElement('div', 'currencies');
    currencies.append(...(entry.currencyList ?? []).map((currency) => createCurrency(currency, true)));
    const row = createRow(entry, createElement('span', 'price', `${entry.price ?? 0}z`), currencies);
    row.classList.add('extended');
    showPicture(row, ICON_FRAME);
    return row;
};

/** Names the items with which an offer is paid, one on each line. The text is empty if no items are needed. */
export function describeCurrencies(entry: StoreEntry, isInBasket: boolean): string {
    const { currencyITID: ITID, currencyList = [] } = entry;
    const currencies = ITID === undefined ? currencyList : [{ ITID, amount: currencyDue(entry, isInBasket) }];
    return currencies.map((currency) => `${nameOf(currency.ITID)} ${currency.amount} ea`).join('\n');
}
