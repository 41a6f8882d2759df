// What some graphics settings do at once; all others are read while the next frame is drawn.
import { BrowserContext } from '../../core/BrowserContext';
import { MemoryManager } from '../../core/files/MemoryManager';
import { ConfigStore } from '../../core/state/ConfigStore';
import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';
import { Renderer } from '../../renderer/frame/Renderer';
import { saveRecord } from '../../ui/kit/placement';

export function applyQuality(): void {
    ConfigStore.set('quality', GraphicsPreferences.quality);
    Renderer.resize();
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

/** Starts the loop anew, and its pacing with it. */
export function applyFrameLimit(): void {
    Renderer.frameLimit = GraphicsPreferences.fpslimit;
    Renderer.rendering = false;
    Renderer.render();
}

/**
 * They are built again, with the filtering that is set then, when they are next drawn. Those that are still loading get
 * it anyway, and units wait for them.
 */
export function dropSprites(): void {
    MemoryManager.forceClean(Renderer.getContext(), /\.spr$/i);
}

export function applyPixelPerfectSprites(): void {
    if (GraphicsPreferences.pixelPerfectSprites) dropSprites();
}

/** Render scale, screen size and cursor stay as they are in use. */
export function resetGraphics(): void {
    Object.assign(GraphicsPreferences, GraphicsPreferences.defaults);
    saveRecord(GraphicsPreferences);
    dropSprites();
}
