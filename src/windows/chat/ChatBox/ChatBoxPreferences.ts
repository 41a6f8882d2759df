import { PreferenceStore } from '../../../core/state/PreferenceStore';

export interface ChatTab {
    readonly id: number;
    name: string;
}

interface ChatBoxRecord {
    x: number;
    /** The chat box's bottom edge. The default is infinity, which JSON stores as null. */
    y: number | null;
    /** The chat box's height, as a step of `ChatHeight`. */
    height: number;
    fontScale: number;
    magnet_top: boolean;
    magnet_bottom: boolean;
    magnet_left: boolean;
    magnet_right: boolean;
    /**
     * The tabs, and below them their filters. Both lists are indexed by tab id, with an empty place for each removed
     * tab.
     */
    tabs: (ChatTab | null | undefined)[];
    tabOption: (number[] | null | undefined)[];
    activeTab: number;
}

const DEFAULTS: ChatBoxRecord = {
    x: 0,
    y: Number.POSITIVE_INFINITY,
    height: 2,
    fontScale: 1,
    magnet_top: false,
    magnet_bottom: true,
    magnet_left: true,
    magnet_right: false,
    tabs: [],
    tabOption: [],
    activeTab: 0,
};

export const ChatBoxPreferences = PreferenceStore.get('ChatBox', DEFAULTS, 1);

export const FONT_SCALES = [1, 1.2, 1.4];

/** The nearest font scale that the chat offers. */
export function snapFontScale(scale: number): number {
    if (!Number.isFinite(scale) || scale <= 0) return FONT_SCALES[0];
    // Distances are compared in thousandths, so that rounding can't make equal ones differ. The smaller scale then
    // wins.
    const distanceTo = (offered: number) => Math.round(Math.abs(offered - scale) * 1000);
    return FONT_SCALES.reduce((nearest, offered) => (distanceTo(offered) < distanceTo(nearest) ? offered : nearest));
}
