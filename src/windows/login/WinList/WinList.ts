/*
 * Shows texts as rows, one of them selected, and reports the number of the chosen row through
 * callbacks that the owner of the window assigns. Keys, buttons and presses on a row share one
 * index: setIndex moves it and selectIndex hands it on. A double click reports its own row
 * directly. Nothing can be chosen until setList has filled the rows.
 */
import { KeyState } from '../../../core/input/KeyState';
import { consumeKey } from '../../../ui/kit/keys';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { dragByBackground, placeOnScreen } from '../loginScreen';
import styles from './WinList.css?raw';
import markup from './WinList.html?raw';
import phoneStyles from './WinList.phone.css?raw';

const WIDTH = 280;

class ListWindow extends GUIComponent {
    override ignoresBack = true;
    onIndexSelected: (index: number) => void = () => {};
    onExitRequest: () => void = () => {};

    private rows: HTMLElement[] = [];
    private index = 0;

    override render(): string {
        return markup;
    }

    override init(): void {
        placeOnScreen(this, WIDTH, WIDTH, 1.5);
        dragByBackground(this, '.list');
        this.query('.ok').addEventListener('click', () => this.selectIndex());
        this.query('.cancel').addEventListener('click', () => this.exit());
    }

    override onRemove(): void {
        this.setList([]);
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        if (event.keyCode === KeyState.ENTER) this.selectIndex();
        else if (event.keyCode === KeyState.ESCAPE) this.exit();
        else if (event.keyCode === KeyState.UP) this.setIndex(this.index - 1);
        else if (event.keyCode === KeyState.DOWN) this.setIndex(this.index + 1);
        else return true;
        return consumeKey(event);
    }

    setList(texts: readonly string[]): void {
        this.rows = texts.map((text, index) => this.createRow(text, index));
        this.query('.list').replaceChildren(...this.rows);
        // The index goes back to 0 before setIndex runs, because setIndex first unmarks the row at
        // the old index. After row 5 of a long list, a new list of two rows would have no such
        // row, and the call would throw.
        this.index = 0;
        this.setIndex(0);
    }

    /**
     * An index without a row is ignored. Up on the first row asks for -1 and stays there, and an
     * empty list selects nothing.
     */
    setIndex(index: number): void {
        const row = this.rows[index];
        if (!row) return;
        // The mark is removed before it is set, so that selecting the same row again keeps it.
        this.rows[this.index].classList.remove('selected');
        row.classList.add('selected');
        row.scrollIntoView({ block: 'nearest' });
        this.index = index;
    }

    /**
     * Index 0 also stands for an empty list, so the rows are counted before it is reported.
     */
    selectIndex(): void {
        if (this.rows.length > 0) this.onIndexSelected(this.index);
    }

    exit(): void {
        this.onExitRequest();
    }

    private createRow(text: string, index: number): HTMLElement {
        const row = Object.assign(document.createElement('div'), { className: 'row', role: 'option' });
        row.textContent = text;
        row.addEventListener('mousedown', (event) => {
            event.stopPropagation();
            this.setIndex(index);
        });
        row.addEventListener('dblclick', () => this.onIndexSelected(index));
        return row;
    }
}

/** The window for choosing one line of a list: first an account server, then a world. */
export const WinList = UIManager.addComponent(new ListWindow('WinList', styles, { sheet: phoneStyles }));
