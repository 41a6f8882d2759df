export const PROGRESS_BAR = { width: 240, height: 15 } as const;

/** Draws the game's progress bar. `baseline` is the position of its text, and `toPixels` rounds its length. */
export function drawProgressBar(
    context: CanvasRenderingContext2D,
    percent: number,
    baseline: number,
    toPixels: (length: number) => number = Math.floor,
): void {
    const { width, height } = PROGRESS_BAR;
    context.fillStyle = 'rgb(0, 255, 255)';
    context.fillRect(0, 0, width, height);
    context.fillStyle = 'rgb(140, 140, 140)';
    context.fillRect(1, 1, width - 2, height - 2);
    context.fillStyle = 'rgb(66, 99, 165)';
    context.fillRect(2, 2, toPixels((percent * (width - 4)) / 100), height - 4);

    const text = `${percent}%`;
    context.fillStyle = 'rgb(255, 255, 0)';
    context.fillText(text, Math.floor((width - context.measureText(text).width) / 2), baseline);
}
