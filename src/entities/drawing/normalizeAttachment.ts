/*
 * Completes attachment records in preparation for drawing. The defaults and file paths are written
 * back onto the caller's own object, so everyone who holds that record sees the completed values.
 * An attachment whose start is missing or 0 begins at the tick that getFrameTick returns.
 */
import { clock } from '../../core/clock';
import { EFFECTS } from '../../db/lookups/archiveNames';
import { Renderer } from '../../renderer/frame/Renderer';
import type { StrAnimation } from '../EntityLinks';
import type { AttachmentRecord } from './EntityAttachments';

/** An attachment whose missing values have been filled in. */
export interface Attachment extends AttachmentRecord {
    startTick: number;
    /**
     * An opacity of 0 is kept, but NaN and anything that is not a number become 1.
     */
    opacity: number;
    frame: number;
    /**
     * Also true when the caller gave no frame, even if it passed false.
     */
    direction: boolean;
    depth: number;
    head: boolean;
    /** The offset in sprite pixels. */
    position: Int16Array | false;
    repeat: boolean;
    duration: number;
    stopAtEnd: boolean;
    /**
     * A delay of 0 becomes false.
     */
    delay: number | false;
    renderBefore: boolean;
    isStr?: boolean;
    strEffect?: StrAnimation;
}

/** The tick of the current frame. Before the first frame, it is the current time. */
export const getFrameTick = (): number => Renderer.tick || clock.now();

/** Completes the caller's record in place. */
export function normalizeAttachment(record: AttachmentRecord): Attachment {
    const { xOffset = 0, yOffset = 0, file, opacity, frame } = record;
    // A completeFile wins and is used as it stands, while file is looked up under EFFECTS. Without
    // either, spr and act stay as they were given.
    const path = record.completeFile || (file && `${EFFECTS}/${file}`);
    return Object.assign(record, {
        startTick: record.startTick || getFrameTick(),
        opacity: typeof opacity === 'number' && !Number.isNaN(opacity) ? opacity : 1,
        frame: frame ?? 0,
        direction: record.direction === true || frame === undefined,
        depth: record.depth ?? 0,
        head: record.head ?? false,
        position: (xOffset !== 0 || yOffset !== 0) && Int16Array.of(xOffset, yOffset),
        repeat: record.repeat ?? false,
        duration: record.duration ?? 0,
        stopAtEnd: record.stopAtEnd ?? false,
        delay: record.delay || (false as const),
        renderBefore: record.renderBefore ?? false,
        spr: path ? `${path}.spr` : record.spr,
        act: path ? `${path}.act` : record.act,
    });
}
