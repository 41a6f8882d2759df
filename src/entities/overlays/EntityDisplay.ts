import type { ReadonlyMat4 } from 'gl-matrix';
import { clock } from '../../core/clock';
import type { SpriteSheet } from '../../core/images/createGifSheet';
import { MapPreferences } from '../../preferences/MapPreferences';
import type { Entity } from '../Entity';
import { ObjectTypes } from '../entityTypes';
import { drawLabelLine, getLabelDevice } from './drawLabelLine';
import { OverlayCanvas } from './OverlayCanvas';
import { findScreenPoint, screenPoint } from './screenPoint';

/** State of the request for an entity's name. */
const LoadStates = { NONE: 0, LOADING: 1, COMPLETE: 2 } as const;
const LabelStyles = { DEFAULT: 0, MOB: 1, NPC: 2, ITEM: 3, ADMIN: 4 } as const;

type LabelStyle = (typeof LabelStyles)[keyof typeof LabelStyles];

const STYLE_COLORS: Readonly<Record<LabelStyle, string>> = {
    [LabelStyles.DEFAULT]: 'white',
    [LabelStyles.MOB]: '#ffc6c6',
    [LabelStyles.NPC]: '#94bdf7',
    [LabelStyles.ITEM]: '#FFEF94',
    [LabelStyles.ADMIN]: '#ffff00',
};

// Sizes are in pixels of the page.
const FONT_SIZE = 12;
const PADDING = 5;
const EMBLEM_SIZE = 24;
const EMBLEM_SPACE = 26;
const TOP_GAP = 13;

const LINE_STEP = 1.2;
const FOOT_HEIGHT = -0.5;
const DEFAULT_FRAME_MS = 100;

/** The style of a name, which depends on the type of its entity: monsters and NPCs have their own colours. */
export function findTypeStyle(objecttype: number): LabelStyle {
    switch (objecttype) {
        case ObjectTypes.TYPE_MOB:
        case ObjectTypes.TYPE_NPC_ABR:
        case ObjectTypes.TYPE_NPC_BIONIC:
        case ObjectTypes.TYPE_DISGUISED:
            return LabelStyles.MOB;
        case ObjectTypes.TYPE_NPC:
        case ObjectTypes.TYPE_NPC2:
            return LabelStyles.NPC;
        default:
            return LabelStyles.DEFAULT;
    }
}

function findStyle({ objecttype, isAdmin }: Entity): LabelStyle {
    if (objecttype === ObjectTypes.TYPE_ITEM) return LabelStyles.ITEM;
    return objecttype === ObjectTypes.TYPE_PC && isAdmin ? LabelStyles.ADMIN : findTypeStyle(objecttype);
}

const getFramesPerRow = ({ framesPerRow, width, frameWidth }: SpriteSheet) =>
    framesPerRow || Math.max(1, Math.floor(width / frameWidth));

/**
 * Shows the next frame of an animated emblem when the current one is over. All labels of a guild show the same frame.
 */
function advance(sheet: SpriteSheet): void {
    const now = clock.now();
    const delayMs = sheet.frameDelays?.[sheet.currentFrame] || DEFAULT_FRAME_MS;
    if (now - sheet.lastFrameChange < delayMs) return;
    sheet.lastFrameChange = now;
    const frameCount = sheet.frameCount || getFramesPerRow(sheet) * Math.floor(sheet.height / sheet.frameHeight);
    sheet.currentFrame = (sheet.currentFrame + 1) % Math.max(1, frameCount);
}

/** The label with an entity's name, party, guild and emblem. */
export class EntityDisplay {
    readonly TYPE = LoadStates;
    readonly STYLE = LabelStyles;
    load: (typeof LoadStates)[keyof typeof LoadStates] = LoadStates.NONE;
    name = '';
    /** A text that is shown in place of the name. */
    fakename = '';
    party_name = '';
    guild_name = '';
    guild_rank = '';
    title_name = '';
    emblem: CanvasImageSource | null = null;
    gifEmblem: SpriteSheet | null = null;
    /** The emblem's top in the canvas. */
    emblemY = 0;
    display = false;
    readonly overlay = new OverlayCanvas('entity-display');
    readonly canvas = this.overlay.canvas;
    private hasEmblem = false;
    /** The frame of the animated emblem that the canvas shows. */
    private drawnFrame = 0;
    /** The style in which a hidden label will be drawn when it is shown; undefined when it needs no drawing. */
    private dueStyle: LabelStyle | undefined;

