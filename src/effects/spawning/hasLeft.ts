import type { Entity } from '../../entities/Entity';

/** Whether the entity has left the map. Its id is cleared when it vanishes, or dies as monsters do. */
export const hasLeft = ({ GID }: Entity): boolean => GID === -1;
