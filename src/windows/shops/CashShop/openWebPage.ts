/** Addresses come from data files: only a web page opens, and it gets no hold of the game's window. */
export function openWebPage(address: string): void {
    if (/^https?:\/\//i.test(address.trim())) window.open(address.trim(), '_blank', 'noopener');
}
