import { Renderer } from '../../renderer/frame/Renderer';

/** A callback that gets the milliseconds since it was added. It returns true when it is done. */
type EntityAnimation = (elapsedMs: number) => unknown;

/** Callbacks that run once a frame while their entity is drawn. */
export class EntityAnimations {
    private readonly entries: { readonly tick: number; readonly callback: EntityAnimation }[] = [];

    add(callback: EntityAnimation): void {
        this.entries.push({ tick: Renderer.tick, callback });
    }

    process(): void {
        const { entries } = this;
        for (let i = 0; i < entries.length; ) {
            const entry = entries[i];
            const isDone = entry.callback(Renderer.tick - entry.tick) === true;
            // The callback may have emptied the list.
            if (isDone && entries[i] === entry) entries.splice(i, 1);
            else i++;
        }
    }

    free(): void {
        this.entries.length = 0;
    }
}
