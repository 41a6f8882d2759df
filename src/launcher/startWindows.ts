import { ScreenCapture } from '../controls/ScreenCapture';
import { EntityManager } from '../entities/EntityManager';
import { errorBox } from '../network/errorBox';
import { Cursor } from '../renderer/cursor/Cursor';
import { startPageLayer } from '../ui/window/startPageLayer';
import { UIManager } from '../ui/window/UIManager';
import { WindowLinks } from '../ui/window/WindowLinks';

/** Connects the windows with the layers around them. Part of the start-up, before the first window is shown. */
export function startWindows(): void {
    WindowLinks.cursor = Cursor;
    WindowLinks.entities = EntityManager;
    errorBox.show = (text) => UIManager.showErrorBox(text);
    startPageLayer();
    ScreenCapture.init();
}