    setEmblem(image: CanvasImageSource | null, animation?: SpriteSheet | null): void {
        this.emblem = image;
        this.gifEmblem = animation ?? null;
    }

    /** Shows the label. */
    add(): void {
        this.display = true;
        if (this.dueStyle !== undefined) this.update(this.dueStyle);
    }

    remove(): void {
        this.display = false;
        this.overlay.remove();
    }

    clean(): void {
        this.remove();
    }

    /**
     * Draws the label now if it is visible, or else when it is shown. Most labels of a crowd are never shown, and
     * drawing one costs more than anything else when a unit appears.
     */
    updateWhenShown(style: LabelStyle): void {
        if (this.display) this.update(style);
        else this.dueStyle = style;
    }

    update(style: LabelStyle = LabelStyles.DEFAULT): void {
        this.dueStyle = undefined;
        const { canvas } = this;
        const { pixelRatio } = getLabelDevice();
        const isDecorated = style !== LabelStyles.ITEM;
        const [first, second] = this.composeLines(isDecorated);
        this.hasEmblem = isDecorated && this.emblem !== null;
        const fontSize = FONT_SIZE * pixelRatio;
        const font = `${MapPreferences.showname ? 'bold ' : ''}${fontSize}px Arial`;
        const left = ((this.hasEmblem ? EMBLEM_SPACE : 0) + PADDING) * pixelRatio;
        const top = PADDING * pixelRatio;
        const lineCount = second ? 2 : 1;

        const context = this.overlay.getContext();
        context.font = font;
        const textWidth = Math.max(context.measureText(first).width, context.measureText(second).width);
        canvas.width = textWidth + left + PADDING * pixelRatio;
        canvas.height = fontSize * 3 * lineCount + top;
        this.overlay.pixelRatio = pixelRatio;

        const emblemSize = EMBLEM_SIZE * pixelRatio;
        const emblemBox = Math.max((fontSize + 2 * pixelRatio) * lineCount + 6 * pixelRatio, emblemSize);
        this.emblemY = (emblemBox - emblemSize) / 2 + top - 4 * pixelRatio;
        if (this.hasEmblem) this.drawEmblem(0);

        // The new size has reset the font.
        context.font = font;
        if (!getLabelDevice().hasShadowText) context.translate(0.5, 0.5);
        drawLabelLine(context, first, left, top, STYLE_COLORS[style]);
        if (second) drawLabelLine(context, second, left, LINE_STEP * fontSize + top, STYLE_COLORS[style]);
    }

    /** Draws the label again, in the style of the entity's type. */
    refresh(entity: Entity): void {
        this.update(findStyle(entity));
    }

    render(clipMatrix: ReadonlyMat4): void {
        if (this.hasEmblem && this.gifEmblem) {
            advance(this.gifEmblem);
            const { currentFrame } = this.gifEmblem;
            if (currentFrame !== this.drawnFrame) this.drawEmblem(currentFrame);
        }
        findScreenPoint(clipMatrix, FOOT_HEIGHT);
        this.overlay.place(screenPoint.x - this.overlay.width / 2, screenPoint.y + TOP_GAP);
    }

    private composeLines(isDecorated: boolean): [first: string, second: string] {
        const [name] = (this.fakename || this.name).split('#');
        if (!isDecorated) return [name, ''];
        const { party_name, guild_name, guild_rank, title_name } = this;
        const { showname } = MapPreferences;
        const title = showname && title_name ? `[${title_name}] ` : '';
        const party = party_name ? ` (${party_name})` : '';
        const rank = guild_rank && showname ? ` [${guild_rank}]` : '';
        return [title + name + party, guild_name ? guild_name + rank : guild_rank];
    }

    /** Puts the still emblem, or a frame of the animated one, into its square. */
    private drawEmblem(frame: number): void {
        const { gifEmblem: sheet, emblem, emblemY } = this;
        const context = this.overlay.getContext();
        const size = EMBLEM_SIZE * getLabelDevice().pixelRatio;
        this.drawnFrame = frame;
        context.save();
        context.resetTransform();
        context.shadowColor = 'transparent';
        context.clearRect(0, emblemY, size, size);
        if (sheet) {
            const framesPerRow = getFramesPerRow(sheet);
            const { frameWidth, frameHeight } = sheet;
            const x = (frame % framesPerRow) * frameWidth;
            const y = Math.floor(frame / framesPerRow) * frameHeight;
            context.drawImage(sheet, x, y, frameWidth, frameHeight, 0, emblemY, size, size);
        } else if (emblem) {
            context.drawImage(emblem, 0, emblemY, size, size);
        }
        context.restore();
    }
}
