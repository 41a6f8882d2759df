import type { ItemList } from '../../player/belongings/ItemList';
import { addChatMessage } from '../../player/chat/addChatMessage';
import { ChatType } from '../../player/chat/lineKinds';
import { attachDropTarget } from '../../ui/drag/attachDropTarget';
import { HoverLabel } from '../../ui/kit/HoverLabel';
import { ItemListView } from '../../ui/kit/items/ItemListView';
import { createOfferedLabel } from '../../ui/kit/items/itemCells';
import { keepTypedKeys } from '../../ui/kit/keys';
import type { GUIComponent } from '../../ui/window/GUIComponent';
import { standAt } from '../../ui/window/holdPlace';
import { toggleItemDetails } from '../items/ItemInfo/itemDetails';

export const WODEX_FOLDER = 'basic_interface/wodexsystem/renewal/';
const LETTER_WIDTH_PX = 300;
/** Tells that a letter of the newer system was not deleted, because it still holds something. */
export const LETTER_KEPT_MESSAGE = 2612;

/** Shows a numbered message in the chat, in the chat's default colour. */
export const addPlainMessage = (id: number): void => addChatMessage(id, ChatType.ANSWER);

export function renderWodexButton(className: string, picture: string, label: string): string {
    const stem = `${WODEX_FOLDER}btn_${picture}`;
    return `<ui-button class="${className} ui-textbutton"
        bg="${stem}_out.bmp" hover="${stem}_over.bmp" down="${stem}_press.bmp">${label}</ui-button>`;
}

export const renderClassicButton = (className: string, picture: string, label: string): string =>
    `<ui-button class="${className} ui-textbutton"
        bg="basic_interface/${picture}.bmp" hover="basic_interface/${picture}_a.bmp">${label}</ui-button>`;

export const renderClassicTitleBar = (title: string, message?: number): string =>
    `<ui-titlebar buttons="" msg="${message ?? ''}">${title}<button class="close ui-titlebutton" aria-label="close"
        data-background="basic_interface/close2.bmp" data-hover="basic_interface/close2_a.bmp"></button></ui-titlebar>`;

/** The default preferences that both windows of the classic mail system share. */
export const CLASSIC_DEFAULTS = {
    x: 0,
    y: 172,
    width: 7,
    height: 4,
    show: false,
    reduce: false,
    magnet_top: false,
    magnet_bottom: false,
    magnet_left: true,
    magnet_right: false,
};

export function wireClicks(window: GUIComponent, actions: Readonly<Record<string, () => void>>): void {
    for (const [selector, action] of Object.entries(actions)) {
        window.query(selector).addEventListener('click', () => action());
    }
}

/** Keeps typed keys from running shortcuts, and keeps drops on a field from changing its text. */
export function guardFields(window: GUIComponent): void {
    for (const field of window.queryAll('input, textarea')) {
        keepTypedKeys(field);
        attachDropTarget(field, {});
    }
}

/**
 * Places a letter at some distance from the mailbox's right edge, or near the screen's corner if the mailbox was never
 * shown. Without room there, it goes to the mailbox's left, unless that would cover even more of the mailbox.
 */
export function placeBeside(window: GUIComponent, { _host: mailbox }: GUIComponent, gap: number, dy = 0): void {
    const read = (side: 'left' | 'top') => Number.parseFloat(mailbox?.style[side] ?? '') || 0;
    standAt(window, (screen) => {
        const width = mailbox?.getBoundingClientRect().width || LETTER_WIDTH_PX;
        const [right, left] = [read('left') + width + gap, read('left') - LETTER_WIDTH_PX];
        const excess = right + LETTER_WIDTH_PX - screen.width;
        return { left: excess > Math.max(0, -left) ? left : right, top: read('top') + dy };
    });
}

/** Creates a list of attached items with labels and details. If `dragFrom` is given, they can be dragged back. */
export const createAttachmentView = (window: GUIComponent, items: ItemList, dragFrom?: string): ItemListView =>
    new ItemListView(items, {
        layout: 'grid',
        label: new HoverLabel(window),
        createLabel: createOfferedLabel,
        dragFrom,
        onDetails: (entry) => toggleItemDetails(entry, { from: window }),
    });
