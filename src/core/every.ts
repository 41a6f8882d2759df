/** Runs a task at an interval and returns the way to end it. */
export function every(intervalMs: number, task: () => void): () => void {
    const timer = setInterval(task, intervalMs);
    return () => clearInterval(timer);
}
