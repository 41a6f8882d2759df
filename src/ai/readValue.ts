import { ConfigStore } from '../core/state/ConfigStore';
import { Session } from '../core/state/Session';
import type { Entity } from '../entities/Entity';
import { EntityManager } from '../entities/EntityManager';

const FIRST_HOMUNCULUS_CLASS = 6000;
const UNKNOWN = -1;

type Reader = (entity: Entity | null, kind: number) => number | number[];

const ifPositive = (value: unknown) => (typeof value === 'number' && value > 0 ? value : UNKNOWN);

const readCell: Reader = (entity, kind) =>
    entity ? [kind, Math.trunc(entity.position[0]), Math.trunc(entity.position[1])] : [kind, UNKNOWN, UNKNOWN];
const readRange: Reader = (entity) => entity?.attack_range ?? 1;

const READERS: Readonly<Record<number, Reader | undefined>> = {
    0: () => Session.AID, // the owner
    1: readCell,
    2: () => 1,
    3: (entity) => entity?.action ?? 0,
    4: readRange,
    5: (entity) => ifPositive(entity?.targetGID),
    6: readRange,
    7: (entity) => (entity ? Number(entity.job) % FIRST_HOMUNCULUS_CLASS : UNKNOWN), // the kind of homunculus
    8: (entity) => ifPositive(entity?.life.hp),
    9: (entity) => ifPositive(entity?.life.sp),
    10: (entity) => ifPositive(entity?.life.hp_max),
    11: (entity) => ifPositive(entity?.life.sp_max),
    12: (entity) => (entity ? Number(String(entity.job).slice(1)) : 0), // the kind of mercenary
    13: readCell,
    14: (entity) => entity?.attack_range || 1,
};

/** Returns what `GetV` tells a script about an entity. A cell is returned as the kind, x and y. */
export function readValue(kind: number, id: number): number | number[] {
    const entity = EntityManager.get(id);
    const read = READERS[kind];
    if (read) return read(entity, kind);
    if (ConfigStore.get('debugAI', false)) console.error('unknown V_ ', kind, entity);
    return 0;
}
