export const PROGRESS_BAR = { width: 240, height: 15 } as const;

/**
 * The game's progress bar with its top left corner at x, y; `baseline` is that of its text, from the bar's top, and
 * `toPixels` makes its length whole.
 */
export function drawProgressBar(
    context: CanvasRenderingContext2D,
    x: number,
    y: number,
    percent: number,
    baseline: number,
    toPixels: (length: number) => number = Math.floor,
): void {
    const { width, height } = PROGRESS_BAR;
    context.fillStyle = 'rgb(0, 255, 255)';
    context.fillRect(x, y, width, height);
    context.fillStyle = 'rgb(140, 140, 140)';
    context.fillRect(x + 1, y + 1, width - 2, height - 2);
    context.fillStyle = 'rgb(66, 99, 165)';
    context.fillRect(x + 2, y + 2, toPixels((percent * (width - 4)) / 100), height - 4);

    const text = `${percent}%`;
    context.fillStyle = 'rgb(255, 255, 0)';
    context.fillText(text, x + Math.floor((width - context.measureText(text).width) / 2), y + baseline);
}
