import { DBManager } from '../db/DBManager';
import { type JobId, ObjectTypes } from './entityTypes';

/** What a class is. The ranges of the ids overlap, and the first that fits counts. */
export function findObjectType(job: JobId): number {
    if (typeof job === 'string') return ObjectTypes.TYPE_UNKNOWN;
    if (DBManager.isPlayer(job)) return ObjectTypes.TYPE_PC;
    if (DBManager.isWarp(job)) return ObjectTypes.TYPE_WARP;
    if (DBManager.isNPC(job)) return ObjectTypes.TYPE_NPC;
    if (DBManager.isMonster(job)) return ObjectTypes.TYPE_MOB;
    if (DBManager.isHomunculus(job)) return ObjectTypes.TYPE_HOM;
    if (DBManager.isMercenary(job)) return ObjectTypes.TYPE_MERC;
    if (DBManager.isElem(job)) return ObjectTypes.TYPE_ELEM;
    if (DBManager.isAbr(job)) return ObjectTypes.TYPE_NPC_ABR;
    return DBManager.isBionic(job) ? ObjectTypes.TYPE_NPC_BIONIC : ObjectTypes.TYPE_UNKNOWN;
}
