/*
 * Shows the emotions as pages of icons and turns presses on them into chat commands. The sprite is
 * loaded through callbacks that `init` sets up; once it has arrived, the pager gets its count and
 * `drawPage` can fill the grid. One listener for each event type sits on the grid and reads the
 * command from the pressed icon, so redrawing a page needs no new listeners.
 */
import { errorText } from '../../../core/errorText';
import { EFFECTS } from '../../../db/lookups/archiveNames';
import { Emotions } from '../../../db/tables/world/Emotions';
import { requestFiles } from '../../../ui/elements/interfacePictures';
import { WhenDrawn } from '../../../ui/elements/WhenDrawn';
import { Frame } from '../../../ui/kit/Frame';
import { Pager } from '../../../ui/kit/Pager';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { drawActionFrame, loadSpriteActions, type SpriteActions } from '../../kit/drawActionFrame';
import { ChatBox } from '../ChatBox/ChatBox';
import { ShortCuts } from '../ShortCuts/ShortCuts';
import styles from './Emoticons.css?raw';
import markup from './Emoticons.html?raw';

const PAGE_SIZE = 30;
const ICON_SIDE = 40;
/** An emotion's icon is taken from this part of its animation, where its shape is easy to recognise. */
const TELLING_PART = 1 / 5;

/**
 * Draws one frame of an emotion's action as its icon. With 12 frames, floor(12 / 5) = 2 picks the
 * third one. The first layer's offset is subtracted from the middle of the bottom edge: an offset
 * of [4, -10] gives 20 - 4 = 16 and 40 + 10 = 50. An action without frames counts as having no
 * offset.
 */
function createIcon({ sprite, actions }: SpriteActions, index: number): HTMLCanvasElement {
    const canvas = Object.assign(document.createElement('canvas'), { width: ICON_SIDE, height: ICON_SIDE });
    canvas.dataset.index = String(index);
    // More than a tooltip: `onIcon` passes this title on as the command to type.
    canvas.title = `/${Emotions.names[index]}`;
    const frames = actions[index]?.animations ?? [];
    const frame = frames[Math.floor(frames.length * TELLING_PART)];
    const [x, y] = frame?.layers[0]?.pos ?? [0, 0];
    drawActionFrame(canvas, sprite, frame, ICON_SIDE / 2 - x, ICON_SIDE - y);
    return canvas;
}

class EmoticonsWindow extends GUIComponent {
    readonly frame = new Frame(this, { defaults: { x: 600, y: 200, show: false } });
    private pager: Pager | undefined;
    private files: SpriteActions | undefined;

    override render(): string {
        return markup;
    }

    override init(): void {
        this.pager = new Pager({
            pageSize: PAGE_SIZE,
            previous: this.query('.prev'),
            next: this.query('.next'),
            current: this.query('.current'),
            total: this.query('.total'),
            onPage: () => this.drawPage(),
        });
        // A marked line in the shortcut window takes the command first. The chat field gets it
        // only when `fillMarkedLine` reports that it did not.
        this.onIcon('mousedown', (command) => {
            if (!ShortCuts.fillMarkedLine(command)) ChatBox.setTypedText(command);
        });
        // The presses of a double click have already run the handler above, perhaps into a marked
        // shortcut line. The text is therefore set again before it is submitted.
        this.onIcon('dblclick', (command) => {
            ChatBox.setTypedText(command);
            ChatBox.submit();
        });
        WhenDrawn(this.query('#Emoticons'), () => requestFiles(() => this.loadSprite()));
    }

    private loadSprite(): void {
        const show = (files: SpriteActions) => {
            // Must be stored before the pager gets its count, because `drawPage` draws nothing
            // without it.
            this.files = files;
            this.pager?.setCount(Emotions.order.length);
        };
        const report = (error: unknown) =>
            console.warn(`[Emoticons] The emotions have no pictures: ${errorText(error)}`);
        loadSpriteActions(`${EFFECTS}/emotion`, show, report);
    }

    private drawPage(): void {
        const { files, pager } = this;
        if (!files || !pager) return;
        this.query('.content').replaceChildren(
            ...pager.slice(Emotions.order).flatMap((index) => createIcon(files, index)),
        );
    }

    private onIcon(type: string, use: (command: string) => void): void {
        this.query('.content').addEventListener(type, (event) => {
            // Presses between the icons hit the grid itself and are ignored.
            if (!(event.target instanceof HTMLCanvasElement)) return;
            // A click on an emotion must not take the keyboard from the field that gets its command.
            event.preventDefault();
            use(event.target.title);
        });
    }
}

/** The emotions to pick from. Each icon is a canvas with its action's index as `data-index`. */
export const Emoticons = UIManager.addComponent(new EmoticonsWindow('Emoticons', styles, { form: 'hud' }));
