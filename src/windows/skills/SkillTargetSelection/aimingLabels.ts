/**
 * Draws the labels of the aiming overlay onto canvases, each sized anew for its text or level, and
 * repeats the text as the ARIA label, since pixels can't be read out.
 */
const NAME_FONT = '12px Arial';
const NAME_PADDING_PX = 14;
const NAME_HEIGHT_PX = 23;
const LEVEL_PX = 35;

export function drawSkillNameLabel(canvas: HTMLCanvasElement, text: string): void {
    const context = canvas.getContext('2d');
    if (!context) return;
    context.font = NAME_FONT;
    canvas.width = context.measureText(text).width + NAME_PADDING_PX;
    canvas.height = NAME_HEIGHT_PX;
    // The canvas has a new size, which has emptied it and reset its font.
    context.font = NAME_FONT;
    context.fillStyle = 'rgb(0 0 0 / 50%)';
    context.fillRect(0, 0, canvas.width, canvas.height);
    // The black copy lies one pixel further right and down, so it must be drawn first to become
    // the green text's shadow.
    context.fillStyle = 'black';
    context.fillText(text, 8, 17);
    context.fillStyle = '#00FF00';
    context.fillText(text, 7, 16);
    canvas.ariaLabel = text;
    canvas.style.left = `calc(50vw - ${Math.ceil(canvas.width / 2)}px)`;
}

export function drawSkillLevelLabel(canvas: HTMLCanvasElement, level: number): void {
    const context = canvas.getContext('2d');
    if (!context) return;
    const text = String(level);
    // Setting the size resets the context, so font and colours must follow it.
    canvas.width = canvas.height = LEVEL_PX;
    Object.assign(context, { font: '24px Arial', strokeStyle: '#333333', lineWidth: 3, fillStyle: 'white' });
    context.strokeText(text, 0, 30);
    context.fillText(text, 0, 30);
    canvas.ariaLabel = text;
}
