/*
 * Keeps snapshots of the sprite files that an entity has drawn, and draws them again behind it
 * with falling opacity. `MotionTrail.draw` finds the trail for the kind of file, adds a snapshot
 * if one is due, and hands the list to `drawSnapshots` through fields. Drawing borrows the
 * entity's `effectColor` and the position and `zIndex` of `SpriteRenderer`, and puts them back
 * afterwards. Snapshots that are no longer needed go into a pool shared by all trails.
 */
import { clock } from '../../core/clock';
import type { ActLayer } from '../../Loaders/sprites/ACT';
import type { CompiledSprite } from '../../Loaders/sprites/SPR';
import { SpriteRenderer } from '../../renderer/sprites/SpriteRenderer';
import type { Entity } from '../Entity';
import type { LayerKind } from '../entityTypes';
import { drawSpriteLayer, type PaletteSource } from './drawSpriteLayer';
import { graphicsSettings } from './graphicsSettings';

/**
 * ORDINARY keeps the entity's tint, while the others are drawn in white. ECHO and SINGLE last
 * longer, SINGLE holds one snapshot until `clear`, and ATTACK also takes snapshots during attacks
 * and skills.
 */
export const TrailStyles = { ORDINARY: 1, ECHO: 3, SINGLE: 4, ATTACK: 5 } as const;

const FAST_INTERVAL_MS = 30;
const INTERVAL_MS = 80;
const SLOW_INTERVAL_MS = 560;
const LIFETIME_MS = 400;
const LONG_LIFETIME_MS = 800;
/**
 * With fast movement, this limit ends a snapshot before its lifetime does: after 5 × 30 = 150 ms,
 * its opacity is still 0.4 × (1 - 150 / 400) = 0.25.
 */
const MAX_SNAPSHOTS = 5;
const MAX_SPARE_SNAPSHOTS = 64;
const ALPHA = 0.4;
/**
 * Reached after 7/8 of the lifetime, at 350 of 400 ms or 700 of 800 ms.
 */
const MIN_ALPHA = 0.05;
/** Distance of the trail behind the entity, away from the camera. */
const Z_DISTANCE = 10;

/** A sprite file as it was drawn at one moment. */
interface DrawnFile {
    layers: readonly ActLayer[];
    sprite: CompiledSprite | null;
    source: PaletteSource | null;
    scale: number;
    readonly offset: Int32Array;
}

export const createDrawnFile = (): DrawnFile => ({
    layers: [],
    sprite: null,
    source: null,
    scale: 1,
    offset: new Int32Array(2),
});

interface Snapshot {
    readonly file: DrawnFile;
    readonly position: Float32Array;
    tick: number;
}

interface FileTrail {
    /** The snapshots of each file, newest first. */
    readonly snapshots: Snapshot[];
    /**
     * Starts at 0, so the interval has already passed when a trail is new.
     */
    lastTick: number;
}

/** Unused snapshots, shared by all entities. */
const spares: Snapshot[] = [];

/**
 * Layers, sprite and source are shared with the caller, so a layer list must be replaced rather
 * than altered, or older snapshots would change too. The offset and position are copied by value.
 */
function takeSnapshot(file: DrawnFile, tick: number): Snapshot {
    const snapshot = spares.pop() ?? { file: createDrawnFile(), position: new Float32Array(3), tick };
    const copy = snapshot.file;
    copy.layers = file.layers;
    copy.sprite = file.sprite;
    copy.source = file.source;
    copy.scale = file.scale;
    copy.offset.set(file.offset);
    // The position comes from the renderer, which must therefore already be set up for this
    // entity.
    snapshot.position.set(SpriteRenderer.position);
    snapshot.tick = tick;
    return snapshot;
}

/**
 * The caller must have given up the snapshot, since the next `takeSnapshot` may overwrite it.
 * References are cleared so that the pool keeps no sprites alive; beyond its limit, snapshots are
 * left to the garbage collector.
 */
function release(snapshot: Snapshot | undefined): void {
    if (!snapshot || spares.length >= MAX_SPARE_SNAPSHOTS) return;
    snapshot.file.layers = [];
    snapshot.file.sprite = snapshot.file.source = null;
    spares.push(snapshot);
}

