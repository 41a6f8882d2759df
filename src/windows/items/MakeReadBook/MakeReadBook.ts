/*
 * Shows a book page by page, and can read it aloud line by line while its window is closed.
 * `startBook` parses a file into the stored record, `openBook` shows the record's current page,
 * and `highlighter` hides the window and speaks from the bookmark. Both ways work from that one
 * record, and changes to it go through `store`, which also saves it. Opening the window stops a
 * reading that is under way, and so does the end of `spans.stay`.
 */
import { after } from '../../../core/after';
import { TextEncoding } from '../../../core/bytes/TextEncoding';
import { errorText } from '../../../core/errorText';
import { Client } from '../../../core/files/Client';
import type { RawFile } from '../../../core/files/ThreadMessages';
import { PreferenceStore, type Preferences } from '../../../core/state/PreferenceStore';
import { spans } from '../../../core/state/spans';
import { serverCharset } from '../../../core/text/serverCharset';
import type { BareItem } from '../../../db/lookups/items/ItemEntry';
import { getItemInfo } from '../../../db/lookups/items/itemInfo';
import { SPR } from '../../../Loaders/sprites/SPR';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { requestFiles } from '../../../ui/elements/interfacePictures';
import { Frame } from '../../../ui/kit/Frame';
import { createGameText } from '../../../ui/kit/gameText';
import { saveRecord } from '../../../ui/kit/placement';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { Announce } from '../../chat/Announce';
import { listSpokenLines, readBookText } from './bookText';
import styles from './MakeReadBook.css?raw';
import markup from './MakeReadBook.html?raw';
import phoneStyles from './MakeReadBook.phone.css?raw';

const LINE_MS = 5000;
const SPOKEN_COLOR = '#ffffff';
const ICONS = [
    ['.shut', '\xC3\xA5\xB4\xDD\xB1\xE2'], // 책닫기
    ['.highlighter', '\xC3\xA5\xB0\xA5\xC7\xC7'], // 책갈피
    ['.previous', '\xC3\xA5\xBF\xDE\xC2\xCA'], // 책왼쪽
    ['.next', '\xC3\xA5\xBF\xC0\xB8\xA5\xC2\xCA'], // 책오른쪽
] as const;

/**
 * A function, so that each call gives a new record with its own `contents` array. `pagesize` 0
 * stands for having no book, and `turnTo` then refuses every page.
 */
const createNoBook = () => ({
    itid: 0,
    title: '',
    color: '',
    pagesize: 0,
    contents: [] as string[],
    bookmark_activated: false,
    bookmark_activated_page: 0,
    book_open: false,
    page: 0,
});

function speak(line: string): void {
    chatLog.add(line, ChatType.ANNOUNCE, ChatFilter.PUBLIC_LOG, SPOKEN_COLOR);
    Announce.say(line, SPOKEN_COLOR);
}

/**
 * The new icon is built before the old one is removed, so a file that is missing or can't be read
 * leaves the button as it was and is only logged. The removal matters because `openBook` requests
 * the icons each time.
 */
function showIcon(button: HTMLElement, file: RawFile): void {
    try {
        if (typeof file !== 'object') throw new Error('An icon is no sprite');
        const icon = new SPR(file).getCanvasFromFrame(0);
        button.querySelector('canvas')?.remove();
        button.prepend(icon);
    } catch (error) {
        console.error(`Book::init() - ${errorText(error)}`);
    }
}

class MakeReadBookWindow extends GUIComponent {
    override staysInPage = false;
    readonly frame = new Frame(this, {
        defaults: {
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
        },
    });
    private stored: Preferences<ReturnType<typeof createNoBook>> | undefined;
    private cancelNextLine: (() => void) | undefined;

    /** The last book whose details were shown, with the player's place in it. */
    get book() {
        // The record is fetched at the first use and then kept, so that all changes go to one
        // object.
        this.stored ??= PreferenceStore.get('_BOOK_INFORMATION', createNoBook(), 1);
        return this.stored;
    }

    override render(): string {
        return markup;
    }

    override init(): void {
        this.query('.previous').addEventListener('click', () => this.turnTo(this.book.page - 1));
        this.query('.next').addEventListener('click', () => this.turnTo(this.book.page + 1));
        // Only the page number is remembered. It takes effect when `highlighter` picks its first
        // page.
        this.query('.highlighter').addEventListener('click', () =>
            this.store({ bookmark_activated: true, bookmark_activated_page: this.book.page }),
        );
    }

