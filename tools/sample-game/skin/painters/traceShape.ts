/*
 * Turns a drawing of the icon library into strokes, each a list of points to be joined by straight
 * lines. `traceShape` looks up the elements of a shape, `toPath` rewrites each one as path text,
 * and `tracePath` walks through that text command by command, so only paths need to be understood.
 * Curves and arcs are cut into short straight pieces. The two patterns are shared and keep a
 * position between calls, so it must be set before each use.
 */
import SHAPES from 'lucide-static/icon-nodes.json';

/** The name of a line drawing of the icon library. */
export type Shape = keyof typeof SHAPES;
type Point = readonly [x: number, y: number];

/** The side of the square in which the shapes are drawn. */
export const SHAPE_SIDE = 24;
const CURVE_STEPS = 8;
/**
 * The letter z is absent because it takes no arguments: `readArguments` finds no number after it
 * and returns before it needs a count.
 */
const ARGUMENT_COUNTS: Readonly<Record<string, number>> = { m: 2, l: 2, h: 1, v: 1, c: 6, s: 4, q: 4, t: 2, a: 7 };
/**
 * The y flag makes a match start exactly at `lastIndex`. Numbers may touch, so "1.5.5-2" is read
 * as 1.5, 0.5 and -2.
 */
const NUMBER = /[\s,]*([-+]?(?:\d+\.?\d*|\.\d+)(?:e-?\d+)?)/y;
/** The two flags of an arc are single digits, which may follow each other without a space. */
const SWITCH = /[\s,]*([01])/y;

/**
 * Leaves out part 0, because the line already ends at that point. The parts run from 1/8 to 1, so
 * the last point is the end of the curve.
 */
const steps = (place: (part: number) => Point): Point[] =>
    Array.from({ length: CURVE_STEPS }, (_, i) => place((i + 1) / CURVE_STEPS));

/**
 * Moves between each pair of neighbours by the same part, which leaves one point fewer, and
 * repeats this until one is left. Three points thus give a quadratic curve and four a cubic one.
 */
function onCurve(points: readonly Point[], part: number): Point {
    if (points.length === 1) return points[0];
    const between = points
        .slice(1)
        .map(
            ([x, y], i): Point => [points[i][0] + (x - points[i][0]) * part, points[i][1] + (y - points[i][1]) * part],
        );
    return onCurve(between, part);
}

function traceArc(from: Point, [radiusX, radiusY, degrees, isLarge, isClockwise]: number[], to: Point): Point[] {
    if (!radiusX || !radiusY) return [to];
    const [sin, cos] = [Math.sin((degrees * Math.PI) / 180), Math.cos((degrees * Math.PI) / 180)];
    const [halfX, halfY] = [(from[0] - to[0]) / 2, (from[1] - to[1]) / 2];
    // The arc is computed in coordinates in which its ellipse is a circle of radius 1 and the middle between its two
    // ends is 0.
    const [x, y] = [(cos * halfX + sin * halfY) / radiusX, (cos * halfY - sin * halfX) / radiusY];
    // If the radii are too small to span both ends, the circle grows until it just does, and the
    // root below becomes 0, which puts its middle halfway between them.
    const radius = Math.max(1, Math.hypot(x, y));
    const side = (isLarge === isClockwise ? -1 : 1) * Math.sqrt(Math.max(0, 1 / (x * x + y * y) - 1));
    const [middleX, middleY] = [side * y, -side * x];
    const start = Math.atan2(y - middleY, x - middleX);
    let turn = Math.atan2(-y - middleY, -x - middleX) - start;
    // The difference of two angles may point the wrong way round; a full turn corrects it. From
    // (0,0) to (4,0) with radius 2, clockwise, the start is π and the turn -π, which becomes π, so
    // the arc passes (2,-2).
    if (isClockwise ? turn < 0 : turn > 0) turn += isClockwise ? 2 * Math.PI : -2 * Math.PI;
    return steps((part) => {
        const along = (middleX + radius * Math.cos(start + turn * part)) * radiusX;
        const across = (middleY + radius * Math.sin(start + turn * part)) * radiusY;
        return [to[0] + halfX + cos * along - sin * across, to[1] + halfY + sin * along + cos * across];
    });
}

