import type { GUIComponent } from '../window/GUIComponent';

/** The window is in the page and not hidden. Asking builds no window and lays nothing out. */
export const isWindowShown = ({ _host: host }: Pick<GUIComponent, '_host'>): boolean =>
    host?.isConnected === true && host.style.display !== 'none';
