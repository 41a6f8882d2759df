/** Size in pixels of the page. */
const FONT_SIZE = 12;
/** The highest average darkness, in percent, at which text with shadows still looks better than a plain outline. */
const MAX_DARKNESS = 6.15;

/** The sides to which a shadow pass draws. */
const SHADOW_SIDES = [
    [0, -1],
    [0, 1],
    [-1, 0],
    [1, 0],
] as const;

interface LabelDevice {
    /** Canvas pixels for each page pixel. */
    readonly pixelRatio: number;
    readonly hasShadowText: boolean;
}

let device: LabelDevice | undefined;

/** Fills the text once to each side, as an outline. */
function outlineText(context: CanvasRenderingContext2D, text: string, x: number, y: number): void {
    context.fillText(text, x - 1, y);
    context.fillText(text, x, y - 1);
    context.fillText(text, x + 1, y);
    context.fillText(text, x, y + 1);
}

function drawShadows(context: CanvasRenderingContext2D, text: string, x: number, y: number): void {
    context.textBaseline = 'top';
    context.lineWidth = 1;
    context.shadowColor = '#000';
    context.shadowBlur = 0;
    context.fillStyle = 'black';
    for (const [offsetX, offsetY] of SHADOW_SIDES) {
        context.shadowOffsetX = offsetX;
        context.shadowOffsetY = offsetY;
        context.fillText(text, x, y);
    }
}

/** Draws a text with shadows, and measures the black around it. */
function measureDarkness(fontSize: number): number {
    const canvas = document.createElement('canvas');
    const context = canvas.getContext('2d', { willReadFrequently: true });
    if (!context) return 0;
    const font = `${fontSize}px Arial`;
    context.font = font;
    canvas.width = context.measureText('Testing').width + 10;
    canvas.height = fontSize * 6;
    context.font = font;
    drawShadows(context, 'Testing', 5, 0);
    context.fillStyle = 'white';
    context.strokeStyle = 'black';
    context.strokeText('Testing', 5, 0);
    context.fillText('Testing', 5, 0);
    const { data } = context.getImageData(0, 0, canvas.width, canvas.height);
    let sum = 0;
    for (let i = 0; i < data.length; i += 4) sum += ((255 - data[i]) / 255) * data[i + 3];
    canvas.width = canvas.height = 0;
    return sum / (data.length / 4) / 2.55;
}

/**
 * Chooses how labels are drawn. This is measured with the first label, because browsers draw the shadows of small text
 * very differently.
 */
export function getLabelDevice(): LabelDevice {
    if (!device) {
        const pixelRatio = window.devicePixelRatio || 1;
        const hasShadowText = 'chrome' in window && measureDarkness(FONT_SIZE * pixelRatio) <= MAX_DARKNESS;
        device = { pixelRatio, hasShadowText };
    }
    return device;
}

/** Draws a line with a black outline; `y` is its top. */
export function drawLabelLine(
    context: CanvasRenderingContext2D,
    text: string,
    x: number,
    y: number,
    color: string,
): void {
    context.textBaseline = 'top';
    if (getLabelDevice().hasShadowText) {
        drawShadows(context, text, x, y);
        context.strokeStyle = 'black';
        context.strokeText(text, x, y);
    } else {
        context.fillStyle = 'black';
        outlineText(context, text, x, y);
    }
    context.fillStyle = color;
    context.fillText(text, x, y);
}
