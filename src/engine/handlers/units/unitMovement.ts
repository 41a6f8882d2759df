import { isGunslinger, isMonk } from '../../../db/lookups/looks/jobFamilies';
import { toEntityDirection } from '../../../entities/applyEntityRecord';
import { EntityManager } from '../../../entities/EntityManager';
import { ObjectTypes } from '../../../entities/entityTypes';
import { placeOnGround } from '../../../entities/motion/placeOnGround';
import type { PacketOf } from '../../../network/hookPackets';
import type { PACKET } from '../../../network/packets/PACKET';
import { holdFrame } from './poses';

type Replies = typeof PACKET.ZC;

export function onEntityMove({ GID, MoveData, moveStartTime }: PacketOf<Replies['NOTIFY_MOVE']>): void {
    const [fromX, fromY, toX, toY] = MoveData;
    EntityManager.get(GID)?.walkTo(fromX, fromY, toX, toY, undefined, moveStartTime);
}

/** Puts a unit on the cell where the server has stopped it or to which it jumps. */
export function onEntityStop({ AID, xPos, yPos }: PacketOf<Replies['STOPMOVE']>): void {
    const unit = EntityManager.get(AID);
    if (!unit) return;
    unit.walk.halt();
    placeOnGround(unit, xPos, yPos);
}

export function onFastMove({ AID, targetXpos, targetYpos }: PacketOf<Replies['FASTMOVE']>): void {
    const unit = EntityManager.get(AID);
    if (!unit?.fastMoveTo(targetXpos, targetYpos) || unit.objecttype !== ObjectTypes.TYPE_PC) return;
    const leapsAsMonk = isMonk(Number(unit.job));
    if (!leapsAsMonk && !isGunslinger(Number(unit.job))) return;
    unit.walk.leavesTrail = true;
    unit.setAction({ ...holdFrame(leapsAsMonk ? unit.ACTION.ATTACK : unit.ACTION.SKILL), cause: 'leap' });
}

export function onDirectionChange({ AID, dir, headDir }: PacketOf<Replies['CHANGE_DIRECTION']>): void {
    const unit = EntityManager.get(AID);
    if (!unit) return;
    unit.direction = toEntityDirection(dir);
    unit.headDir = headDir;
}
