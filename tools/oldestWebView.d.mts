/** The program of the old browser, which is there once `npm test` has installed it. */
export const oldestWebView: string;
/** Installs the browser unless it is there. */
export function installOldestWebView(): void;
