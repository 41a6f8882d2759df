import { Client } from '../../core/files/Client';
import { getBodyPath, getHeadPath } from '../../db/lookups/looks/bodyPaths';
import { isBaby, isPlayer } from '../../db/lookups/looks/classIds';
import {
    getHatPath,
    getRobePath,
    getRobePathNoSex,
    getShieldPath,
    getWeaponPath,
    getWeaponTrail,
} from '../../db/lookups/looks/equipmentPaths';
import { getWeaponSound } from '../../db/lookups/looks/hitSounds';
import { jobNames } from '../../db/lookups/looks/jobNames';
import { getBodyPalPath, getHeadPalPath, hasMountPalettes } from '../../db/lookups/looks/palettePaths';
import { getWeaponType, getWeaponViewID } from '../../db/lookups/looks/weaponTypes';
import { ShadowSizeTable } from '../drawing/ShadowSizeTable';
import type { Entity } from '../Entity';
import { type JobId, ObjectTypes } from '../entityTypes';
import { findObjectType } from '../findObjectType';
import { GR2ModelRenderer } from '../gr2/GR2ModelRenderer';
import { initEntityAction, renumberActions } from '../motion/initEntityAction';
import { findBodyLook } from './findBodyLook';
import { mountedJobs } from './mountedJobs';
import { shownJob } from './shownJob';
import { ViewFileLoader } from './ViewFileLoader';

/** The classes into which an entity is transformed. Each field stands for one cause. */
export interface Transformations {
    monster_transform: JobId | null;
    active_monster_transform: JobId | null;
    job_transform: JobId | null;
}

type EquipmentLayer = 'weapon' | 'shield' | 'accessory' | 'accessory2' | 'accessory3' | 'robe';
/** View ids: 0 for nothing, -1 while unknown. */
type Equipment = Record<EquipmentLayer, number>;

const NORMAL_SIZE = 5;
const BABY_SIZE = 4;
const MODEL_FOLDER = 'data/model/3dmob/';
/** The class shown for a monster whose 3D model can't be drawn. */
const PLACEHOLDER_MONSTER = 1002;

const HEADGEAR = ['accessory', 'accessory2', 'accessory3'] as const;
const isNegative = (job: JobId) => typeof job === 'number' && job < 0;

const EQUIPMENT_PATHS: Readonly<Record<EquipmentLayer, (view: number, job: number, sex: number) => string | null>> = {
    weapon: (view, job, sex) => getWeaponPath(view, job, sex),
    shield: (view, job, sex) => getShieldPath(view, job, sex),
    accessory: (view, _job, sex) => getHatPath(view, sex),
    accessory2: (view, _job, sex) => getHatPath(view, sex),
    accessory3: (view, _job, sex) => getHatPath(view, sex),
    robe: (view, job, sex) => getRobePath(view, job, sex),
};

const untold = (): Equipment => ({ weapon: -1, shield: -1, accessory: -1, accessory2: -1, accessory3: -1, robe: -1 });

const toModel = (path: string) => MODEL_FOLDER + path.slice(path.lastIndexOf('/') + 1);

/** An entity's look: its class, sex, hair and equipment. Chooses and loads the files that the entity is drawn from. */
export class EntityView {
    private readonly entity: Entity;
    private readonly loader = new ViewFileLoader();
    readonly files = this.loader.files;

    private _sex = -1;
    /** The entity's own class. */
    private _job: JobId = -1;
    /** The class that is shown: the transformation's, the costume's or its own. */
    private _effectiveJob: JobId = -1;
    private readonly transforms: Transformations = {
        monster_transform: null,
        active_monster_transform: null,
        job_transform: null,
    };
    private _body = -1;
    private _bodypalette = 0;
    /** Set when the player has chosen the outfit of another class: that class. */
    private _bodyStyleJob: JobId | null = null;
    private _head = -1;
    private _headpalette = 0;
    private isOrcish = false;
    /**
     * The equipment that was put on last, and the equipment that is shown. New equipment is shown once its files have
     * loaded.
     */
    private readonly _worn = untold();
    private readonly shown = untold();

