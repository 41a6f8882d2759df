import { JoystickUI } from '../controls/gamepad/JoystickUI/JoystickUI';
import { openEntityMenu } from '../controls/map/openEntityMenu';
import { ScreenCapture } from '../controls/ScreenCapture';
import { findCursorMagnet } from '../entities/control/findCursorMagnet';
import { EntityComposite } from '../entities/drawing/EntityComposite';
import { EntityLinks } from '../entities/EntityLinks';
import { EntityManager } from '../entities/EntityManager';
import { errorBox } from '../network/errorBox';
import { Cursor } from '../renderer/cursor/Cursor';
import { Renderer } from '../renderer/frame/Renderer';
import { MapScene } from '../scene/MapScene';
import { startPageLayer } from '../ui/window/startPageLayer';
import { UIManager } from '../ui/window/UIManager';
import { WindowLinks } from '../ui/window/WindowLinks';

/** Connects the windows with the layers around them. Part of the start-up, before the first window is shown. */
export function startWindows(): void {
    Renderer.onResize(UIManager.fixResizeOverflow);
    Renderer.afterContextRestored(() => EntityComposite.reset());
    Cursor.findMagnet = findCursorMagnet;
    EntityLinks.openEntityMenu = openEntityMenu;
    MapScene.onEntering(() => JoystickUI.onRestore());
    WindowLinks.entities = EntityManager;
    errorBox.show = (text) => UIManager.showErrorBox(text);
    startPageLayer();
    ScreenCapture.init();
}
