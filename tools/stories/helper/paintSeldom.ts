declare global {
    /** Paints the whole next frame of the game's scene. Resolves when it is painted, or when the scene stands still. */
    var paintScene: (() => Promise<void>) | undefined;
}

/**
 * Lets the game draw every frame of its scene, but has the browser paint only one a second: painting in software costs
 * more than all else that the game does. Runs on the page before the app does, as text, so it can use nothing from
 * outside itself.
 */
export function paintSeldom(): void {
    const PAUSE_MS = 1000;
    let [frame, painted, drawnAt] = [0, Number.NEGATIVE_INFINITY, 0];
    const passesOver = (gl: WebGL2RenderingContext): boolean => {
        // What the game draws into another framebuffer is never left out, because it reads those pictures back.
        if (!(gl.canvas as HTMLCanvasElement).classList?.contains('wo-scene')) return false;
        if (gl.getParameter(gl.FRAMEBUFFER_BINDING)) return false;
        frame = Number(document.timeline.currentTime);
        drawnAt = performance.now();
        if (frame - painted >= PAUSE_MS) painted = frame;
        return frame !== painted;
    };
    const context = WebGL2RenderingContext.prototype as unknown as Record<string, (...given: unknown[]) => void>;
    for (const name of ['clear', 'drawArrays', 'drawElements', 'drawArraysInstanced', 'drawElementsInstanced']) {
        const draw = context[name];
        context[name] = function (...given) {
            if (!passesOver(this as unknown as WebGL2RenderingContext)) draw.apply(this, given);
        };
    }
    globalThis.paintScene = async () => {
        const nextFrame = () => new Promise(requestAnimationFrame);
        // A frame that is already running can't be painted any more, so this waits for the next one.
        await nextFrame();
        painted = Number.NEGATIVE_INFINITY;
        while (painted < 0 && performance.now() - drawnAt < PAUSE_MS) await nextFrame();
    };
}
