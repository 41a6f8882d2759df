import type { ReadonlyMat4 } from 'gl-matrix';
import type { SpriteSheet } from '../core/images/createGifSheet';
import type { ActLayer } from '../Loaders/sprites/ACT';
import type { CompiledSprite } from '../Loaders/sprites/SPR';
import { applyEntityRecord, type EntityRecord } from './applyEntityRecord';
import { EntityControl } from './control/EntityControl';
import { PickingPriority } from './control/PickingPriority';
import { drawSpriteLayer, type PaletteSource } from './drawing/drawSpriteLayer';
import { EntityAttachments } from './drawing/EntityAttachments';
import { EntityRender } from './drawing/EntityRender';
import { EntityFields } from './EntityFields';
import { EntityManager } from './EntityManager';
import {
    type ActionRecord,
    type EntityViewFiles,
    type JobId,
    type LayerKind,
    ObjectTypes,
    VanishReasons,
} from './entityTypes';
import { EntityAura } from './look/EntityAura';
import { EntityDropEffect } from './look/EntityDropEffect';
import { EntityEmblem } from './look/EntityEmblem';
import { EntityHatEffects } from './look/EntityHatEffects';
import { EntityState } from './look/EntityState';
import { EntityView } from './look/EntityView';
import { EntityAnimations } from './motion/EntityAnimations';
import { EntityPose } from './motion/EntityPose';
import { EntitySound } from './motion/EntitySound';
import { EntityWalk } from './motion/EntityWalk';
import { initEntityAction } from './motion/initEntityAction';
import { turnEntity } from './motion/turnEntity';
import { EntityCast } from './overlays/EntityCast';
import { EntityDialog } from './overlays/EntityDialog';
import { EntityDisplay } from './overlays/EntityDisplay';
import { EntityLife } from './overlays/EntityLife';
import { EntityRoomSign } from './overlays/EntityRoomSign';
import { removeEntity } from './removeEntity';

/** Everything that stands on a map: players, monsters, NPCs, items, warps, skill units, companions, effect holders. */
export class Entity extends EntityFields {
    static readonly TYPE_WUG = ObjectTypes.TYPE_WUG;
    static readonly TYPE_FALCON = ObjectTypes.TYPE_FALCON;
    static readonly TYPE_EFFECT = ObjectTypes.TYPE_EFFECT;
    static readonly TYPE_UNKNOWN = ObjectTypes.TYPE_UNKNOWN;
    static readonly TYPE_UNIT = ObjectTypes.TYPE_UNIT;
    static readonly TYPE_TRAP = ObjectTypes.TYPE_TRAP;
    static readonly TYPE_WARP = ObjectTypes.TYPE_WARP;
    static readonly TYPE_PC = ObjectTypes.TYPE_PC;
    static readonly TYPE_DISGUISED = ObjectTypes.TYPE_DISGUISED;
    static readonly TYPE_ITEM = ObjectTypes.TYPE_ITEM;
    static readonly TYPE_SKILL = ObjectTypes.TYPE_SKILL;
    static readonly TYPE_CHAT = ObjectTypes.TYPE_CHAT;
    static readonly TYPE_MOB = ObjectTypes.TYPE_MOB;
    static readonly TYPE_NPC = ObjectTypes.TYPE_NPC;
    static readonly TYPE_PET = ObjectTypes.TYPE_PET;
    static readonly TYPE_HOM = ObjectTypes.TYPE_HOM;
    static readonly TYPE_MERC = ObjectTypes.TYPE_MERC;
    static readonly TYPE_ELEM = ObjectTypes.TYPE_ELEM;
    static readonly TYPE_ITEM2 = ObjectTypes.TYPE_ITEM2;
    static readonly TYPE_NPC2 = ObjectTypes.TYPE_NPC2;
    static readonly TYPE_NPC_ABR = ObjectTypes.TYPE_NPC_ABR;
    static readonly TYPE_NPC_BIONIC = ObjectTypes.TYPE_NPC_BIONIC;
    static readonly VT = VanishReasons;
    static readonly PickingPriority = PickingPriority;

    static get Manager(): typeof EntityManager {
        return EntityManager;
    }

    /** Class, sex, hair and equipment, and the files that show them. */
    readonly view: EntityView;
    /** The states and statuses that the entity is in, and the colours that they give it. */
    readonly state: EntityState;
    /** The action that the entity plays. */
    readonly pose: EntityPose;
    /** The entity's walk from cell to cell. */
    readonly walk: EntityWalk;
    /** Draws the entity's sprites or 3D model. */
    readonly drawing: EntityRender;
    /** Handles the pointer over the entity. */
    private readonly control: EntityControl;

