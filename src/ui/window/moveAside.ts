interface Place {
    readonly left: string;
    readonly top: string;
}

/** What stands elsewhere for want of room, with the place that is its own and the one that it has for now. */
const moved = new WeakMap<HTMLElement, { readonly own: Place; readonly present: Place }>();

/** Where the player, or the window itself, has put an element, whatever the screen has room for. */
export function getOwnPlace(element: HTMLElement): Place {
    const { left, top } = element.style;
    const { own, present } = moved.get(element) ?? {};
    // Somebody has put it elsewhere since.
    return own && present?.left === left && present.top === top ? own : { left, top };
}

/** Moves an element for want of room, until `moveBack`. */
export function moveAside(element: HTMLElement, place: Partial<Place>): void {
    const own = getOwnPlace(element);
    Object.assign(element.style, place);
    const { left, top } = element.style;
    moved.set(element, { own, present: { left, top } });
}

export function moveBack(element: HTMLElement): void {
    const { left, top } = getOwnPlace(element);
    const { style } = element;
    if (style.left !== left || style.top !== top) Object.assign(style, { left, top });
}
