/** What the session's users read of an entity without needing the entity module. */
export interface SessionEntity {
    GID: number | string;
    /** Cell x, cell y and height. */
    position: ArrayLike<number>;
    hideEntity?: boolean;
}
