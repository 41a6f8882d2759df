import type { Entity } from '../../entities/Entity';

/** Once it has vanished, or died as monsters do, an entity has no id any more. */
export const hasLeft = ({ GID }: Entity): boolean => GID === -1;
