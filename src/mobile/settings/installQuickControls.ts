import { MobileUI } from '../../controls/touch/MobileUI/MobileUI';
import { onTap } from '../../controls/touch/recognizePress';
import { listen } from '../../core/listen';
import { getPlayer } from '../../entities/getPlayer';
import { createElement } from '../../ui/kit/createElement';
import { Escape } from '../../windows/options/Escape/Escape';
import { Hud } from '../hud/Hud';
import { type HudEntry, HudServices } from '../hud/HudServices';
import { setIconButton } from '../kit/HudLineIcons';
import { followCameraView, openCameraViews } from './cameraViews';
import { createGameSettingsDialog } from './createGameSettingsDialog';
import { applyGraphics } from './settingsDraft';

function createQuickButton({ id, icon, label, title = label, action, onButton }: HudEntry): HTMLButtonElement {
    const button = onTap(createElement('button', { id }), () => Hud.blocked() || action());
    setIconButton(button, icon, title);
    onButton?.(button);
    return button;
}

/** Adds the Camera and Settings buttons, and applies the stored choices of both on every map. */
export function installQuickControls(): void {
    const settings = createGameSettingsDialog();
    // Instead of the settings, a dead player gets the death menu. Without an Escape key, nothing else would bring it
    // back once it was closed.
    const openSettings = () => {
        if (!getPlayer()?.isDead()) return settings.open();
        Escape.show();
        Escape.frame.setFolded(false);
    };
    const entries: HudEntry[] = [
        { label: 'Camera', title: 'Camera views', icon: 'camera', action: openCameraViews },
        ...HudServices.quickButtons,
        { label: 'Settings', icon: 'settings', action: openSettings },
    ];
    const row = createElement('div', { className: 'hud-quick-controls', role: 'group', label: 'Quick settings' });
    row.append(...entries.map(createQuickButton));
    Hud.rail.append(row);
    listen(window, 'hvl-open-settings', () => Hud.blocked() || openSettings());
    MobileUI.onShown(() => {
        applyGraphics();
        // Waits until the rest of the map is set up, which also sets the camera.
        queueMicrotask(followCameraView);
    });
}
