/** Turns any number of calls within a frame into one run in the next. */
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
