import type { ReadonlyMat4 } from 'gl-matrix';
import { TilePainter } from './TilePainter';

const DEFAULT_ALPHA = 0.5;

/** A colour; each value goes from 0 to 1. */
interface TileColor {
    readonly r: number;
    readonly g: number;
    readonly b: number;
    readonly a?: number;
}

function createKind(name: string, color: readonly number[]) {
    let painter: TilePainter | undefined;

    return class FlatColorTileKind {
        static readonly _uid = name;
        static readonly renderBeforeEntities = true;
        static ready = false;

        ready = false;
        /** The tile's cell x and y, and its height. The list belongs to the effect's creator, who may change it. */
        readonly position: ArrayLike<number>;

        constructor(position: ArrayLike<number>, _startTick?: number) {
            this.position = position;
        }

        static init(gl: WebGL2RenderingContext): void {
            painter?.free();
            painter = new TilePainter(gl);
            FlatColorTileKind.ready = true;
        }

        static free(_gl: WebGL2RenderingContext): void {
            painter?.free();
            painter = undefined;
            FlatColorTileKind.ready = false;
        }

        /** Turns off depth writing: the tile is transparent and must not hide the feet of units on it. */
        static beforeRender(
            gl: WebGL2RenderingContext,
            modelView: ReadonlyMat4,
            projection: ReadonlyMat4,
            ..._rest: unknown[]
        ): void {
            painter?.bind(modelView, projection, color);
            gl.depthMask(false);
        }

        static afterRender(gl: WebGL2RenderingContext): void {
            gl.bindVertexArray(null);
            gl.depthMask(true);
        }

        init(_gl: WebGL2RenderingContext): void {
            this.ready = true;
        }

        free(_gl: WebGL2RenderingContext): void {
            this.ready = false;
        }

        render(_gl: WebGL2RenderingContext, _tick: number): void {
            painter?.draw(this.position);
        }
    };
}

/** A class of effects that fill a cell with one colour. */
export type FlatColorTileKind = ReturnType<typeof createKind>;

const kinds = new Map<string, FlatColorTileKind>();

/** Returns the class with this name. The colour counts only when the name is new. */
export function FlatColorTile(name: string, { r, g, b, a = DEFAULT_ALPHA }: TileColor): FlatColorTileKind {
    const known = kinds.get(name);
    if (known) return known;
    const color = [r, g, b, a];
    if (color.some((part) => typeof part !== 'number')) throw new Error('FlatColorTile: need to pass r, g, b, a');
    if (!color.every((part) => part >= 0 && part <= 1)) {
        throw new Error('FlatColorTile: r, g, b, a need to be 0.0-1.0');
    }
    const kind = createKind(name, color);
    kinds.set(name, kind);
    return kind;
}
