import type { RouteStep } from '../../../worker/route/findRoute';
import type { MapView } from '../mapPictures';
import type { Cell } from './findClosestWalkableCell';

const DOT_RADIUS = 3;

function drawDot(context: CanvasRenderingContext2D, view: MapView, { x, y }: Cell, color: string): void {
    context.beginPath();
    context.arc(view.toX(x), view.toY(y), DOT_RADIUS, 0, 2 * Math.PI);
    context.fillStyle = color;
    context.fill();
}

/**
 * Draws the path as lines and marks the cell where it ends. The lines are interrupted where a warp takes the player to
 * another place on the same map.
 */
export function drawRoute(
    context: CanvasRenderingContext2D,
    view: MapView,
    path: readonly RouteStep[],
    end: Cell | undefined,
): void {
    context.beginPath();
    for (let i = 0; i < path.length; i++) {
        const { x, y } = path[i];
        if (i === 0 || path[i - 1].isWarp) context.moveTo(view.toX(x), view.toY(y));
        else context.lineTo(view.toX(x), view.toY(y));
    }
    context.lineWidth = 2;
    context.strokeStyle = 'cyan';
    context.stroke();
    for (let i = 1; i < path.length; i++) {
        if (path[i].isWarp || path[i - 1].isWarp) drawDot(context, view, path[i], 'yellow');
    }
    if (end) drawDot(context, view, end, 'red');
}
