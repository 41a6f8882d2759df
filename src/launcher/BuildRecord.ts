/** The state of the app, read by the launcher, the game, and tests and tools outside of both. */
interface BuildRecord {
    /** The stage of the start, which is "menu" while the launcher offers its choices. */
    stage: string;
    /** Maps that could not be loaded. */
    errors: { readonly at: number; readonly map: string; readonly reason: string }[];
    /** Names of the archives that the file worker has opened. */
    loadedArchives?: readonly string[];
}

declare global {
    var mobileBuild: BuildRecord | undefined;
    /** The archives to play with: those that the player chose, or those that the phone has saved. */
    var mobileDpkFiles: readonly File[] | undefined;
}

export function setStage(stage: string): void {
    if (globalThis.mobileBuild) globalThis.mobileBuild.stage = stage;
}
