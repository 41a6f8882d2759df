/**
 * Opens a web page outside the game. The address comes from data files, so nothing but a web page may open, and the
 * page gets no access to the game's window.
 */
export function openWebPage(address: string): void {
    if (/^https?:\/\//i.test(address.trim())) window.open(address.trim(), '_blank', 'noopener');
}
