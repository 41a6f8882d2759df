/** Combines all calls within a frame into one call in the next frame. */
export function oncePerFrame(run: () => void): () => void {
    let isPending = false;
    return () => {
        if (isPending) return;
        isPending = true;
        requestAnimationFrame(() => {
            isPending = false;
            run();
        });
    };
}
