const prevented = new WeakSet<Event>();

/**
 * Keeps the click from following the end of a touch. While something scrolls, touches can't be cancelled. The browser then
 * sends no click of its own, but the page sends one for a finger beside another one, so the end is also noted here.
 */
export function preventClick(end: Event): void {
    prevented.add(end);
    if (end.cancelable) end.preventDefault();
}

/** Whether an element has handled this event of a touch itself, so that no click may follow. */
export const isClickPrevented = (event: Event): boolean => event.defaultPrevented || prevented.has(event);
