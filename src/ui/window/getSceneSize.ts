import { MouseState } from '../../core/input/MouseState';

/** The scene's size in pixels, or the page's before the renderer has started. */
export function getSceneSize(): { width: number; height: number } {
    const { width, height } = MouseState.screen;
    return { width: width || window.innerWidth, height: height || window.innerHeight };
}