    constructor(entity: Entity) {
        this.entity = entity;
    }

    get sex(): number {
        return this._sex;
    }
    set sex(sex: number) {
        if (sex === this._sex) return;
        this._sex = sex;
        this.reload();
        this.refreshHead();
        this.refreshEquipment('robe');
    }

    get ownJob(): JobId {
        return this._job;
    }

    get job(): JobId {
        return this._effectiveJob;
    }
    /** Sets the class. A class on a mount is stored as its job without the mount, with the mount as the costume. */
    set job(job: JobId) {
        this.loadJob(job);
    }

    get body(): number {
        return this._body;
    }
    set body(style: number | undefined) {
        if (style === undefined || style < 0) return;
        this._body = style;
        if (!isNegative(this._effectiveJob)) this.loadBody();
    }

    get bodypalette(): number {
        return this._bodypalette;
    }
    set bodypalette(palette: number) {
        this._bodypalette = palette;
        this.chooseBodyPalette();
    }

    get head(): number {
        return this._head;
    }
    set head(hair: number) {
        if (!(hair >= 0)) return;
        this._head = hair;
        this.loadHead();
    }

    get headpalette(): number {
        return this._headpalette;
    }
    set headpalette(palette: number) {
        this._headpalette = palette;
        this.chooseHeadPalette();
    }

    /** The view ids of the equipment, even if its files haven't loaded yet. -1 means that the slot was never set. */
    get worn(): Readonly<Equipment> {
        return this._worn;
    }

    getEquipment(layer: EquipmentLayer): number {
        return this.shown[layer];
    }

    setEquipment(layer: EquipmentLayer, view = 0): void {
        this._worn[layer] = Math.max(view, 0) || 0;
        if (!(view > 0)) {
            this.shown[layer] = 0;
            this.loader.clear(layer);
            if (layer === 'weapon') this.wieldWeapon(0);
        } else if (shownJob.hidesHead(this.entity)) {
            this.shown[layer] = view;
            this.loader.clear(layer);
            if (layer === 'weapon') this.wieldWeapon(view);
        } else {
            this.loadEquipment(layer, view);
        }
    }

    getTransform(key: keyof Transformations): JobId | null {
        return this.transforms[key];
    }

    setTransform(key: keyof Transformations, job: JobId | null): void {
        if (this.transforms[key] === job) return;
        this.transforms[key] = job;
        // The class may have changed during the transformation, to one on a mount. So it is set again.
        if (shownJob.isTransformed(this.entity)) this.showJob();
        else this.reload();
        this.refreshHead();
    }

    /** Takes transformations that are shown only with the class that is set next. */
    expectTransforms(transforms: Partial<Transformations>): void {
        Object.assign(this.transforms, transforms);
    }

    /** Changes the own class beneath a transformation, which stays in view; false when there is none. */
    changeJobBeneath(job: JobId): boolean {
        const isTransformed = shownJob.isTransformed(this.entity);
        if (isTransformed) this._job = job;
        return isTransformed;
    }

    /** Puts a mount or an outfit in place of the job's body; 0 takes it off. */
    setCostume(costume: number): void {
        if (costume === this.entity.costume) return;
        this.entity.costume = costume;
        this.reload();
    }

    setOrcish(isOrcish: boolean): void {
        if (isOrcish === this.isOrcish) return;
        this.isOrcish = isOrcish;
        this.loadHead();
    }

    /** Sets class and sex without loading a body, which is enough for the picture of a head. */
    setClassOnly(job: JobId, sex = this._sex): void {
        this._job = this._effectiveJob = job;
        this._sex = sex;
    }

    /** Chooses and loads the files of the own class again. Others may fit now, or have become available. */
    reload(): void {
        this.loadJob(this._job);
    }

    private loadJob(job: JobId): void {
        const { entity } = this;
        if (isNegative(job)) return;
        const rider = mountedJobs.getRider(job);
        if (rider !== undefined) entity.costume = Number(job);
        if (!shownJob.isTransformed(entity)) this._job = rider ?? job;
        this.showJob();
    }

