import type { GUIComponent } from '../window/GUIComponent';

/** Whether the window is in the page and not hidden. This check is cheap: it doesn't build or lay out anything. */
export const isWindowShown = ({ _host: host }: Pick<GUIComponent, '_host'>): boolean =>
    host?.isConnected === true && host.style.display !== 'none';
