import { GUIComponent } from '../../../ui/window/GUIComponent';
import { openBeneath } from '../../../ui/window/layers';
import { UIManager } from '../../../ui/window/UIManager';
import { GamepadControl } from '../GamepadControl';
import { JoystickSelectionUI } from '../JoystickSelectionUI/JoystickSelectionUI';
import { JoystickHotkeyView } from './JoystickHotkeyView';
import styles from './JoystickUI.css?raw';
import markup from './JoystickUI.html?raw';

/** The labels of the overlay's boxes by group of hotkeys, in the order of the slots on the hotkey bar. */
const BOXES = { L1: 'L1', L2: 'L2', L1R1: 'L1+R1', R2: 'R2', R1: 'R1' };

const renderSlot = (key: string) =>
    `<div class="slot ${key}"><span class="key">${key}</span>` +
    '<div class="icon" hidden><div class="picture"></div><span class="amount"></span></div></div>';

const renderBox = ([group, header]: readonly string[]) =>
    `<div class="group" data-group="${group}"><span class="header">${header}</span>` +
    `${['Y', 'X', 'B', 'A'].map(renderSlot).join('')}</div>`;

class JoystickWindow extends GUIComponent {
    override staysInPage = true;

    override render(): string {
        return markup.replace('<!-- groups -->', Object.entries(BOXES).map(renderBox).join(''));
    }

    override onAppend(): void {
        if (this.ui) JoystickHotkeyView.attach(this.ui);
        this.hide();
        JoystickSelectionUI.append();
    }

    override onRemove(): void {
        GamepadControl.dispose();
    }

    /** Runs when a map has loaded. */
    onRestore(): void {
        GamepadControl.prepare();
    }

    override show(): void {
        openBeneath(() => super.show());
    }
}

/** The overlay that shows the hotkeys of the gamepad's buttons. It also starts the gamepad on every map. */
export const JoystickUI = UIManager.addComponent(new JoystickWindow('JoystickUI', styles));
