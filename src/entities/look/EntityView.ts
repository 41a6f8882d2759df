import { Client } from '../../core/files/Client';
import { getBodyPath, getHeadPath } from '../../db/lookups/looks/bodyPaths';
import { isBaby } from '../../db/lookups/looks/classIds';
import {
    getCartPath,
    getHatPath,
    getRobePath,
    getRobePathNoSex,
    getShieldPath,
    getWeaponPath,
    getWeaponTrail,
} from '../../db/lookups/looks/equipmentPaths';
import { getWeaponSound } from '../../db/lookups/looks/hitSounds';
import { getBodyPalPath, getHeadPalPath, hasMountPalettes } from '../../db/lookups/looks/palettePaths';
import { getWeaponType, getWeaponViewID } from '../../db/lookups/looks/weaponTypes';
import { ShadowSizeTable } from '../drawing/ShadowSizeTable';
import type { Entity } from '../Entity';
import { type EntityViewFiles, type JobId, ObjectTypes, type SpriteFileRecord } from '../entityTypes';
import { findObjectType } from '../findObjectType';
import { GR2ModelRenderer } from '../gr2/GR2ModelRenderer';
import { initEntityAction, renumberActions } from '../motion/initEntityAction';
import { findBodyLook } from './findBodyLook';
import { mountedJobs } from './mountedJobs';
import { shownJob } from './shownJob';

type TransformKey = 'monster_transform' | 'active_monster_transform' | 'job_transform';
type EquipmentLayer = 'weapon' | 'shield' | 'accessory' | 'accessory2' | 'accessory3' | 'robe';
type Layer = EquipmentLayer | 'body' | 'head' | 'weapon_trail';

interface LoadOptions {
    onLoad(): void;
    onError?(): void;
    /** What is never drawn with a palette file is converted by the file worker. */
    toRgba?: boolean;
    /** The action file's path where it is another one. */
    actPath?: string;
}

const NORMAL_SIZE = 5;
const BABY_SIZE = 4;
const CART_KINDS = 14;
const MODEL_FOLDER = 'data/model/3dmob/';
/** Stands in for a monster whose 3D model can't be shown. */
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

const noFile = (): SpriteFileRecord => ({ spr: null, act: null, pal: null, size: 1, toRgba: false });
const shadowFile = () => ({ ...noFile(), spr: 'data/sprite/shadow.spr', act: 'data/sprite/shadow.act', toRgba: true });

/** The same for every entity. */
let cartFiles: SpriteFileRecord[] | undefined;

function getCartFiles(): SpriteFileRecord[] {
    cartFiles ??= Array.from({ length: CART_KINDS }, (_, kind) => {
        const path = getCartPath(kind);
        return { ...noFile(), spr: `${path}.spr`, act: `${path}.act` };
    });
    return cartFiles;
}

const createFiles = (): EntityViewFiles => ({
    body: noFile(),
    head: noFile(),
    weapon: noFile(),
    weapon_trail: noFile(),
    shield: noFile(),
    accessory: noFile(),
    accessory2: noFile(),
    accessory3: noFile(),
    robe: noFile(),
    shadow: shadowFile(),
    cart: getCartFiles(),
    cart_shadow: shadowFile(),
});

const toModel = (path: string) => MODEL_FOLDER + path.slice(path.lastIndexOf('/') + 1);

/** Chooses and loads the files that an entity is drawn from. */
export class EntityView {
    readonly files = createFiles();
    private readonly entity: Entity;
    /** Counts the requests: files that come for an older one are out of date. */
    private readonly requests: Partial<Record<Layer, number>> = {};

    constructor(entity: Entity) {
        this.entity = entity;
    }

    setSex(sex: number): void {
        if (sex === this.entity._sex) return;
        this.entity._sex = sex;
        this.setJob(this.entity._job);
        this.refreshHead();
        this.refreshEquipment('robe');
    }

    /** A class that sits on a mount stands for the job underneath, with the mount as its costume. */
    setJob(job: JobId): void {
        const { entity } = this;
        if (isNegative(job)) return;
        const rider = mountedJobs.getRider(job);
        if (rider !== undefined) entity.costume = Number(job);
        if (!shownJob.isTransformed(entity)) entity._job = rider ?? job;
        this.showJob();
    }

    setBody(style: number | undefined): void {
        if (style === undefined || style < 0) return;
        this.entity._body = style;
        if (!isNegative(this.entity._effectiveJob)) this.loadBody();
    }

