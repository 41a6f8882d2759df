/*
 * Paints a member's head into a small canvas: the entity is drawn on a larger work canvas, its
 * visible pixels are measured, and a square around them is copied. The work canvas is shared, so
 * drawing, measuring and copying have to stay in one synchronous run. Each avatar keeps its own
 * entity until the member's look changes.
 */
import { Entity } from '../../../entities/Entity';
import type { GuildMember } from '../../../player/company/GuildRoster';
import { clampTo } from '../../../ui/kit/clampTo';
import { drawEntityStanding } from '../../kit/Figure';

const SIDE_PX = 30;
const WORK_SIDE_PX = 96;
/** The ground point that puts a head without a body into the middle of the work canvas. */
const GROUND = { x: 48, y: 65.5 };
const CUTS = { min: 0, max: WORK_SIDE_PX - SIDE_PX };
const FAINT_ALPHA = 8;

/** The work canvas, which all avatars share. */
let work: CanvasRenderingContext2D | null | undefined;

const createCanvas = (side: number) => Object.assign(document.createElement('canvas'), { width: side, height: side });

/**
 * Returns inclusive edges, or undefined if no pixel is above the faint alpha. Pixels are read row
 * by row, so the last visible one sets the bottom. With a size of 96, pixel 200 is row 2, column
 * 8.
 */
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

function createHead({ Sex, Job, HeadType, HeadPalette }: GuildMember): Entity {
    const entity = new Entity();
    entity.set({ objecttype: Entity.TYPE_PC, hideShadow: true });
    entity.view.setClassOnly(Job, Sex);
    entity.head = HeadType;
    entity.headpalette = HeadPalette;
    return entity;
}

/** A member's head, beside the name. */
export class MemberAvatar {
    readonly canvas = createCanvas(SIDE_PX);
    private head: { readonly look: string; readonly entity: Entity } | undefined;

    /** Paints the member's head. For a member who is offline, the canvas stays empty. */
    paint(member: GuildMember): void {
        const { CurrentState, Sex, Job, HeadType, HeadPalette } = member;
        const context = this.canvas.getContext('2d');
        context?.clearRect(0, 0, SIDE_PX, SIDE_PX);
        work ??= createCanvas(WORK_SIDE_PX).getContext('2d', { willReadFrequently: true });
        if (!context || !work || !CurrentState) return;
        const look = [Sex, Job, HeadType, HeadPalette].join();
        // A new entity is built only when one of the four values differs, so repeated paints reuse
        // the loaded one.
        if (this.head?.look !== look) this.head = { look, entity: createHead(member) };
        drawEntityStanding(this.head.entity, work.canvas, GROUND.x, GROUND.y);
        const box = opaqueBounds(work, WORK_SIDE_PX);
        if (!box) return;
        // The edges are inclusive, hence the 1. Edges 40 and 55 give (40 + 55 + 1 - 30) / 2 = 33,
        // which leaves 7 pixels free on both sides.
        const centerCut = (from: number, to: number) => Math.round((from + to + 1 - SIDE_PX) / 2);
        const x = clampTo(centerCut(box.left, box.right), CUTS);
        // A head taller than the cut loses its lower part, not its top: edges 20 and 59 would
        // center at 25, but the cut starts at 20.
        const y = clampTo(Math.min(box.top, centerCut(box.top, box.bottom)), CUTS);
        context.drawImage(work.canvas, x, y, SIDE_PX, SIDE_PX, 0, 0, SIDE_PX, SIDE_PX);
    }
}
