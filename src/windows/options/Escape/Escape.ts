import { Frame } from '../../../ui/kit/Frame';
import { isEscape, takeEscape } from '../../../ui/kit/keys';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import type { PlaceRule } from '../../../ui/window/holdPlace';
import { openUnasked } from '../../../ui/window/layers';
import { UIManager } from '../../../ui/window/UIManager';
import { GraphicsOption } from '../GraphicsOption/GraphicsOption';
import { ShortCutOption } from '../ShortCutOption/ShortCutOption';
import { SoundOption } from '../SoundOption/SoundOption';
import styles from './Escape.css?raw';
import phoneStyles from './Escape.phone.css?raw';

/** For each button: its class, the number of its pictures, and the label that is shown without pictures. */
const BUTTONS = [
    ['resurection', 5, 'Resurrection'],
    ['savepoint', 4, 'Return to save point'],
    ['charselect', 1, 'Character select'],
    ['graphics', 6, 'Graphics settings'],
    ['sound', 7, 'Sound settings'],
    ['hotkey', 8, 'Key settings'],
    ['exit', 3, 'Exit'],
    ['cancel', 2, 'Cancel'],
] as const;

const OPTION_BUTTONS = '.graphics, .sound, .hotkey';

/** The menu of the Escape key, which also holds the choices of a dead character. */
class EscapeWindow extends GUIComponent {
    override staysInPage = true;
    readonly frame = new Frame(this, { handle: 'body', close: () => this.dismiss() });
    override placeRule: PlaceRule = {
        at: (screen, own) => {
            if (!this.frame.isFolded) this.openHeight = own.height;
            return { top: (screen.height - this.openHeight) * 0.75, left: (screen.width - own.width) * 0.5 };
        },
    };

    /** Whether the menu stays in reach when it is closed, because no key can bring it back. */
    private staysInReach = false;
    /**
     * The menu's full height. When it is folded, its title bar stays in its place, so that it doesn't cover the chat
     * and the buttons at the lower edge of a phone.
     */
    private openHeight = 0;

    onExitRequest: () => void = () => {};
    onCharSelectionRequest: () => void = () => {};
    onReturnSavePointRequest: () => void = () => {};
    onResurectionRequest: () => void = () => {};

    override render(): string {
        const buttons = BUTTONS.map(
            ([name, number, label]) => `<ui-button class="ui-textbutton ${name}" data-no-drag
                bg="esc_0${number}a.bmp" hover="esc_0${number}b.bmp" down="esc_0${number}c.bmp">${label}</ui-button>`,
        );
        return `<div id="Escape" class="ui-window">
            <ui-titlebar msg="1483" buttons="base" bg="basic_interface/titlebar_fix.bmp">Select Option</ui-titlebar>
            <div class="container panel">${buttons.join('')}</div>
        </div>`;
    }

    override init(): void {
        const actions: Record<(typeof BUTTONS)[number][0], () => void> = {
            resurection: () => this.onResurectionRequest(),
            savepoint: () => this.onReturnSavePointRequest(),
            charselect: () => this.onCharSelectionRequest(),
            graphics: () => GraphicsOption.frame.toggle(),
            sound: () => SoundOption.frame.toggle(),
            hotkey: () => ShortCutOption.frame.toggle(),
            exit: () => this.onExitRequest(),
            cancel: () => this.dismiss(),
        };
        for (const [name] of BUTTONS) this.query(`.${name}`).addEventListener('click', actions[name]);
        this.resetMenu();
    }

    override initOnPhone(): void {
        this.staysInReach = true;
        this.query('.titlebar').addEventListener('click', () => this.frame.setFolded(false));
    }

    override onAppend(): void {
        this.hide();
    }

    override onRemove(): void {
        this.resetMenu();
    }

    /** A hidden window gets its keys last, so the menu opens only if the key has closed nothing else. */
    override onKeyDown(event: KeyboardEvent): boolean {
        if (!isEscape(event)) return true;
        if (this.isShown && !this.frame.isFolded) this.dismiss();
        else this.toggle();
        return takeEscape(event);
    }

    /** Opens or closes the menu. A folded one is opened. */
    toggle(): void {
        if (!this.frame.isFolded) {
            this.frame.toggle();
            return;
        }
        this.frame.setFolded(false);
        this.show();
    }

    /** Shows the choices of a character that has just died, while the player may still be pressing on the map. */
    showDeathMenu(canResurrect: boolean): void {
        this.query('.savepoint').hidden = false;
        if (canResurrect) this.query('.resurection').hidden = false;
        for (const button of this.queryAll(OPTION_BUTTONS)) button.hidden = true;
        this.frame.setFolded(false);
        // An open menu gets other buttons in the same places, so it opens anew.
        this.hide();
        openUnasked(() => this.show());
    }

    resetMenu(): void {
        for (const button of this.queryAll('.resurection, .savepoint')) button.hidden = true;
        for (const button of this.queryAll(OPTION_BUTTONS)) button.hidden = false;
        this.frame.setFolded(false);
        this.hide();
    }

    /**
     * Closes the menu. Without an Escape key, a dead player could then never rise again, so the title bar stays and can
     * open it.
     */
    private dismiss(): void {
        if (this.staysInReach && !this.query('.savepoint').hidden) this.frame.setFolded(true);
        else this.hide();
    }
}

export const Escape = UIManager.addComponent(new EscapeWindow('Escape', styles, { sheet: phoneStyles }));