/** Reads the arguments of a path command. If there are more than it takes, they repeat the command. */
function readArguments(kind: string, text: string): number[][] {
    const groups: number[][] = [];
    for (let i = 0, at = 0; ; i = (i + 1) % ARGUMENT_COUNTS[kind]) {
        // In "a2 2 0 012 2" the flags are 0 and 1 and the next number is 2. `NUMBER` would take
        // "012" as 12.
        const pattern = kind === 'a' && (i === 3 || i === 4) ? SWITCH : NUMBER;
        pattern.lastIndex = at;
        const match = pattern.exec(text);
        if (!match) return groups;
        at = pattern.lastIndex;
        if (i === 0) groups.push([]);
        groups.at(-1)!.push(Number(match[1]));
    }
}

function tracePath(path: string): Point[][] {
    const lines: Point[][] = [];
    let handle: Point | undefined;
    // The letter e does not count as a command, since it can be the exponent of a number.
    for (const [, command, text] of path.matchAll(/([a-df-z])([^a-df-z]*)/gi)) {
        const kind = command.toLowerCase();
        // Going back to the first point closes the line and also puts the pen there for a relative
        // command that follows.
        if (kind === 'z') lines.at(-1)!.push(lines.at(-1)![0]);
        for (const [i, values] of readArguments(kind, text).entries()) {
            // The pen is found anew for each group, so repeated relative arguments build on each
            // other: "M2 3l4 0 0 5" passes (2,3), (6,3) and (6,8).
            const pen = lines.at(-1)?.at(-1) ?? [0, 0];
            const [originX, originY] = command === kind ? pen : [0, 0];
            const point = (at: number): Point => [originX + values[at], originY + values[at + 1]];
            // Must be computed before `handle` is cleared. A smooth curve (s or t) continues the
            // direction of the curve before it; after a line there is no handle, and the pen
            // itself serves as the control point.
            const mirrored: Point = handle ? [2 * pen[0] - handle[0], 2 * pen[1] - handle[1]] : pen;
            handle = undefined;
            if (kind === 'm' && i === 0) lines.push([point(0)]);
            else if (kind === 'm' || kind === 'l') lines.at(-1)!.push(point(0));
            else if (kind === 'h') lines.at(-1)!.push([originX + values[0], pen[1]]);
            else if (kind === 'v') lines.at(-1)!.push([pen[0], originY + values[0]]);
            else if (kind === 'a') lines.at(-1)!.push(...traceArc(pen, values, point(5)));
            else {
                const given = Array.from({ length: values.length / 2 }, (_, n) => point(n * 2));
                const points = 'st'.includes(kind) ? [pen, mirrored, ...given] : [pen, ...given];
                handle = points.at(-2);
                lines.at(-1)!.push(...steps((part) => onCurve(points, part)));
            }
        }
    }
    return lines;
}

function toPath(tag: string, attributes: Readonly<Record<string, string>>): string {
    const value = (name: string) => Number(attributes[name] ?? 0);
    if (tag === 'path') return attributes.d;
    // Works without an L because further pairs after an M are read as lines.
    if (tag === 'polyline') return `M${attributes.points}`;
    if (tag === 'line') return `M${value('x1')} ${value('y1')}L${value('x2')} ${value('y2')}`;
    if (tag === 'rect') {
        const round = value('rx');
        const [wide, high] = [value('width') - 2 * round, value('height') - 2 * round];
        // With a radius of 0, `traceArc` returns just the end point, so a rectangle with sharp
        // corners needs no case of its own.
        const corner = (x: number, y: number) => `a${round} ${round} 0 0 1 ${x * round} ${y * round}`;
        const sides = `h${wide}${corner(1, 1)}v${high}${corner(-1, 1)}h${-wide}${corner(-1, -1)}v${-high}`;
        return `M${value('x') + round} ${value('y')}${sides}${corner(1, -1)}`;
    }
    // A circle has `r`, an ellipse `rx` and `ry`. It takes two half arcs, because an arc that ends
    // where it starts does not determine a middle.
    const [across, down] = [value('rx') || value('r'), value('ry') || value('r')];
    const half = (way: number) => `a${across} ${down} 0 0 1 ${2 * way * across} 0`;
    return `M${value('cx') - across} ${value('cy')}${half(1)}${half(-1)}`;
}

/** The strokes of a shape, each as the points that it passes. */
export function traceShape(shape: Shape): Point[][] {
    const elements = SHAPES[shape] as unknown as [tag: string, attributes: Record<string, string>][] | undefined;
    // An unknown name is reported and gives no strokes, so the picture is painted without the
    // shape instead of stopping the run.
    if (!elements) console.error(`[sample game] There is no shape "${shape}"`);
    return (elements ?? []).flatMap(([tag, attributes]) => tracePath(toPath(tag, attributes)));
}