    // The parts that are shown above or below the entity on the screen.
    readonly cast: EntityCast;
    readonly life: EntityLife;
    readonly display: EntityDisplay;
    readonly dialog: EntityDialog;
    readonly room: EntityRoomSign;
    readonly emblem: EntityEmblem;

    // Effects and sounds that belong to the entity.
    readonly attachments: EntityAttachments;
    readonly animations: EntityAnimations;
    readonly aura: EntityAura;
    readonly dropEffect: EntityDropEffect;
    readonly hatEffects: EntityHatEffects;
    readonly sound: EntitySound;

    // The files and the colour are fields of the entity itself, because every sprite reads them in every frame.
    readonly files: EntityViewFiles;
    readonly effectColor: Float32Array;

    constructor(record?: EntityRecord) {
        super();
        this.control = new EntityControl(this);
        this.view = new EntityView(this);
        this.files = this.view.files;
        initEntityAction(this);
        this.cast = new EntityCast();
        this.life = new EntityLife(this);
        this.display = new EntityDisplay();
        this.dialog = new EntityDialog();
        this.sound = new EntitySound(this);
        this.pose = new EntityPose(this);
        this.walk = new EntityWalk(this);
        this.drawing = new EntityRender(this);
        this.room = new EntityRoomSign(this);
        this.state = new EntityState(this);
        this.effectColor = this.state.effectColor;
        this.attachments = new EntityAttachments(this);
        this.animations = new EntityAnimations();
        this.aura = new EntityAura(this);
        this.dropEffect = new EntityDropEffect(this);
        this.emblem = new EntityEmblem(this);
        this.hatEffects = new EntityHatEffects();
        if (record) {
            this.clean();
            this.set(record);
        }
    }

    /** Updates the entity from a packet or another record. Unknown keys are ignored. */
    set(record: EntityRecord): void {
        applyEntityRecord(this, record);
    }

    /** Clears the entity's parts and identity. A registered entity must be removed from the manager before. */
    clean(): void {
        this.life.clean();
        this.emblem.clean();
        this.display.clean();
        this.dialog.clean();
        this.cast.clean();
        this.pose.end('cast');
        this.room.clean();
        this.attachments.remove('lockon');
        this.animations.free();
        this.state.endFlash();
        this.drawing.hasHalo = false;
        this.aura.free();
        this.dropEffect.free();
        this.hatEffects.clean();
        this.remove_tick = 0;
        this.remove_delay = 0;
        this.falcon = null;
        this.wug = null;
        this.GID = -1;
    }

    /** Begins the removal for one of the reasons in `VT`; the manager drops the entity later. */
    remove(reason?: number): void {
        removeEntity(this, reason);
    }

    /** Turns toward a cell: by one direction with the head alone, farther with the body. */
    lookTo(x: number, y: number): void {
        turnEntity(this, x, y);
    }

    setEntityGuildEmblem(image: CanvasImageSource | null, animation?: SpriteSheet | null): void {
        this.emblem.emblem = image;
        this.emblem.update();
        this.display.setEmblem(image, animation);
        this.display.refresh(this);
    }

    get level(): number {
        return this.clevel;
    }
    set level(level: number) {
        this.clevel = level;
    }

    onMouseOver(): void {
        this.control.onMouseOver();
    }
    onMouseOut(): void {
        this.control.onMouseOut();
    }
    onMouseDown(): boolean {
        return this.control.onMouseDown();
    }
    onMouseUp(): void {
        this.control.onMouseUp();
    }
    onFocus(): boolean {
        return this.control.onFocus();
    }
    onFocusEnd(): void {
        this.control.onFocusEnd();
    }
    onRoomEnter(): void {
        this.control.onRoomEnter();
    }
    onContextMenu(): false {
        return this.control.onContextMenu();
    }
    canAttackEntity(): boolean {
        return this.control.canAttackEntity();
    }

    /** Requests an action. `EntityPose` decides whether the entity plays it. */
    setAction(record: ActionRecord): void {
        this.pose.take(record);
    }
    isDead(): boolean {
        return this.pose.isFallen || this.action === this.ACTION.DIE;
    }

