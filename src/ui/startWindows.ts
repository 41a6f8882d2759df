import { EntityManager } from '../entities/EntityManager';
import { errorBox } from '../network/errorBox';
import { Cursor } from '../renderer/Cursor';
import { ScreenCapture } from './ScreenCapture';
import { startPageLayer } from './startPageLayer';
import { UIManager } from './UIManager';
import { WindowLinks } from './WindowLinks';

/** Connects the windows with the layers around them. Part of the start-up, before the first window is shown. */
export function startWindows(): void {
    WindowLinks.cursor = Cursor;
    WindowLinks.entities = EntityManager;
    errorBox.show = (text) => UIManager.showErrorBox(text);
    startPageLayer();
    ScreenCapture.init();
}