    override onAppend(): void {
        this.stopReading();
        this.show();
        this.frame.save();
        this.store({ book_open: true });
    }

    override onRemove(): void {
        this.store({ book_open: false });
    }

    /** Makes a file the current book. The same book again keeps its page, and is read aloud from its bookmark. */
    startBook(data: Uint8Array | string, item: BareItem): void {
        const { color, pages } = readBookText(data);
        const itid = Number(item.ITID);
        // This has to be known before `store` overwrites the old `itid`. For the same book the
        // page is kept but held within the new text: page index 7 becomes 4 if there are now five
        // pages. `readBookText` gives at least one page, so the index can't fall below 0. The
        // bookmark counts as set for the same book even if the player has placed none, and then
        // points to page 0, the start.
        const isSame = itid === this.book.itid;
        this.store({
            itid,
            title: getItemInfo(itid).identifiedDisplayName,
            color,
            contents: pages,
            pagesize: pages.length,
            page: isSame ? Math.min(this.book.page, pages.length - 1) : 0,
            bookmark_activated: isSame,
            bookmark_activated_page: isSame ? this.book.bookmark_activated_page : 0,
            book_open: this.isShown,
        });
        // A closed window needs no update here, since `openBook` shows the page itself.
        if (this.isShown) this.showPage();
    }

    openBook(): void {
        this.show();
        for (const [selector, name] of ICONS) {
            const path = `data/sprite/book/${name}.spr`;
            // The icons arrive through callbacks, and the page below is shown without waiting for
            // them.
            requestFiles(() => Client.getFile(path, (file) => showIcon(this.query(selector), file)));
        }
        this.showPage();
    }

    /** Reads the book aloud, into the chat and the banner, until it ends or is opened. */
    highlighter(): void {
        this.hide();
        // Without this, a second call would leave the earlier reading's next line pending, and two
        // readings would mix.
        this.stopReading();
        const { contents, bookmark_activated, bookmark_activated_page } = this.book;
        // Page numbers start at 0, so a bookmark on 2 skips the first two pages.
        const pages = contents.slice(bookmark_activated ? bookmark_activated_page : 0);
        const lines = listSpokenLines(pages, (line) => TextEncoding.decodeString(line, serverCharset));
        // `splice` takes the spoken lines off the front of `lines`, so what is left is what
        // remains to be read, and no timer is set after the last one. Five lines are spoken as two
        // at once and the others after 5, 10 and 15 seconds.
        const readNext = (count: number) => {
            for (const line of lines.splice(0, count)) speak(line);
            if (lines.length > 0) this.cancelNextLine = after(LINE_MS, () => readNext(1));
        };
        readNext(2);
    }

    stopReading(): void {
        this.cancelNextLine?.();
    }

    private store(changes: Partial<ReturnType<typeof createNoBook>>): void {
        // `Object.assign` changes the kept record in place and returns it, so fields that are not
        // in `changes` are saved with their present values.
        saveRecord(Object.assign(this.book, changes));
    }

    private turnTo(page: number): void {
        // Pages run from 0 to `pagesize - 1`; at either end the buttons do nothing.
        if (page < 0 || page >= this.book.pagesize) return;
        this.store({ page });
        this.showPage();
    }

    private showPage(): void {
        const { title, color, contents, page, pagesize } = this.book;
        this.query('.titlebar .text').textContent = title;
        // The player sees pages counted from 1, so index 0 of three pages reads (1/3).
        this.query('.counter').textContent = `(${page + 1}/${pagesize})`;
        this.query('.panel').style.backgroundColor = `#${color}`;
        const text = this.query('.page');
        // The stored page has one character per byte, so it is decoded here, just before it is
        // shown.
        text.replaceChildren(createGameText(TextEncoding.decodeString(contents[page], serverCharset)));
        // Otherwise a new page would open as far down as the last one was scrolled.
        text.scrollTop = 0;
    }
}

/** The reader of the items that are books. */
export const MakeReadBook = UIManager.addComponent(
    new MakeReadBookWindow('MakeReadBook', styles, { sheet: phoneStyles }),
);

// Reading goes on while the window is closed, so `onRemove` can't be the place that ends it.
spans.stay.onEnd(() => MakeReadBook.stopReading());