    private showJob(): void {
        const { entity } = this;
        const job = shownJob.find(entity);
        this._effectiveJob = job;
        const isSmall = typeof job === 'number' && isBaby(job);
        entity.xSize = entity.ySize = isSmall ? BABY_SIZE : NORMAL_SIZE;
        this.files.shadow.size = ShadowSizeTable.get(job) ?? 1;
        this.classify();
        this.loadBody();
        if (typeof job !== 'number' || !isPlayer(job)) return;
        jobNames.whenFound(() => {
            if (this._effectiveJob === job) this.showJob();
        });
    }

    /** Sets the kind of entity by its own class, not by the one that is shown. */
    private classify(): void {
        const { entity } = this;
        if (entity.objecttype !== ObjectTypes.TYPE_UNKNOWN) return;
        const type = findObjectType(isNegative(this._job) ? this._effectiveJob : this._job);
        if (type === ObjectTypes.TYPE_UNKNOWN) return;
        entity.objecttype = type;
        initEntityAction(entity);
    }

    private loadBody(isPlain = false): void {
        const { entity } = this;
        const look = findBodyLook(entity, isPlain);
        let { path } = look;
        if (path?.toLowerCase().endsWith('.gr2')) {
            if (this.showModel(path)) return;
            path = getBodyPath(PLACEHOLDER_MONSTER, this._sex);
        }
        entity.gr2 = null;
        if (!path) {
            this.loader.clear('body');
            return;
        }
        const loaded = path;
        this.loader.load('body', loaded, {
            onLoad: () => {
                this.loader.store('body', loaded);
                renumberActions(entity);
                this._bodyStyleJob = look.styleJob;
                this.refreshAll();
            },
            onError: () => {
                if (!isPlain) this.loadBody(true);
            },
            toRgba: entity.objecttype !== ObjectTypes.TYPE_PC,
        });
        if (look.path && look.path !== loaded) this.awaitModel(toModel(look.path));
    }

    private chooseBodyPalette(): void {
        const { body } = this.files;
        const palette = this._bodypalette;
        if (!(palette > 0)) body.pal = null;
        if (!(palette > 0) || isNegative(this._job)) return;
        let job = this._effectiveJob;
        if (this._bodyStyleJob !== null && !shownJob.isTransformed(this.entity)) job = this._bodyStyleJob;
        if (mountedJobs.isRiding(job)) {
            const exist = hasMountPalettes(() => this.chooseBodyPalette());
            if (exist === undefined) return;
            if (!exist) job = this._job;
        }
        body.pal = typeof job === 'number' ? getBodyPalPath(job, palette, this._sex) : null;
    }

    private loadHead(): void {
        if (this._head < 0 || shownJob.hidesHead(this.entity)) return;
        const path = getHeadPath(this._head, this.getFileJob(), this._sex, this.isOrcish);
        this.loader.load('head', path, {
            onLoad: () => {
                this.loader.store('head', path);
                this.chooseHeadPalette();
            },
        });
    }

    private chooseHeadPalette(): void {
        const [head, palette] = [this._head, this._headpalette];
        const isShown = palette > 0 && head >= 0 && !shownJob.hidesHead(this.entity);
        this.files.head.pal = isShown ? getHeadPalPath(head, palette, this.getFileJob(), this._sex) : null;
    }

    /**
     * Waits for a model whose request was lost, although the file exists. When it comes, it replaces the placeholder.
     */
    private awaitModel(model: string): void {
        if (!GR2ModelRenderer.isMissing(model)) return;
        const standIn = this.loader.getRequest('body');
        Client.getFile(model, () => {
            if (this.loader.getRequest('body') === standIn && !GR2ModelRenderer.isMissing(model)) this.loadBody();
        });
    }

