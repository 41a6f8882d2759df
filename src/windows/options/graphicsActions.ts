// Some graphics settings need an action at once, and these are here. All others are read when the next frame is drawn.
import { BrowserContext } from '../../core/BrowserContext';
import { Emitter } from '../../core/Emitter';
import { MemoryManager } from '../../core/files/MemoryManager';
import { ConfigStore } from '../../core/state/ConfigStore';
import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';
import { Renderer } from '../../renderer/frame/Renderer';
import { saveRecord } from '../../ui/kit/placement';

const qualityChosen = new Emitter();
/** Tells that the player has chosen another render scale in the graphics settings. */
export const onQualityChosen = qualityChosen.on;

export function applyQuality(): void {
    ConfigStore.set('quality', GraphicsPreferences.quality);
    Renderer.resize();
}

export function chooseQuality(): void {
    applyQuality();
    qualityChosen.emit();
}

export function applyScreenSize(): void {
    const { screensize } = GraphicsPreferences;
    if (screensize === 'full') {
        BrowserContext.requestFullScreen();
        return;
    }
    BrowserContext.cancelFullScreen();
    if (!BrowserContext.Is.POPUP) return;
    const [width, height] = screensize.split('x').map(Number);
    if (width === window.innerWidth || height === window.innerHeight) return;
    window.resizeTo(width, height);
    window.moveTo((screen.availWidth - width) / 2, (screen.availHeight - height) / 2);
}

export function applyCursor(): void {
    document.body.classList.toggle('custom-cursor', GraphicsPreferences.cursor);
}

/** Applies the frame limit. This starts the render loop and its timing again. */
export function applyFrameLimit(): void {
    Renderer.frameLimit = GraphicsPreferences.fpslimit;
    Renderer.rendering = false;
    Renderer.render();
}

/**
 * Removes all loaded sprites, so that they are built again with the new filtering when they are next drawn. Sprites
 * that are still loading get it anyway, and units wait for them.
 */
export function dropSprites(): void {
    MemoryManager.forceClean(Renderer.getContext(), /\.spr$/i);
}

export function applyPixelPerfectSprites(): void {
    if (GraphicsPreferences.pixelPerfectSprites) dropSprites();
}

/** Resets the graphics preferences. The render scale, the screen size and the cursor in use don't change. */
export function resetGraphics(): void {
    Object.assign(GraphicsPreferences, GraphicsPreferences.defaults);
    saveRecord(GraphicsPreferences);
    dropSprites();
}
