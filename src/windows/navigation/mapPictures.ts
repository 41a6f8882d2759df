import { Client } from '../../core/files/Client';
import { INTERFACE_PATH } from '../../db/lookups/archiveNames';
import { DBState } from '../../db/state/DBState';
import type { TownMarker } from '../../db/tables/world/TownInfoTable';
import { requestFiles } from '../../ui/elements/interfacePictures';
import { toBaseName } from './mapNames';

const TEXTURES = 'data/texture/';
const ARROW = 'map/map_arrow.bmp';
/** The icons by the type of a town's marker. */
const SERVICE_ICONS = ['store', 'weaponshop', 'armorshops', 'smithy', 'guide', 'inn', 'kafra'];
/** The facing that points up on a map, as the arrow's picture does. */
const NORTH = 4;
const RADIANS_PER_FACING = Math.PI / 4;

/** The position of a map's cells on a canvas. */
export interface MapView {
    toX(cellX: number): number;
    toY(cellY: number): number;
}

/** The path of a map's file. Some maps use the files of another map. */
export function resolveMapFile(path: string): string {
    const name = path.replaceAll('/', '\\');
    return DBState.mapalias[name] ?? name;
}

/** A decoded picture for a canvas. It is blank while its file is loading, and when there is no file. */
export class CanvasPicture {
    /** A counter that grows whenever any picture has arrived or gone. */
    static changes = 0;
    image: HTMLImageElement | undefined;
    private newest: HTMLImageElement | undefined;

    load(path: string): this {
        const image = new Image();
        this.image = undefined;
        this.newest = image;
        CanvasPicture.changes++;
        const show = () => {
            if (this.newest === image) this.image = image;
            CanvasPicture.changes++;
        };
        const stayBlank = () => {};
        const decode = (address: string) => {
            image.src = address;
            image.decode().then(show, stayBlank);
        };
        requestFiles(() => Client.loadFile(path, decode));
        return this;
    }

    loadMap(mapName: string): void {
        const folder = INTERFACE_PATH.slice(TEXTURES.length);
        this.load(TEXTURES + resolveMapFile(`${folder}map/${toBaseName(mapName)}.bmp`));
    }

    drawCentered(context: CanvasRenderingContext2D, x: number, y: number): void {
        const { image } = this;
        if (image) context.drawImage(image, Math.round(x - image.width / 2), Math.round(y - image.height / 2));
    }
}

/** The player's arrow and the icons of a town's services. They start to load when this is created. */
export class MapSymbols {
    private readonly arrow = new CanvasPicture().load(INTERFACE_PATH + ARROW);
    private readonly icons = SERVICE_ICONS.map((name) =>
        new CanvasPicture().load(`${INTERFACE_PATH}information/${name}.bmp`),
    );

    drawServices(context: CanvasRenderingContext2D, view: MapView, services: readonly TownMarker[]): void {
        for (const { Type, X, Y } of services) this.icons[Type]?.drawCentered(context, view.toX(X), view.toY(Y));
    }

    drawArrow(context: CanvasRenderingContext2D, x: number, y: number, facing: number, shadowBlur = 0): void {
        context.save();
        context.translate(x, y);
        context.rotate((facing + NORTH) * RADIANS_PER_FACING);
        if (shadowBlur > 0) {
            context.shadowColor = 'black';
            context.shadowBlur = shadowBlur;
        }
        this.arrow.drawCentered(context, 0, 0);
        context.restore();
    }
}