    /** The entity's own class, whatever it is shown as. */
    get _job(): JobId {
        return this.view.ownJob;
    }
    /** The class that is shown. */
    get job(): JobId {
        return this.view.job;
    }
    set job(job: JobId) {
        this.view.job = job;
    }
    get sex(): number {
        return this.view.sex;
    }
    set sex(sex: number) {
        this.view.sex = sex;
    }
    get body(): number {
        return this.view.body;
    }
    set body(style: number | undefined) {
        this.view.body = style;
    }
    get bodypalette(): number {
        return this.view.bodypalette;
    }
    set bodypalette(palette: number) {
        this.view.bodypalette = palette;
    }
    get head(): number {
        return this.view.head;
    }
    set head(hair: number) {
        this.view.head = hair;
    }
    get headpalette(): number {
        return this.view.headpalette;
    }
    set headpalette(palette: number) {
        this.view.headpalette = palette;
    }
    get weapon(): number {
        return this.view.getEquipment('weapon');
    }
    set weapon(view: number | undefined) {
        this.view.setEquipment('weapon', view);
    }
    get shield(): number {
        return this.view.getEquipment('shield');
    }
    set shield(view: number | undefined) {
        this.view.setEquipment('shield', view);
    }
    get accessory(): number {
        return this.view.getEquipment('accessory');
    }
    set accessory(view: number | undefined) {
        this.view.setEquipment('accessory', view);
    }
    get accessory2(): number {
        return this.view.getEquipment('accessory2');
    }
    set accessory2(view: number | undefined) {
        this.view.setEquipment('accessory2', view);
    }
    get accessory3(): number {
        return this.view.getEquipment('accessory3');
    }
    set accessory3(view: number | undefined) {
        this.view.setEquipment('accessory3', view);
    }
    get robe(): number {
        return this.view.getEquipment('robe');
    }
    set robe(view: number | undefined) {
        this.view.setEquipment('robe', view);
    }
    get monster_transform(): JobId | null {
        return this.view.getTransform('monster_transform');
    }
    set monster_transform(job: JobId | null) {
        this.view.setTransform('monster_transform', job);
    }
    get active_monster_transform(): JobId | null {
        return this.view.getTransform('active_monster_transform');
    }
    set active_monster_transform(job: JobId | null) {
        this.view.setTransform('active_monster_transform', job);
    }
    get job_transform(): JobId | null {
        return this.view.getTransform('job_transform');
    }
    set job_transform(job: JobId | null) {
        this.view.setTransform('job_transform', job);
    }

    walkTo(...walk: Parameters<EntityWalk['walkTo']>): void {
        this.walk.walkTo(...walk);
    }
    fastMoveTo(...move: Parameters<EntityWalk['fastMoveTo']>): boolean {
        return this.walk.fastMoveTo(...move);
    }
    walkToNonWalkableGround(...walk: Parameters<EntityWalk['walkToNonWalkableGround']>): void {
        this.walk.walkToNonWalkableGround(...walk);
    }
    walkProcess(): void {
        this.walk.walkProcess();
    }
    entitiesWalkProcess(): void {
        this.walk.entitiesWalkProcess();
    }
    resetRoute(keepDistance?: boolean): void {
        this.walk.resetRoute(keepDistance);
    }
    distance(a: Entity, b: Entity): number {
        return Math.hypot(a.position[0] - b.position[0], a.position[1] - b.position[1]);
    }

    render(modelView: ReadonlyMat4, projection: ReadonlyMat4): void {
        this.drawing.render(modelView, projection);
    }
    renderEntity(): void {
        this.drawing.renderEntity();
    }
    renderLayer(
        layer: ActLayer,
        sprite: CompiledSprite,
        palette: PaletteSource,
        size: number,
        offset: ArrayLike<number>,
        kind?: LayerKind,
        isAdditive?: boolean,
    ): void {
        drawSpriteLayer(this, layer, sprite, palette, size, offset, kind, isAdditive);
    }

    get bodyState(): number {
        return this.state.bodyState;
    }
    set bodyState(state: number) {
        this.state.bodyState = state;
    }
    get healthState(): number {
        return this.state.healthState;
    }
    set healthState(bits: number) {
        this.state.healthState = bits;
    }
    get effectState(): number {
        return this.state.effectState;
    }
    set effectState(bits: number) {
        this.state.effectState = bits;
    }
    get allRidingState(): boolean {
        return this.state.allRidingState;
    }
    set allRidingState(isRiding: boolean) {
        this.state.allRidingState = isRiding;
    }
    get virtue(): number {
        return this.state.virtue;
    }
    set virtue(bits: number) {
        this.state.virtue = bits;
    }
    isVisible(): boolean {
        return this.state.isVisible();
    }
    get isGuard(): boolean {
        return this.state.isGuard;
    }
    toggleOpt3(statusId: number, isOn: boolean): void {
        this.state.toggleOpt3(statusId, isOn);
    }
    getOpt3(statusId: number): boolean {
        return this.state.getOpt3(statusId);
    }
    recalculateBlendingColor(): void {
        this.state.recalculateBlendingColor();
    }
}
