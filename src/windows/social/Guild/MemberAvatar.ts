import { clampTo } from '../../../ui/kit/clampTo';
import { Figure } from '../../kit/Figure';
import type { GuildMember } from './GuildRoster';

const SIDE_PX = 30;
const WORK_SIDE_PX = 96;
const GROUND = { x: 48, y: 65.5 };
const CUTS = { min: 0, max: WORK_SIDE_PX - SIDE_PX };
const FAINT_ALPHA = 8;

/** Shared by all avatars. */
let work: CanvasRenderingContext2D | null | undefined;

const createCanvas = (side: number) => Object.assign(document.createElement('canvas'), { width: side, height: side });

function opaqueBounds(context: CanvasRenderingContext2D, size: number) {
    const { data } = context.getImageData(0, 0, size, size);
    const box = { top: size, bottom: -1, left: size, right: -1 };
    for (let pixel = 0; pixel < size * size; pixel++) {
        if (data[pixel * 4 + 3] <= FAINT_ALPHA) continue;
        box.bottom = Math.floor(pixel / size);
        box.top = Math.min(box.top, box.bottom);
        box.left = Math.min(box.left, pixel % size);
        box.right = Math.max(box.right, pixel % size);
    }
    return box.bottom < 0 ? undefined : box;
}

/** The head of a member's figure, beside the name. */
export class MemberAvatar {
    readonly canvas = createCanvas(SIDE_PX);
    private readonly figure = new Figure();

    /** Blank for somebody who is offline. */
    paint({ CurrentState, Sex, Job, HeadType, HeadPalette }: GuildMember): void {
        const context = this.canvas.getContext('2d');
        context?.clearRect(0, 0, SIDE_PX, SIDE_PX);
        work ??= createCanvas(WORK_SIDE_PX).getContext('2d', { willReadFrequently: true });
        if (!context || !work || !CurrentState) return;
        this.figure.setLook({ sex: Sex, job: Job, head: HeadType, headpalette: HeadPalette });
        this.figure.draw(work.canvas, GROUND.x, GROUND.y);
        const box = opaqueBounds(work, WORK_SIDE_PX);
        if (!box) return;
        const centerCut = (from: number, to: number) => Math.round((from + to + 1 - SIDE_PX) / 2);
        const x = clampTo(centerCut(box.left, box.right), CUTS);
        const y = clampTo(Math.min(box.top, centerCut(box.top, box.bottom)), CUTS);
        context.drawImage(work.canvas, x, y, SIDE_PX, SIDE_PX, 0, 0, SIDE_PX, SIDE_PX);
    }
}
