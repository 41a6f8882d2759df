const PIXEL_PROPERTIES: ReadonlySet<string> = new Set([
    'left',
    'top',
    'right',
    'bottom',
    'width',
    'height',
    'marginTop',
    'marginLeft',
    'marginRight',
    'marginBottom',
    'paddingTop',
    'paddingLeft',
    'paddingRight',
    'paddingBottom',
    'fontSize',
    'borderWidth',
]);

export interface StyleAnimation {
    /** Stops the animation. The element stays as it is, and `done` isn't called. */
    stop(): void;
}

/** Animates numeric styles of an element from their current values to the targets. */
export function tweenStyle(
    element: HTMLElement,
    targets: Readonly<Record<string, number>>,
    durationMs: number,
    done?: () => void,
): StyleAnimation {
    const style = element.style as unknown as Record<string, string>;
    const changes = Object.entries(targets).map(([name, target]) => ({
        name,
        target,
        start: Number.parseFloat(style[name]) || 0,
        unit: PIXEL_PROPERTIES.has(name) ? 'px' : '',
    }));
    const startedAt = performance.now();
    let frame = 0;

    const step = (frameTime: number) => {
        // The first frame's time may lie before the start, which would give a negative progress.
        const progress = Math.min(Math.max(frameTime - startedAt, 0) / durationMs, 1);
        for (const { name, start, target, unit } of changes) {
            style[name] = `${start + (target - start) * progress}${unit}`;
        }
        if (progress < 1) frame = requestAnimationFrame(step);
        else done?.();
    };
    frame = requestAnimationFrame(step);
    return { stop: () => cancelAnimationFrame(frame) };
}
