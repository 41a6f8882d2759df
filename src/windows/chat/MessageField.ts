import { takeDrop } from '../../ui/drag/DragPayload';
import { messageToHTML } from './chatMarkup';

const MAX_LENGTH = 100;
const NO_BREAK_SPACE = /\u00a0/g;
/** A caret this near to the field's edge is on its first or last row. */
const EDGE_PX = 2;

function readPlainText(node: Node): string {
    if (node instanceof HTMLElement && node.classList.contains('item-link')) return node.dataset.item ?? '';
    return node instanceof Text ? node.data : [...node.childNodes].map(readPlainText).join('');
}

/** Makes a text field ignore everything that is dropped on it. The elements below it don't get the drop either. */
export function swallowDrops(field: HTMLElement): void {
    field.addEventListener('dragover', (event) => event.preventDefault());
    field.addEventListener('drop', takeDrop);
}

/** The editable line in which a player writes a message: plain text with item links, of a limited length. */
export class MessageField {
    readonly element: HTMLElement;

    constructor(element: HTMLElement) {
        this.element = element;
        element.addEventListener('paste', (event) => this.paste(event));
        // The key events of an on-screen keyboard don't tell which letter is typed, so the length is checked here.
        element.addEventListener('beforeinput', (event) => {
            if (event.inputType === 'insertText' && this.isFull) event.preventDefault();
        });
        // While a word is composed on an on-screen keyboard, its letters can't be refused.
        element.addEventListener('compositionend', () => this.cutToLength());
        swallowDrops(element);
    }

    /** The text as it would be sent. An item link counts as its tag. */
    get text(): string {
        return readPlainText(this.element).replace(NO_BREAK_SPACE, ' ');
    }

    set text(text: string) {
        this.element.textContent = text;
    }

    get isFull(): boolean {
        return this.text.length >= MAX_LENGTH;
    }

    /** Takes the keyboard, with the caret at the end. */
    focus(): void {
        this.element.focus({ preventScroll: true });
        this.moveCaretToEnd();
    }

    moveCaretToEnd(): void {
        const { element } = this;
        this.getSelection()?.collapse(element, element.childNodes.length);
        element.scrollLeft = element.scrollWidth;
    }

    /** Adds an item's link, which is edited as one piece, and a blank. */
    appendItemLink(tag: string): void {
        this.element.insertAdjacentHTML('beforeend', `${messageToHTML(tag)}&nbsp;`);
        for (const link of this.element.querySelectorAll<HTMLElement>('.item-link')) link.contentEditable = 'false';
    }

    /** Whether Up or Down can still move the caret to another row of a text that wraps. */
    caretCanMove(direction: 'up' | 'down'): boolean {
        const { element } = this;
        const selection = this.getSelection();
        if (!selection?.rangeCount || !element.contains(selection.anchorNode)) return false;
        const range = selection.getRangeAt(0);
        if (!range.collapsed) return true;
        if (!this.text.includes('\n') && element.scrollHeight <= element.clientHeight + 1) return false;
        const caret = range.getClientRects()[0] ?? range.getBoundingClientRect();
        if (caret.height === 0) return true;
        // The field shows one row at a time: its text goes on above and below.
        const top = element.getBoundingClientRect().top - element.scrollTop;
        const slack = EDGE_PX + Math.max(element.clientHeight - caret.height, 0);
        return direction === 'up' ? caret.top > top + slack : caret.bottom < top + element.scrollHeight - slack;
    }

    /** Cuts the end off until the text fits. An item link is removed as a whole. */
    private cutToLength(): void {
        const { element } = this;
        if (this.text.length <= MAX_LENGTH) return;
        while (this.text.length > MAX_LENGTH && element.lastChild) {
            const { lastChild } = element;
            const excess = this.text.length - MAX_LENGTH;
            if (lastChild instanceof Text && lastChild.length > excess)
                lastChild.data = lastChild.data.slice(0, -excess);
            else lastChild.remove();
        }
        this.moveCaretToEnd();
    }

    /**
     * Reads the selection inside the window, which the page's own selection leaves out. Some browsers have only the
     * page's.
     */
    private getSelection(): Selection | null {
        const root: Node & { getSelection?(): Selection | null } = this.element.getRootNode();
        return root.getSelection?.() ?? document.getSelection();
    }

    private paste(event: ClipboardEvent): void {
        event.preventDefault();
        const room = Math.max(MAX_LENGTH - this.text.length, 0);
        const pasted = event.clipboardData?.getData('text/plain') ?? '';
        const text = pasted.replace(/\u00a0|\r?\n/g, ' ').slice(0, room);
        // The editing command keeps the field's undo steps.
        if (text && !document.execCommand('insertText', false, text)) this.element.append(text);
    }
}
