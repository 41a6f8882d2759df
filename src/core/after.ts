/** Runs a task once after a delay. Returns a function that cancels it. */
export function after(delayMs: number, task: () => void): () => void {
    const timer = setTimeout(task, delayMs);
    return () => clearTimeout(timer);
}
