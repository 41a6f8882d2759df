/** The fields of an entity that lower floors read, since they can't import the entity module. */
export interface SessionEntity {
    GID: number | string;
    /** The cell's x and y, and the height. */
    position: ArrayLike<number>;
    hideEntity?: boolean;
}
