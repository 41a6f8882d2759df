import { domToCanvas } from 'modern-screenshot';
import { Client } from '../core/files/Client';
import { ImageLoader, type ImageSource } from '../core/images/ImageLoader';
import { KeyState } from '../core/input/KeyState';
import { listen } from '../core/listen';
import { formatTimeStamp } from '../core/text/formatTimeStamp';
import { ChatBox } from '../windows/chat/ChatBox/ChatBox';

const LOGO = 'data/texture/scr_logo.bmp';
/** The distance in pixels from the picture's edges to the time and the logo. */
const SIDE_MARGIN = 20;
const BOTTOM_MARGIN = 5;

const PICTURE_OPTIONS = {
    // The copied page would otherwise get the browser's default margin.
    style: { margin: '0' },
    features: { restoreScrollPosition: true },
    // Invisible elements are left out, since copying one takes milliseconds.
    filter: (node: Node) => !(node instanceof HTMLElement) || getComputedStyle(node).display !== 'none',
};

function drawStamp(canvas: HTMLCanvasElement, stamp: string): void {
    const context = canvas.getContext('2d');
    if (!context) return;
    context.font = 'bold 16px Arial';
    context.fillStyle = 'white';
    context.fillText(stamp, SIDE_MARGIN, canvas.height - BOTTOM_MARGIN);
    context.strokeStyle = 'black';
    context.strokeText(stamp, SIDE_MARGIN, canvas.height - BOTTOM_MARGIN);
}

function drawLogo(canvas: HTMLCanvasElement, logo: HTMLCanvasElement): void {
    const x = canvas.width - logo.width - SIDE_MARGIN;
    const y = canvas.height - logo.height - BOTTOM_MARGIN;
    canvas.getContext('2d')?.drawImage(logo, x, y);
}

/** Pictures of the page as the player sees it, offered for download in the chat. */
export class ScreenCapture {
    /** Makes Alt+P take a picture. Returns a function that ends this. */
    static init(): () => void {
        const onKeyDown = (event: KeyboardEvent) => {
            if (event.keyCode !== KeyState.P || !KeyState.ALT) return;
            event.preventDefault();
            event.stopImmediatePropagation();
            ScreenCapture.take().catch((error) => console.error('[ScreenCapture] No picture was taken', error));
        };
        return listen(window, 'keydown', onKeyDown, { capture: true });
    }

    /** Takes a picture. Does nothing until there is a chat, which offers the download. */
    static async take(): Promise<void> {
        if (!ChatBox.ui) return;
        ScreenCapture.process(await domToCanvas(document.body, PICTURE_OPTIONS));
    }

    /** Draws the time and the game's logo on a picture, and offers it for download. */
    static process(canvas: HTMLCanvasElement): void {
        const stamp = formatTimeStamp(new Date());
        drawStamp(canvas, stamp);
        const display = () => ScreenCapture.display(canvas, stamp);
        Client.loadFile<ImageSource>(
            LOGO,
            (content) => {
                ImageLoader.load(content, function (isLoaded) {
                    if (isLoaded) drawLogo(canvas, this);
                    display();
                });
            },
            display,
        );
    }

    /** Offers the picture as a PNG file. The chat releases its address when it drops the line. */
    static display(canvas: HTMLCanvasElement, stamp: string): void {
        canvas.toBlob((file) => {
            if (!file) {
                console.error('[ScreenCapture] The picture cannot be offered');
                return;
            }
            const link = document.createElement('a');
            link.href = URL.createObjectURL(file);
            link.download = `ScreenShot (${stamp}).png`;
            link.target = '_blank';
            link.style.color = '#F88';
            link.textContent = 'clicking here';
            const line = `Screenshot ${stamp} can be saved by ${link.outerHTML}.`;
            ChatBox.addText(line, ChatBox.TYPE.PUBLIC, ChatBox.FILTER.PUBLIC_LOG, null, true);
        }, 'image/png');
    }
}
