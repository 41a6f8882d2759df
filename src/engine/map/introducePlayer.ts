import type { Entity } from '../../entities/Entity';
import { character } from '../../player/status/character';

/** What the character brings along to a map server, which tells again only what changes. */
export function introducePlayer({ display, _job, clevel, joblevel }: Entity): void {
    character.update({ name: display.name, job: Number(_job), blvl: clevel, jlvl: joblevel });
}
