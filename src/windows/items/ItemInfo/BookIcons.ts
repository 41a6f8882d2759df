import { Disposables } from '../../../core/Disposables';
import { errorText } from '../../../core/errorText';
import { Client } from '../../../core/files/Client';
import type { RawFile } from '../../../core/files/ThreadMessages';
import type { BareItem } from '../../../db/lookups/items/ItemEntry';
import { ACT } from '../../../Loaders/sprites/ACT';
import { SPR } from '../../../Loaders/sprites/SPR';
import { Renderer } from '../../../renderer/frame/Renderer';
import { requestFiles } from '../../../ui/elements/interfacePictures';
import { drawActionFrame, frameAt } from '../../kit/drawActionFrame';

const BOOK_SPRITE = 'data/sprite/book/\xC3\xA5\xC0\xD0\xB1\xE2'; // 책읽기
const READ_ICON = { width: 21, height: 15 } as const;
const READ_ICON_ORIGIN = [10, 25] as const;

export interface BookReader {
    startBook(data: Uint8Array, item: BareItem): void;
    openBook(): void;
    highlighter(): void;
}

/** The buttons "Read" and "Auto Read" of an item that has a text. */
export class BookIcons {
    private readonly area: HTMLElement;
    private readonly windowName: string;
    private readonly reader: BookReader;
    private readonly owned = new Disposables();
    /** Identifies the latest call of `show`. Files for an earlier call may still arrive. */
    private request: object | undefined;

    constructor(area: HTMLElement, windowName: string, reader: BookReader) {
        this.area = area;
        this.windowName = windowName;
        this.reader = reader;
    }

    show(item: BareItem): void {
        this.clear();
        const request = {};
        this.request = request;
        const onText = (bytes: Uint8Array) => {
            if (this.request !== request) return;
            try {
                this.reader.startBook(bytes, item);
            } catch (error) {
                console.error(`${this.windowName}::addEvent() - startBook failed:`, errorText(error));
            }
            Client.getFiles([`${BOOK_SPRITE}.spr`, `${BOOK_SPRITE}.act`], (spr, act) => {
                if (this.request === request) this.build(spr, act);
            });
        };
        requestFiles(() => Client.loadFile<Uint8Array>(`data/book/${item.ITID}.txt`, onText));
    }

    clear(): void {
        this.request = undefined;
        this.owned.dispose();
    }

    private build(spr: RawFile | undefined, act: RawFile | undefined): void {
        try {
            if (typeof spr !== 'object' || typeof act !== 'object') throw new Error('The icons are missing');
            this.addIcons(new SPR(spr), new ACT(act));
        } catch (error) {
            console.error(`Book::init() - ${errorText(error)}`);
        }
    }

    private addIcons(spr: SPR, { actions: [action] }: ACT): void {
        const open = spr.getCanvasFromFrame(0);
        const read = Object.assign(document.createElement('canvas'), READ_ICON);
        const sprite = spr.compile();
        open.className = 'book_open event_add_cursor';
        read.className = 'book_read event_add_cursor';
        open.addEventListener('click', () => this.reader.openBook());
        read.addEventListener('click', () => this.reader.highlighter());
        this.area.append(open, read);
        this.owned.add(() => open.remove());
        this.owned.add(() => read.remove());
        if (!action) return;
        const [x, y] = READ_ICON_ORIGIN;
        const animate = () => drawActionFrame(read, sprite, frameAt(action, Renderer.tick), x, y);
        Renderer.render(animate);
        this.owned.add(() => Renderer.stop(animate));
    }
}