    setBodyPalette(palette: number): void {
        const { entity } = this;
        const { body } = this.files;
        entity._bodypalette = palette;
        if (!(palette > 0)) body.pal = null;
        if (!(palette > 0) || isNegative(entity._job)) return;
        let job = entity._effectiveJob;
        if (entity._bodyStyleJob !== null && !shownJob.isTransformed(entity)) job = entity._bodyStyleJob;
        if (mountedJobs.isRiding(job)) {
            const exist = hasMountPalettes(() => this.setBodyPalette(entity._bodypalette));
            if (exist === undefined) return;
            if (!exist) job = entity._job;
        }
        body.pal = typeof job === 'number' ? getBodyPalPath(job, palette, entity._sex) : null;
    }

    setHead(hair: number): void {
        const { entity } = this;
        if (!(hair >= 0)) return;
        entity._head = hair;
        if (shownJob.hidesHead(entity)) return;
        const path = getHeadPath(hair, this.getJob(), entity._sex, entity.isOrcish);
        this.load('head', path, {
            onLoad: () => {
                this.store('head', path);
                this.setHeadPalette(entity._headpalette);
            },
        });
    }

    setHeadPalette(palette: number): void {
        const { entity } = this;
        entity._headpalette = palette;
        const isShown = palette > 0 && entity._head >= 0 && !shownJob.hidesHead(entity);
        this.files.head.pal = isShown ? getHeadPalPath(entity._head, palette, this.getJob(), entity._sex) : null;
    }

    setEquipment(layer: EquipmentLayer, view = 0): void {
        const { entity } = this;
        entity._worn[layer] = Math.max(view, 0) || 0;
        if (!(view > 0)) {
            entity[`_${layer}`] = 0;
            this.clear(layer);
            if (layer === 'weapon') this.wieldWeapon(0);
        } else if (shownJob.hidesHead(entity)) {
            entity[`_${layer}`] = view;
            this.clear(layer);
            if (layer === 'weapon') this.wieldWeapon(view);
        } else {
            this.loadEquipment(layer, view);
        }
    }

    setTransform(key: TransformKey, job: JobId | null): void {
        const { entity } = this;
        if (entity[`_${key}`] === job) return;
        entity[`_${key}`] = job;
        // The class may have changed meanwhile, to one on a mount.
        if (shownJob.isTransformed(entity)) this.showJob();
        else this.setJob(entity._job);
        this.refreshHead();
    }

    private showJob(): void {
        const { entity } = this;
        const job = shownJob.find(entity);
        entity._effectiveJob = job;
        const isSmall = typeof job === 'number' && isBaby(job);
        entity.xSize = entity.ySize = isSmall ? BABY_SIZE : NORMAL_SIZE;
        this.files.shadow.size = ShadowSizeTable.get(job) ?? 1;
        this.classify();
        this.loadBody();
    }