function isSnapshotDue(entity: Entity, trail: FileTrail, style: number, now: number): boolean {
    const { action, ACTION, walk } = entity;
    const isFast = walk.leavesTrail || walk.isFastMoving;
    const isSlowStyle = style === TrailStyles.ECHO || style === TrailStyles.ATTACK;
    // Fast movement takes precedence over the long interval of the slow styles.
    const intervalMs = isFast ? FAST_INTERVAL_MS : isSlowStyle ? SLOW_INTERVAL_MS : INTERVAL_MS;
    if (style === TrailStyles.SINGLE) return trail.snapshots.length === 0;
    if (now - trail.lastTick < intervalMs) return false;
    if (style !== TrailStyles.ATTACK) return isFast || action === ACTION.WALK;
    const { ATTACK, ATTACK1, ATTACK2, ATTACK3, SKILL } = ACTION;
    const isActing =
        action === ATTACK || action === ATTACK1 || action === ATTACK2 || action === ATTACK3 || action === SKILL;
    return isFast || isActing;
}

/** The fading afterimages that an entity leaves behind, for each kind of its files. */
export class MotionTrail {
    private readonly entity: Entity;
    private readonly trails = new Map<LayerKind, FileTrail>();
    private readonly position = new Float32Array(3);
    private readonly color = new Float32Array(4);
    // Arguments of `drawSnapshots`, kept as fields so that no frame allocates them.
    private snapshots: readonly Snapshot[] = [];
    private style: number = TrailStyles.ORDINARY;
    private now = 0;

    constructor(entity: Entity) {
        this.entity = entity;
    }

    /**
     * This also forgets `lastTick`, so the next trail begins with a fresh snapshot at once.
     */
    clear(): void {
        if (this.trails.size === 0) return;
        for (const { snapshots } of this.trails.values()) snapshots.forEach(release);
        this.trails.clear();
    }

    /** Stores the file's present state, and draws its earlier ones. */
    draw(file: DrawnFile, kind: LayerKind, style: number): void {
        const now = clock.now();
        let trail = this.trails.get(kind);
        if (!trail) {
            trail = { snapshots: [], lastTick: 0 };
            this.trails.set(kind, trail);
        }
        if (isSnapshotDue(this.entity, trail, style, now)) {
            const most = graphicsSettings.performanceMode ? Math.floor(MAX_SNAPSHOTS / 2) : MAX_SNAPSHOTS;
            trail.snapshots.unshift(takeSnapshot(file, now));
            trail.lastTick = now;
            // A loop, because switching on performance mode lowers the limit from 5 to 2 while
            // more may be stored.
            while (trail.snapshots.length > most) release(trail.snapshots.pop());
        }
        this.snapshots = trail.snapshots;
        this.style = style;
        this.now = now;
        SpriteRenderer.runWithDepth(true, false, false, this.drawSnapshots);
    }

    private readonly drawSnapshots = (): void => {
        const { snapshots, style, now } = this;
        const { effectColor } = this.entity;
        const { zIndex } = SpriteRenderer;
        // `effectColor` is changed in place below, so the entity would keep the trail's colour
        // without this copy.
        this.color.set(effectColor);
        this.position.set(SpriteRenderer.position);
        if (style !== TrailStyles.ORDINARY) effectColor.fill(1);
        const isLong = style === TrailStyles.ECHO || style === TrailStyles.SINGLE;
        const lifetimeMs = isLong ? LONG_LIFETIME_MS : LIFETIME_MS;
        for (let i = 0; i < snapshots.length; i++) {
            const share = (now - snapshots[i].tick) / lifetimeMs;
            const alpha = Math.max(0, ALPHA * (1 - share));
            // ECHO is doubled only after this test, so it disappears at an opacity of about 0.1.
            // SINGLE is exempt and fades down to 0.
            if (alpha <= MIN_ALPHA && style !== TrailStyles.SINGLE) continue;
            effectColor[3] = style === TrailStyles.ECHO ? alpha * 2 : alpha;
            // Older snapshots lie farther back: from a `zIndex` of 150, the newest gets 140 and
            // the next 139.
            SpriteRenderer.zIndex = zIndex - Z_DISTANCE - i;
            this.drawSnapshot(snapshots[i]);
        }
        effectColor.set(this.color);
        SpriteRenderer.position.set(this.position);
        SpriteRenderer.zIndex = zIndex;
    };

    private drawSnapshot({ file, position }: Snapshot): void {
        const { layers, sprite, source, scale, offset } = file;
        // A file may have been recorded without its sprite or palette source, and then leaves no
        // image.
        if (!sprite || !source) return;
        SpriteRenderer.position.set(position);
        for (const layer of layers) drawSpriteLayer(this.entity, layer, sprite, source, scale, offset);
    }
}
