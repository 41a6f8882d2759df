interface Place {
    readonly left: string;
    readonly top: string;
}

/**
 * The elements that were moved because the screen had no room for them: the place of each, and where it stands for now.
 */
const moved = new WeakMap<HTMLElement, { readonly own: Place; readonly present: Place }>();

/**
 * The place that the player or the window itself has given an element, even if the screen has no room for it there now.
 */
export function getOwnPlace(element: HTMLElement): Place {
    const { left, top } = element.style;
    const { own, present } = moved.get(element) ?? {};
    // If other code has moved the element since, its present place is its own.
    return own && present?.left === left && present.top === top ? own : { left, top };
}

/** Moves an element because the screen has no room for it in its own place, until `moveBack`. */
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
