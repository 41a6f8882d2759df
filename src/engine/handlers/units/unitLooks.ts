import { getHatResource } from '../../../db/lookups/contents';
import { getWeaponViewID } from '../../../db/lookups/looks/weaponTypes';
import { EffectManager } from '../../../effects/EffectManager';
import type { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import { ObjectTypes } from '../../../entities/entityTypes';
import { getPlayer } from '../../../entities/getPlayer';
import type { PacketOf } from '../../../network/hookPackets';
import type { PACKET } from '../../../network/packets/PACKET';
import { character } from '../../../player/status/character';
import { Renderer } from '../../../renderer/frame/Renderer';
import { switchBasicInfo } from '../../../windows/status/BasicInfo/chooseBasicInfo';
import { resolveHandGear } from './handGear';
import { HUNTING_ANIMALS, placeAnimal } from './huntingAnimals';

type Replies = typeof PACKET.ZC;

interface LookChange {
    readonly GID: number;
    readonly type: number;
    readonly value: number;
    /** The item in the left hand. Only the newer packet has it. */
    readonly value2?: number;
}

const CLASS_SLOT = 0;
const HANDS_SLOT = 2;
/** Equipment slots whose value needs no conversion. */
const LOOK_SLOTS = {
    1: 'head',
    3: 'accessory',
    4: 'accessory2',
    5: 'accessory3',
    6: 'headpalette',
    7: 'bodypalette',
    8: 'shield',
    12: 'robe',
    13: 'body',
} as const;
const GROUND_UNITS: ReadonlySet<number> = new Set([
    ObjectTypes.TYPE_EFFECT,
    ObjectTypes.TYPE_UNIT,
    ObjectTypes.TYPE_TRAP,
]);

function changeClass(unit: Entity, job: number): void {
    if (GROUND_UNITS.has(unit.objecttype)) {
        EffectManager.spamSkillZone(job, unit.position[0], unit.position[1], unit.GID, unit.creatorGID);
        return;
    }
    if (!unit.view.changeJobBeneath(job)) unit.job = job;
    if (unit !== getPlayer()) return;
    character.update({ job });
    switchBasicInfo(unit);
}

function changeHands(unit: Entity, { value, value2 }: LookChange): void {
    if (value2 === undefined) unit.weapon = getWeaponViewID(value);
    else Object.assign(unit, resolveHandGear(value, value2, unit));
    unit.aura.load(EffectManager);
    for (const [kind] of HUNTING_ANIMALS) if (unit[kind]) placeAnimal(unit, kind);
}

export function onSpriteChange(change: LookChange): void {
    const unit = EntityManager.get(change.GID);
    if (!unit) return;
    const field = LOOK_SLOTS[change.type as keyof typeof LOOK_SLOTS];
    if (field) unit[field] = change.value;
    else if (change.type === CLASS_SLOT) changeClass(unit, change.value);
    else if (change.type === HANDS_SLOT) changeHands(unit, change);
}

export function onNpcSpriteChange({ GID, value }: PacketOf<Replies['NPCSPRITE_CHANGE']>): void {
    const unit = EntityManager.get(GID);
    if (unit) unit.job = value;
}

function putOnHatEffect(unit: Entity, effectID: number): void {
    const resource = getHatResource(effectID);
    if (!resource || unit.hatEffects.has(effectID)) return;
    const Init = { ownerAID: unit.GID, ownerEntity: unit, startTick: Renderer.tick };
    EffectManager.spamHatEffect({ Init, effect: { ...resource, effectID } });
}

export function onHatEffect({ GID, enabled, hatEffectIDs }: PacketOf<Replies['HAT_EFFECT']>): void {
    const unit = EntityManager.get(GID);
    if (!unit) return;
    for (const id of hatEffectIDs) {
        if (enabled === 1) putOnHatEffect(unit, id);
        else EffectManager.removeHatEffect(GID, id);
    }
}
