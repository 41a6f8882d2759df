type DrawName = 'drawArrays' | 'drawElements' | 'drawArraysInstanced' | 'drawElementsInstanced' | 'drawRangeElements';

/** The positions of the vertex count and the instance count in each function's arguments. */
const DRAWS: readonly { name: DrawName; count: number; instances?: number }[] = [
    { name: 'drawArrays', count: 2 },
    { name: 'drawElements', count: 1 },
    { name: 'drawArraysInstanced', count: 2, instances: 3 },
    { name: 'drawElementsInstanced', count: 1, instances: 4 },
    { name: 'drawRangeElements', count: 3 },
];

/** Calls `onDraw` with the number of vertices for every draw call from now on. */
export function countDrawCalls(gl: WebGL2RenderingContext, onDraw: (vertices: number) => void): void {
    for (const { name, count, instances } of DRAWS) {
        const draw = gl[name] as (...args: number[]) => void;
        const counted = (...args: number[]) => {
            onDraw((args[count] | 0) * (instances === undefined ? 1 : args[instances] | 0));
            draw.apply(gl, args);
        };
        Object.assign(gl, { [name]: counted });
    }
}
