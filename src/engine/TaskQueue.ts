/** Steps that run one after another. Each moves the queue on by calling `next`, at once or from a callback. */
export class TaskQueue {
    private readonly steps: (() => void)[] = [];

    add(step: () => void): void {
        this.steps.push(step);
    }

    readonly next = (): void => {
        this.steps.shift()?.();
    };

    run(): void {
        this.next();
    }
}
