import { MouseState } from '../../core/input/MouseState';

/** The scene's size in pixels. Before the renderer has started, it is that of the page. */
export function getSceneSize(): { width: number; height: number } {
    const { width, height } = MouseState.screen;
    return { width: width || window.innerWidth, height: height || window.innerHeight };
}
