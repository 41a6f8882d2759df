import {
    isAbr,
    isBionic,
    isElem,
    isHomunculus,
    isMercenary,
    isMonster,
    isNPC,
    isPlayer,
    isWarp,
} from '../db/lookups/looks/classIds';
import { type JobId, ObjectTypes } from './entityTypes';

/** Finds the kind of entity that a class belongs to. The ranges of ids overlap, so the order of the checks matters. */
export function findObjectType(job: JobId): number {
    if (typeof job === 'string') return ObjectTypes.TYPE_UNKNOWN;
    if (isPlayer(job)) return ObjectTypes.TYPE_PC;
    if (isWarp(job)) return ObjectTypes.TYPE_WARP;
    if (isNPC(job)) return ObjectTypes.TYPE_NPC;
    if (isMonster(job)) return ObjectTypes.TYPE_MOB;
    if (isHomunculus(job)) return ObjectTypes.TYPE_HOM;
    if (isMercenary(job)) return ObjectTypes.TYPE_MERC;
    if (isElem(job)) return ObjectTypes.TYPE_ELEM;
    if (isAbr(job)) return ObjectTypes.TYPE_NPC_ABR;
    return isBionic(job) ? ObjectTypes.TYPE_NPC_BIONIC : ObjectTypes.TYPE_UNKNOWN;
}
