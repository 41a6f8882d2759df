/**
 * Builds the style sheet text for custom scroll bars from a fixed layout and a list of skins.
 * `createScrollbarStyles` puts `LAYOUT` first and appends the rules that `describeSkin` makes for
 * each skin through `toRule`. That order matters: the default skin's selectors are as specific as
 * those of the layout, so its values win only because they come later. What a skin leaves
 * undefined produces no declaration, and the layout's value remains.
 */
export interface ScrollbarSkin {
    readonly name: string;
    /** Addresses of the pictures of the buttons and of the track. */
    readonly down: string | undefined;
    readonly up: string | undefined;
    readonly mid: string | undefined;
    readonly thumb: string | undefined;
    readonly colors: { readonly track?: string; readonly thumb?: string };
    /** Sizes in pixels where they differ from the usual ones. */
    readonly width?: number;
    readonly btnHeight?: number;
    readonly btnWidth?: number;
    readonly trackWidth?: number;
}

const LAYOUT = `
.wo-custom-scrollbar {
    position: absolute;
    top: 0;
    right: 0;
    z-index: 100;
    display: flex;
    flex-direction: column;
    width: 13px;
    height: 100%;
}
.wo-custom-scrollbar, .wo-custom-scrollbar * { cursor: pointer; }
.wo-custom-scrollbar .up { height: 12px; background-repeat: no-repeat; }
.wo-custom-scrollbar .track { position: relative; flex: 1; background-repeat: repeat-y; }
.wo-custom-scrollbar .down { height: 13px; background-repeat: no-repeat; }
.wo-custom-scrollbar .thumb {
    position: absolute;
    top: 0;
    left: 0;
    box-sizing: border-box;
    width: 100%;
    min-height: 10px;
    border: solid transparent;
    border-width: 4px 0;
}
`;

/**
 * Undefined values are dropped: `height: "12px"` with an undefined `width` gives `{ height: 12px;
 * }`. If nothing is left, the result is an empty string instead of an empty rule.
 */
function toRule(selector: string, declarations: Readonly<Record<string, string | undefined>>): string {
    const lines = Object.entries(declarations).filter(([, value]) => value !== undefined);
    return lines.length > 0 ? `${selector} { ${lines.map(([name, value]) => `${name}: ${value};`).join(' ')} }\n` : '';
}

const toUrl = (address: string | undefined): string | undefined => address && `url("${address}")`;
/**
 * Compares with undefined, so a size of 0 still gives "0px".
 */
const toPixels = (size: number | undefined): string | undefined => (size === undefined ? undefined : `${size}px`);

/** The style rules for a scroll bar. Except for the default look, they apply only to elements that ask for it. */
function describeSkin(skin: ScrollbarSkin): string {
    // The space at the end makes this a descendant selector: the attribute belongs on an ancestor
    // of the scroll bar, not on the bar itself.
    const scope = skin.name === 'default' ? '' : `[data-scrollbar-skin="${skin.name}"] `;
    const bar = `${scope}.wo-custom-scrollbar`;
    const button = { height: toPixels(skin.btnHeight), width: toPixels(skin.btnWidth) };
    const picture = (address: string | undefined) => ({ 'background-image': toUrl(address) });
    return [
        toRule(bar, { width: toPixels(skin.width) }),
        toRule(`${bar} .up`, { ...picture(skin.up), ...button }),
        toRule(`${bar} .down`, { ...picture(skin.down), ...button }),
        toRule(`${bar} .track`, {
            ...picture(skin.mid),
            'background-color': skin.colors.track,
            width: toPixels(skin.trackWidth),
        }),
        toRule(`${bar} .thumb`, { ...picture(skin.thumb), 'background-color': skin.colors.thumb }),
    ].join('');
}

export const createScrollbarStyles = (skins: Iterable<ScrollbarSkin>): string =>
    LAYOUT + [...skins].map(describeSkin).join('');