    /** The own class tells what the entity is, whatever it is shown as. */
    private classify(): void {
        const { entity } = this;
        if (entity.objecttype !== ObjectTypes.TYPE_UNKNOWN) return;
        const type = findObjectType(isNegative(entity._job) ? entity._effectiveJob : entity._job);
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
            path = getBodyPath(PLACEHOLDER_MONSTER, entity._sex);
        }
        entity.gr2 = null;
        if (!path) {
            this.clear('body');
            return;
        }
        const loaded = path;
        this.load('body', loaded, {
            onLoad: () => {
                this.store('body', loaded);
                renumberActions(entity);
                entity._bodyStyleJob = look.styleJob;
                this.refreshAll();
            },
            onError: () => {
                if (!isPlain) this.loadBody(true);
            },
            toRgba: entity.objecttype !== ObjectTypes.TYPE_PC,
        });
        if (look.path && look.path !== loaded) this.awaitModel(toModel(look.path));
    }

    /** A model that was only lost on its way takes the place of the placeholder when it comes. */
    private awaitModel(model: string): void {
        if (!GR2ModelRenderer.isMissing(model)) return;
        const standIn = this.requests.body;
        Client.getFile(model, () => {
            if (this.requests.body === standIn && !GR2ModelRenderer.isMissing(model)) this.loadBody();
        });
    }

    /** Whether the body is drawn from a 3D model. */
    private showModel(path: string): boolean {
        const { entity } = this;
        const model = toModel(path);
        if (!GR2ModelRenderer.isSupported(model) || GR2ModelRenderer.isMissing(model)) return false;
        if (entity.gr2 !== model && entity.objecttype === ObjectTypes.TYPE_PC && (entity._weapon || entity._shield)) {
            console.warn(
                `[GR2] Player-class GR2 body (${path}): weapon/shield/bodypalette refresh is skipped -- see UpdateBody.`,
            );
        }
        entity.gr2 = model;
        this.clear('body');
        return true;
    }

    /** What is worn has a file for each class. */
    private refreshAll(): void {
        this.setBodyPalette(this.entity._bodypalette);
        this.refreshEquipment('weapon');
        this.refreshEquipment('shield');
        this.refreshEquipment('robe');
        this.refreshHead();
    }

    private refreshHead(): void {
        if (shownJob.hidesHead(this.entity)) {
            this.clear('head');
            for (const layer of HEADGEAR) this.clear(layer);
            return;
        }
        this.setHead(this.entity._head);
        for (const layer of HEADGEAR) this.refreshEquipment(layer);
    }

    private refreshEquipment(layer: EquipmentLayer): void {
        const view = this.entity._worn[layer];
        if (view > 0) this.setEquipment(layer, view);
    }

    private loadEquipment(layer: EquipmentLayer, view: number): void {
        const path = EQUIPMENT_PATHS[layer](view, this.getJob(), this.entity._sex);
        if (!path) {
            this.entity[`_${layer}`] = view;
            this.clear(layer);
            if (layer === 'weapon') this.wieldWeapon(view);
            return;
        }
        const onError = () => {
            if (layer === 'weapon') this.loadOtherWeapon(view, path);
            if (layer === 'robe') this.loadCommonRobe(view, path);
        };
        this.load(layer, path, { onLoad: () => this.equip(layer, view, path), onError, toRgba: true });
    }

    /** A weapon without a sprite of its own looks like others of its view, or of its type. */
    private loadOtherWeapon(weapon: number, missingPath: string): void {
        const { _sex } = this.entity;
        let view = getWeaponViewID(weapon);
        let path = getWeaponPath(view, this.getJob(), _sex);
        if (path === missingPath) {
            view = weapon;
            path = getWeaponPath(getWeaponType(weapon, true), this.getJob(), _sex);
        }
        if (!path) return;
        const found = path;
        this.load('weapon', found, { onLoad: () => this.equip('weapon', view, found), toRgba: true });
    }

    /** A garment that looks alike on both sexes still moves with the wearer's body. */
    private loadCommonRobe(view: number, actPath: string): void {
        const path = getRobePathNoSex(view, this.getJob(), this.entity._sex);
        if (!path) return;
        this.load('robe', path, { onLoad: () => this.equip('robe', view, path, actPath), toRgba: true, actPath });
    }

    private equip(layer: EquipmentLayer, view: number, path: string, actPath = path): void {
        this.entity[`_${layer}`] = view;
        this.store(layer, path, actPath);
        if (layer === 'weapon') this.wieldWeapon(view);
    }

    /** Gives the swings of the weapon their sound and the trail that they leave. */
    private wieldWeapon(weapon: number): void {
        const { entity, files } = this;
        const hasSound = weapon > 0 || entity.objecttype === ObjectTypes.TYPE_PC;
        entity.sound.attackFile = (hasSound && getWeaponSound(weapon)) || null;
        const isBare = shownJob.hidesHead(entity);
        const path = isBare ? null : getWeaponTrail(weapon, this.getJob(), entity._sex);
        if (!path || files.weapon_trail.spr !== `${path}.spr`) this.clear('weapon_trail');
        if (path) this.load('weapon_trail', path, { onLoad: () => this.store('weapon_trail', path) });
    }

    /** The class whose files fit; a hunter's animal, which wears nothing, has none. */
    private getJob(): number {
        const { _effectiveJob } = this.entity;
        return typeof _effectiveJob === 'number' ? _effectiveJob : -1;
    }

    private load(layer: Layer, path: string, { onLoad, onError, toRgba = false, actPath = path }: LoadOptions): void {
        const request = this.countRequest(layer);
        const ifNewest = (listener?: () => void) => () => {
            if (this.requests[layer] === request) listener?.();
        };
        const onLoaded = () => {
            this.files[layer].toRgba = toRgba;
            onLoad();
        };
        const options = { to_rgba: toRgba };
        const onMissed = () => {
            onError?.();
            // The file may have been lost on its way only. It takes the place of what stands in for it.
            const standIn = this.requests[layer];
            const onFound = () => {
                if (this.requests[layer] !== standIn) return;
                this.countRequest(layer);
                onLoaded();
            };
            Client.loadFile(`${path}.spr`, onFound, undefined, options);
        };
        Client.loadFile(`${actPath}.act`);
        Client.loadFile(`${path}.spr`, ifNewest(onLoaded), ifNewest(onMissed), options);
    }

    private countRequest(layer: Layer): number {
        const request = (this.requests[layer] ?? 0) + 1;
        this.requests[layer] = request;
        return request;
    }

    private store(layer: Layer, path: string, actPath = path): void {
        this.files[layer].spr = `${path}.spr`;
        this.files[layer].act = `${actPath}.act`;
    }

    private clear(layer: Layer): void {
        this.countRequest(layer);
        const file = this.files[layer];
        file.spr = file.act = null;
        if (layer !== 'body') file.pal = null;
    }
}
