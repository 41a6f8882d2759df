/** Runs a task at an interval. Returns a function that ends it. */
export function every(intervalMs: number, task: () => void): () => void {
    const timer = setInterval(task, intervalMs);
    return () => clearInterval(timer);
}
