/*
 * Keeps the HUD's opacity as a stored percentage and passes it to the styles as a fraction in a
 * CSS variable.
 */
import { storedValue } from '../../core/state/StoredValue';
import { installSheet } from '../kit/installSheet';

export const MIN_HUD_OPACITY = 25;
export const FULL_HUD_OPACITY = 100;

// `!important` is needed because dragging writes an opacity into a window's element. The overlay has its own rule.
const PAGE_RULE = `#BasicInfoV4, #BasicInfoV5, #StatusIcons, #MiniMapV2, #ChatBox, #hvl-bottom-experience {
    opacity: var(--hvl-hud-opacity, 1) !important;
}`;

/**
 * A value outside the range becomes full opacity instead of the nearest limit: 10 gives 100, and
 * so does text that isn't a number, since NaN fails both comparisons.
 */
function normalizeHudOpacity(value: unknown): number {
    const percent = Number(value);
    return percent >= MIN_HUD_OPACITY && percent <= FULL_HUD_OPACITY ? percent : FULL_HUD_OPACITY;
}

const stored = storedValue('hvl-mobile-hud-opacity', normalizeHudOpacity);

export const loadHudOpacity = (): number => stored.get();

/**
 * Takes effect at once, and returns the percentage really used. For example, 80 sets the variable
 * to 0.8.
 */
export function setHudOpacity(value: number): number {
    const percent = normalizeHudOpacity(value);
    document.documentElement.style.setProperty('--hvl-hud-opacity', String(percent / FULL_HUD_OPACITY));
    stored.set(percent);
    return percent;
}

export function installHudOpacity(): void {
    installSheet(document, 'hvl-global-hud-opacity', PAGE_RULE);
    setHudOpacity(loadHudOpacity());
}
