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
    type ActionTable,
    type EntityViewFiles,
    type JobId,
    type LayerKind,
    ObjectTypes,
    type PoseCause,
    VanishReasons,
} from './entityTypes';
import { EntityAura } from './look/EntityAura';
import { EntityDropEffect } from './look/EntityDropEffect';
import { EntityEmblem } from './look/EntityEmblem';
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

    readonly cast: EntityCast;
    readonly life: EntityLife;
    readonly display: EntityDisplay;
    readonly dialog: EntityDialog;
    readonly sound: EntitySound;
    readonly room: EntityRoomSign;
    readonly attachments: EntityAttachments;
    readonly animations: EntityAnimations;
    readonly aura: EntityAura;
    readonly dropEffect: EntityDropEffect;
    readonly emblem: EntityEmblem;
    private readonly control: EntityControl;
    private readonly view: EntityView;
    private readonly pose: EntityPose;
    private readonly walking: EntityWalk;
    private readonly drawing: EntityRender;
    private readonly state: EntityState;

    constructor(record?: EntityRecord) {
        super();
        this.control = new EntityControl(this);
        initEntityAction(this);
        this.cast = new EntityCast();
        this.life = new EntityLife(this);
        this.display = new EntityDisplay();
        this.dialog = new EntityDialog();
        this.sound = new EntitySound(this);
        this.view = new EntityView(this);
        this.pose = new EntityPose(this);
        this.walking = new EntityWalk(this);
        this.drawing = new EntityRender(this);
        this.room = new EntityRoomSign(this);
        this.state = new EntityState(this);
        this.attachments = new EntityAttachments(this);
        this.animations = new EntityAnimations();
        this.aura = new EntityAura(this);
        this.dropEffect = new EntityDropEffect(this);
        this.emblem = new EntityEmblem(this);
        if (record) {
            this.clean();
            this.set(record);
        }
    }

    /** Applies what a packet or a caller tells of the entity; keys that it does not know are ignored. */
    set(record: EntityRecord): void {
        applyEntityRecord(this, record);
    }

    /** Clears the parts and the identity; whoever removes a registered entity first drops its GID from the manager. */
    clean(): void {
        this.life.clean();
        this.emblem.clean();
        this.display.clean();
        this.dialog.clean();
        this.cast.clean();
        this.endPose('cast');
        this.room.clean();
        this.attachments.remove('lockon');
        this.animations.free();
        // A flash that is cut short would stay on the player, who outlives the map.
        this._flashColor.fill(1);
        this._enableHalo = false;
        this.recalculateBlendingColor();
        this.aura.free();
        this.dropEffect.free();
        // The player outlives a map, and the effects of the table do not: they must not count as shown.
        for (const [id, worn] of Object.entries(this._hatEffects)) {
            if (worn?.type === 'effect') delete this._hatEffects[id];
        }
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

    /** Asks for an action, which the entity takes unless something else holds it. */
    setAction(record: ActionRecord): void {
        this.pose.take(record);
    }
    /** Takes a pose that lasts until `endPose` is called for its cause, or until what follows it is due. */
    holdPose(...pose: Parameters<EntityPose['hold']>): void {
        this.pose.hold(...pose);
    }
    endPose(cause: PoseCause): void {
        this.pose.end(cause);
    }
    /** Has the entity do what it does when nothing else is asked of it: walk on, or else stand. */
    settle(action?: number): void {
        this.pose.settle(action);
    }
    flinch(durationMs: number): void {
        this.pose.flinch(durationMs);
    }
    /** Dies. Only `rise` gets it up again. */
    fall(isLooped?: boolean): void {
        this.cast.clean();
        this.pose.fall(isLooped);
    }
    rise(): void {
        this.pose.rise();
    }
    keepsStill(): boolean {
        return this.pose.isStill();
    }
    keepsFromWalking(now: number): boolean {
        return this.pose.keepsFromWalking(now);
    }
    renumberPose(old: ActionTable): void {
        this.pose.renumber(old);
    }

    get files(): EntityViewFiles {
        return this.view.files;
    }
    get sex(): number {
        return this._sex;
    }
    set sex(sex: number) {
        this.view.setSex(sex);
    }
    /** The class that is shown; the own one is `_job`. */
    get job(): JobId {
        return this._effectiveJob;
    }
    set job(job: JobId) {
        this.view.setJob(job);
    }
    get body(): number {
        return this._body;
    }
    set body(style: number | undefined) {
        this.view.setBody(style);
    }
    get bodypalette(): number {
        return this._bodypalette;
    }
    set bodypalette(palette: number) {
        this.view.setBodyPalette(palette);
    }
    get head(): number {
        return this._head;
    }
    set head(hair: number) {
        this.view.setHead(hair);
    }
    get headpalette(): number {
        return this._headpalette;
    }
    set headpalette(palette: number) {
        this.view.setHeadPalette(palette);
    }
    get weapon(): number {
        return this._weapon;
    }
    set weapon(view: number | undefined) {
        this.view.setEquipment('weapon', view);
    }
    get shield(): number {
        return this._shield;
    }
    set shield(view: number | undefined) {
        this.view.setEquipment('shield', view);
    }
    get accessory(): number {
        return this._accessory;
    }
    set accessory(view: number | undefined) {
        this.view.setEquipment('accessory', view);
    }
    get accessory2(): number {
        return this._accessory2;
    }
    set accessory2(view: number | undefined) {
        this.view.setEquipment('accessory2', view);
    }
    get accessory3(): number {
        return this._accessory3;
    }
    set accessory3(view: number | undefined) {
        this.view.setEquipment('accessory3', view);
    }
    get robe(): number {
        return this._robe;
    }
    set robe(view: number | undefined) {
        this.view.setEquipment('robe', view);
    }
    get monster_transform(): JobId | null {
        return this._monster_transform;
    }
    set monster_transform(job: JobId | null) {
        this.view.setTransform('monster_transform', job);
    }
    get active_monster_transform(): JobId | null {
        return this._active_monster_transform;
    }
    set active_monster_transform(job: JobId | null) {
        this.view.setTransform('active_monster_transform', job);
    }
    get job_transform(): JobId | null {
        return this._job_transform;
    }
    set job_transform(job: JobId | null) {
        this.view.setTransform('job_transform', job);
    }

    walkTo(...walk: Parameters<EntityWalk['walkTo']>): void {
        this.walking.walkTo(...walk);
    }
    fastMoveTo(...move: Parameters<EntityWalk['fastMoveTo']>): boolean {
        return this.walking.fastMoveTo(...move);
    }
    walkToNonWalkableGround(...walk: Parameters<EntityWalk['walkToNonWalkableGround']>): void {
        this.walking.walkToNonWalkableGround(...walk);
    }
    walkProcess(): void {
        this.walking.walkProcess();
    }
    entitiesWalkProcess(): void {
        this.walking.entitiesWalkProcess();
    }
    halt(): void {
        this.walking.halt();
    }
    resetRoute(keepDistance?: boolean): void {
        this.walking.resetRoute(keepDistance);
    }
    distance(a: EntityFields, b: EntityFields): number {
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
        return this._bodyState;
    }
    set bodyState(state: number) {
        this.state.setBodyState(state);
    }
    get healthState(): number {
        return this._healthState;
    }
    set healthState(bits: number) {
        this.state.setHealthState(bits);
    }
    get effectState(): number {
        return this._effectState;
    }
    set effectState(bits: number) {
        this.state.setEffectState(bits);
    }
    get allRidingState(): boolean {
        return this._allRidingState;
    }
    set allRidingState(isRiding: boolean) {
        this.state.setAllRidingState(isRiding);
    }
    get virtue(): number {
        return this._virtue;
    }
    set virtue(bits: number) {
        this.state.setVirtue(bits);
    }
    isVisible(): boolean {
        return this.state.isVisible();
    }
    isDead(): boolean {
        return this.pose.isFallen || this.action === this.ACTION.DIE;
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
