import type { ReadonlyMat4 } from 'gl-matrix';
import { clock } from '../../core/clock';
import { WalkGrid } from '../../renderer/map/grid/WalkGrid';
import { GroundRenderer } from '../../renderer/map/ground/GroundRenderer';
import { SpriteRenderer } from '../../renderer/sprites/SpriteRenderer';
import type { Entity } from '../Entity';
import { ObjectTypes } from '../entityTypes';
import { GR2ModelRenderer } from '../gr2/GR2ModelRenderer';
import { drawPersonFiles } from './drawPersonFiles';
import { EntityComposite } from './EntityComposite';
import { graphicsSettings } from './graphicsSettings';
import { isSpritePolishTarget } from './isSpritePolishTarget';
import { emptyBounds, placeEntity } from './placeEntity';
import { ViewFilePainter } from './ViewFilePainter';

const SHADOW_LIFT = 0.05;
/**
 * How far shadows are moved towards the camera. They stand upright like every sprite, and the ground would otherwise
 * cut off their lower edge.
 */
const SHADOW_DEPTH = 2;
const SPRITE_LIFT = 0.2;
const WARP_JOB = 45;

// Sprites with a higher value are drawn nearer to the camera.
const SHADOW_Z_INDEX = -1;
const BODY_Z_INDEX = 150;
/** A falcon is drawn above everything else at its place. */
const FALCON_Z_INDEX = 1000;

/** The phone's performance mode draws NPCs without shadows and attachments. */
const isSimplified = ({ objecttype }: Entity) =>
    graphicsSettings.mobilePerformanceMode === true &&
    (objecttype === ObjectTypes.TYPE_NPC || objecttype === ObjectTypes.TYPE_NPC2);

function hasShadow(entity: Entity): boolean {
    const { action, ACTION, hideShadow, job } = entity;
    return !isSimplified(entity) && action !== ACTION.DIE && action !== ACTION.SIT && job !== WARP_JOB && !hideShadow;
}

/** Draws an entity and places what hovers over it. */
export class EntityRender {
    /** Set by effects: whether the entity has a halo, and the style of its motion trail (0 for none). */
    hasHalo = false;
    trailStyle = 0;
    private areOverlaysHidden = false;
    private readonly entity: Entity;
    private readonly painter: ViewFilePainter;

    constructor(entity: Entity) {
        this.entity = entity;
        this.painter = new ViewFilePainter(entity);
    }

    /** Moves the entity on and draws it into the scene; once a frame, unless it is culled. */
    render(modelView: ReadonlyMat4, projection: ReadonlyMat4): void {
        const { entity } = this;
        this.updateModel();
        entity.animations.process();
        entity.walkProcess();
        entity.entitiesWalkProcess();
        emptyBounds(entity.boundingRect);
        if (entity.effectColor[3] > 0) {
            this.renderEntity();
            if (!isSimplified(entity)) entity.attachments.render(clock.now());
        }
        placeEntity(entity, modelView, projection);
    }

    /** Draws the entity's files as they are now, into the scene or into a window's canvas. */
    renderEntity(): void {
        const { entity, painter } = this;
        const { animation, position } = entity;
        if (entity.hideEntity) return;
        SpriteRenderer.shadow = GroundRenderer.getShadowFactor(position[0], position[1]);
        if (animation.save && animation.delay < clock.now()) entity.setAction(animation.save);
        if (entity.gr2) return;

        painter.begin(this.hasHalo, this.trailStyle);
        if (hasShadow(entity)) this.drawShadow();
        SpriteRenderer.zIndex = 1;
        SpriteRenderer.position.set(position);
        if (!isSimplified(entity)) entity.attachments.renderBefore(clock.now());
        SpriteRenderer.position.set(position);
        SpriteRenderer.position[2] += SPRITE_LIFT;
        this.drawBody();
        SpriteRenderer.zIndex = 1;
    }

    /** Hides or shows the entity's name, bars and signs. They would give away a hidden entity. */
    hideOverlays(areHidden: boolean): void {
        if (this.areOverlaysHidden === areHidden) return;
        this.areOverlaysHidden = areHidden;
        const { life, emblem, display, dialog, cast, room } = this.entity;
        for (const { overlay } of [life, emblem, display, dialog, cast]) overlay.setHidden(areHidden);
        room.setHidden(areHidden);
    }

    /** Creates, changes or removes the 3D model in place of the body, as the entity's look asks for it. */
    private updateModel(): void {
        const { entity } = this;
        const isMissing = entity.gr2 !== null && GR2ModelRenderer.isMissing(entity.gr2);
        if (entity.gr2Model && (isMissing || entity.gr2Model.path !== entity.gr2)) {
            GR2ModelRenderer.detach(entity.gr2Model);
        }
        // A sprite then takes the place of the missing model.
        if (isMissing) entity.view.reload();
        else if (entity.gr2 !== null && !entity.gr2Model) entity.gr2Model = GR2ModelRenderer.attach(entity);
    }

    private drawShadow(): void {
        const { files, position } = this.entity;
        SpriteRenderer.zIndex = SHADOW_Z_INDEX;
        SpriteRenderer.depth = SHADOW_DEPTH * files.shadow.size;
        SpriteRenderer.position[0] = position[0];
        SpriteRenderer.position[1] = position[1];
        SpriteRenderer.position[2] = WalkGrid.getCellHeight(position[0], position[1]) + SHADOW_LIFT;
        this.painter.drawShadow(files.shadow, 'shadow');
        SpriteRenderer.depth = 0;
    }

    private drawBody(): void {
        switch (this.entity.objecttype) {
            case ObjectTypes.TYPE_PC:
            case ObjectTypes.TYPE_MERC:
                SpriteRenderer.zIndex = BODY_Z_INDEX;
                SpriteRenderer.runWithDepth(true, true, false, this.drawPerson);
                break;
            case ObjectTypes.TYPE_HOM:
            case ObjectTypes.TYPE_FALCON:
                SpriteRenderer.zIndex =
                    this.entity.objecttype === ObjectTypes.TYPE_FALCON ? FALCON_Z_INDEX : BODY_Z_INDEX;
                SpriteRenderer.runWithDepth(true, true, false, this.drawBodyFile);
                break;
            case ObjectTypes.TYPE_MOB:
            case ObjectTypes.TYPE_NPC:
            case ObjectTypes.TYPE_NPC2:
                SpriteRenderer.zIndex = BODY_Z_INDEX;
                SpriteRenderer.ignoreDepthMinCap = true;
                SpriteRenderer.runWithDepth(true, true, false, this.drawCreature);
                SpriteRenderer.ignoreDepthMinCap = false;
                break;
            default:
                SpriteRenderer.zIndex = BODY_Z_INDEX;
                SpriteRenderer.runWithDepth(true, false, false, this.drawBodyFile);
        }
    }

    private readonly drawBodyFile = (): void => this.painter.draw(this.entity.files.body, 'body', true);

    private readonly drawCreature = (): void => {
        if (isSpritePolishTarget(this.entity)) this.compose(this.drawBodyFile);
        else this.drawBodyFile();
    };

    private readonly drawPerson = (): void => {
        // A fading entity changes its colour in every frame, so a composite would have to be painted again each time.
        if (this.entity.remove_tick) this.drawAllFiles();
        else this.compose(this.drawAllFiles);
    };

    private readonly drawAllFiles = (): void => drawPersonFiles(this.entity, this.painter);

    private compose(drawFiles: () => void): void {
        EntityComposite.begin(this.entity);
        try {
            drawFiles();
        } finally {
            EntityComposite.end();
        }
    }
}
