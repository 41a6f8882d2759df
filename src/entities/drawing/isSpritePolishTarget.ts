import { ConfigStore } from '../../core/state/ConfigStore';
import type { Entity } from '../Entity';
import { ObjectTypes } from '../entityTypes';

const POLISHED_NPC_JOB = 121;
const POLISHED_NPC_NAME = 'Pet Gachapon';
const NOVICE = 0;

/** Whether the entity is drawn with the polished pictures: always one NPC, and novices while they are previewed. */
export function isSpritePolishTarget({ objecttype, _job, display }: Entity): boolean {
    switch (objecttype) {
        case ObjectTypes.TYPE_NPC:
        case ObjectTypes.TYPE_NPC2:
            return _job === POLISHED_NPC_JOB && display.name === POLISHED_NPC_NAME;
        case ObjectTypes.TYPE_PC:
            return _job === NOVICE && Boolean(ConfigStore.get('hvlSpritePolishPreview', false));
        default:
            return false;
    }
}
