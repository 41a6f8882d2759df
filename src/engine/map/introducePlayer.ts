import { Session } from '../../core/state/Session';
import { DBState } from '../../db/state/DBState';
import type { Entity } from '../../entities/Entity';
import { character } from '../../player/status/character';

/**
 * Takes over the character's name, job and levels from its entity. A map server doesn't send them on arrival, but only
 * when they change.
 */
export function introducePlayer({ display, _job, clevel, joblevel }: Entity): void {
    character.update({ name: display.name, job: Number(_job), blvl: clevel, jlvl: joblevel });
    DBState.CNameTable[Session.GID] = display.name;
}
