import { Client } from '../../core/files/Client';
import { getCartPath } from '../../db/lookups/looks/equipmentPaths';
import type { EntityViewFiles, SpriteFileRecord } from '../entityTypes';

/** The files that change while the entity lives. */
type Layer = Exclude<keyof EntityViewFiles, 'shadow' | 'cart' | 'cart_shadow'>;

interface LoadOptions {
    onLoad(): void;
    onError?(): void;
    /** Lets the file worker convert the sprite to RGBA, which is possible where no palette file is used. */
    toRgba?: boolean;
    /** The path of the action file, if it differs from that of the sprite. */
    actPath?: string;
}

const CART_KINDS = 14;

const noFile = (): SpriteFileRecord => ({ spr: null, act: null, pal: null, size: 1, toRgba: false });
const shadowFile = () => ({ ...noFile(), spr: 'data/sprite/shadow.spr', act: 'data/sprite/shadow.act', toRgba: true });

/** The cart files, shared by all entities. */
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

/** Holds the files that an entity is drawn from, and loads those that its look asks for. */
export class ViewFileLoader {
    readonly files = createFiles();
    /** Counts the requests: files that come for an older one are out of date. */
    private readonly requests: Partial<Record<Layer, number>> = {};

    /** The number of the layer's last request. It changes with every change of the layer. */
    getRequest(layer: Layer): number | undefined {
        return this.requests[layer];
    }

    load(layer: Layer, path: string, { onLoad, onError, toRgba = false, actPath = path }: LoadOptions): void {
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
            // The request may only have been lost. If the file comes later, it replaces its substitute.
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

    /** Sets the files that the layer is drawn from. */
    store(layer: Layer, path: string, actPath = path): void {
        this.files[layer].spr = `${path}.spr`;
        this.files[layer].act = `${actPath}.act`;
    }

    /** Removes the layer's files and ignores those that are still loading. */
    clear(layer: Layer): void {
        this.countRequest(layer);
        const file = this.files[layer];
        file.spr = file.act = null;
        if (layer !== 'body') file.pal = null;
    }

    private countRequest(layer: Layer): number {
        const request = (this.requests[layer] ?? 0) + 1;
        this.requests[layer] = request;
        return request;
    }
}
