/** The cleanups of one owner, run in reverse order when the owner goes. */
export class Disposables {
    private releases: (() => void)[] = [];

    add(release: () => void): void {
        this.releases.push(release);
    }

    /** Runs every release, even when one throws; the first error is thrown at the end. */
    dispose(): void {
        const errors: unknown[] = [];
        const releases = this.releases.reverse();
        this.releases = [];
        for (const release of releases) {
            try {
                release();
            } catch (error) {
                errors.push(error);
            }
        }
        if (errors.length > 0) throw errors[0];
    }
}
