import { clock } from '../../core/clock';

const CROP_LIFE_MS = 250;

interface Crop {
    readonly x: number;
    readonly y: number;
    readonly width: number;
    readonly height: number;
    readonly time: number;
}

/** Finds the part of a picture that isn't transparent. Undefined when it is less than two pixels wide or high. */
function findCrop(source: HTMLCanvasElement): Crop | undefined {
    const { width, height } = source;
    const pixels = source.getContext('2d')?.getImageData(0, 0, width, height).data;
    if (!pixels) return undefined;
    let [left, top, right, bottom] = [width, height, -1, -1];
    for (let y = 0, alpha = 3; y < height; y++) {
        for (let x = 0; x < width; x++, alpha += 4) {
            if (pixels[alpha] === 0) continue;
            left = Math.min(left, x);
            right = Math.max(right, x);
            top = Math.min(top, y);
            bottom = y;
        }
    }
    if (right <= left || bottom <= top) return undefined;
    return { x: left, y: top, width: right - left + 1, height: bottom - top + 1, time: clock.now() };
}

/** Copies the figures that the select window paints into the lobby, without the empty space around them. */
export class SlotPictures {
    private readonly crops = new Map<HTMLCanvasElement, Crop>();

    /** Draws a figure onto the target, or only empties it when there is no source. */
    draw(source: HTMLCanvasElement | undefined, target: HTMLCanvasElement, margin: number): void {
        const context = target.getContext('2d');
        context?.clearRect(0, 0, target.width, target.height);
        const crop = source && this.getCrop(source);
        if (!context || !source || !crop) return;
        const scale = Math.min((target.width - 2 * margin) / crop.width, (target.height - 2 * margin) / crop.height);
        const width = crop.width * scale;
        const height = crop.height * scale;
        const left = (target.width - width) / 2;
        const top = (target.height - height) / 2;
        context.imageSmoothingEnabled = false;
        context.drawImage(source, crop.x, crop.y, crop.width, crop.height, left, top, width, height);
    }

    forget(): void {
        this.crops.clear();
    }

    private getCrop(source: HTMLCanvasElement): Crop | undefined {
        const known = this.crops.get(source);
        if (known && clock.now() - known.time <= CROP_LIFE_MS) return known;
        const crop = findCrop(source);
        if (crop) this.crops.set(source, crop);
        return crop;
    }
}