    /** Draws the body from its 3D model. False if the game doesn't draw this model or lacks its file. */
    private showModel(path: string): boolean {
        const { entity } = this;
        const model = toModel(path);
        if (!GR2ModelRenderer.isSupported(model) || GR2ModelRenderer.isMissing(model)) return false;
        if (
            entity.gr2 !== model &&
            entity.objecttype === ObjectTypes.TYPE_PC &&
            (this.shown.weapon || this.shown.shield)
        ) {
            console.warn(
                `[GR2] Player-class GR2 body (${path}): weapon/shield/bodypalette refresh is skipped -- see UpdateBody.`,
            );
        }
        entity.gr2 = model;
        this.loader.clear('body');
        return true;
    }

    /** Loads all equipment again, because its files differ from class to class. */
    private refreshAll(): void {
        this.chooseBodyPalette();
        this.refreshEquipment('weapon');
        this.refreshEquipment('shield');
        this.refreshEquipment('robe');
        this.refreshHead();
    }

    private refreshHead(): void {
        if (shownJob.hidesHead(this.entity)) {
            this.loader.clear('head');
            for (const layer of HEADGEAR) this.loader.clear(layer);
            return;
        }
        this.loadHead();
        for (const layer of HEADGEAR) this.refreshEquipment(layer);
    }

    private refreshEquipment(layer: EquipmentLayer): void {
        const view = this._worn[layer];
        if (view > 0) this.setEquipment(layer, view);
    }

    private loadEquipment(layer: EquipmentLayer, view: number): void {
        const path = EQUIPMENT_PATHS[layer](view, this.getFileJob(), this._sex);
        if (!path) {
            this.shown[layer] = view;
            this.loader.clear(layer);
            if (layer === 'weapon') this.wieldWeapon(view);
            return;
        }
        const onError = () => {
            if (layer === 'weapon') this.loadOtherWeapon(view, path);
            if (layer === 'robe') this.loadCommonRobe(view, path);
        };
        this.loader.load(layer, path, { onLoad: () => this.equip(layer, view, path), onError, toRgba: true });
    }

    /** Looks for the sprite of a weapon that has none of its own: that of its view, or else of its type. */
    private loadOtherWeapon(weapon: number, missingPath: string): void {
        let view = getWeaponViewID(weapon);
        let path = getWeaponPath(view, this.getFileJob(), this._sex);
        if (path === missingPath) {
            view = weapon;
            path = getWeaponPath(getWeaponType(weapon, true), this.getFileJob(), this._sex);
        }
        if (!path) return;
        const found = path;
        this.loader.load('weapon', found, { onLoad: () => this.equip('weapon', view, found), toRgba: true });
    }

    /** Loads a garment that looks alike on both sexes. It still moves with the wearer's body. */
    private loadCommonRobe(view: number, actPath: string): void {
        const path = getRobePathNoSex(view, this.getFileJob(), this._sex);
        if (!path) return;
        this.loader.load('robe', path, {
            onLoad: () => this.equip('robe', view, path, actPath),
            toRgba: true,
            actPath,
        });
    }

    private equip(layer: EquipmentLayer, view: number, path: string, actPath = path): void {
        this.shown[layer] = view;
        this.loader.store(layer, path, actPath);
        if (layer === 'weapon') this.wieldWeapon(view);
    }

    /** Sets the sound and the trail of the weapon's swings. */
    private wieldWeapon(weapon: number): void {
        const { entity, files } = this;
        const hasSound = weapon > 0 || entity.objecttype === ObjectTypes.TYPE_PC;
        entity.sound.attackFile = (hasSound && getWeaponSound(weapon)) || null;
        const isBare = shownJob.hidesHead(entity);
        const path = isBare ? null : getWeaponTrail(weapon, this.getFileJob(), this._sex);
        if (!path || files.weapon_trail.spr !== `${path}.spr`) this.loader.clear('weapon_trail');
        if (path) this.loader.load('weapon_trail', path, { onLoad: () => this.loader.store('weapon_trail', path) });
    }

    /** The class whose equipment files are used. A hunter's animal wears nothing, so it has none. */
    private getFileJob(): number {
        return typeof this._effectiveJob === 'number' ? this._effectiveJob : -1;
    }
}
