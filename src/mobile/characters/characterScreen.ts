import flame from 'lucide-static/icons/flame.svg?raw';
import { createElement } from '../../ui/kit/createElement';
import type { GUIComponent } from '../../ui/window/GUIComponent';
import { createDrawing } from '../kit/HudLineIcons';
import { installSheet } from '../kit/installSheet';
import sharedStyles from './characterScreen.css?raw';

/** Makes a window cover the screen, with the wallpaper behind it. False when it did so already. */
export function coverScreen(window: GUIComponent, id: string, styles: string, wallpaper?: string): boolean {
    const root = window.getRoot();
    if (wallpaper) window._host?.style.setProperty('--wo-character-wallpaper', `url("${wallpaper}")`);
    return root instanceof ShadowRoot && installSheet(root, id, sharedStyles + styles);
}

export const createHeading = (text: string, className?: string): HTMLElement =>
    createElement('h1', { className }, createDrawing(flame), text);
