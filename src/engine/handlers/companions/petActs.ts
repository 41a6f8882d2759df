// Acts of pets on the map, the player's own and others': accessories, performances, emotions and talk.

import { clock } from '../../../core/clock';
import { Client } from '../../../core/files/Client';
import { getBodyPath } from '../../../db/lookups/looks/bodyPaths';
import { getPetEquipPath } from '../../../db/lookups/looks/equipmentPaths';
import { getPetTalk } from '../../../db/lookups/pets';
import type { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { pet as ownPet } from '../../../player/company/companions';
import { loop, playOnce } from '../units/poses';
import { onEmotion } from '../units/unitNotices';

/**
 * Below this number, a pet's act is an emotion's index and one more digit. From this number on, it is a line of talk.
 */
const FIRST_TALK = 5000;
const NAME_REQUEST_PAUSE_MS = 2500;
const PERFORMANCES = ['PERF1', 'PERF2', 'PERF3', 'SPECIAL'] as const;

const wantedActionFiles = new WeakMap<Entity, string>();
const nameRequestTimes = new WeakMap<Entity, number>();

export const toEmotionAct = (emotion: number): number => emotion * 10 + 2;

/** Shows a pet's accessory, which is another action file for the same sprite; 0 takes it off. */
export function showAccessory(pet: Entity, accessory: number): void {
    const { _job, sex } = pet;
    const ownFile = pet.files.body.spr?.replace(/\.spr$/i, '.act') ?? `${getBodyPath(_job, sex)}.act`;
    const path = getPetEquipPath(accessory) ?? ownFile;
    wantedActionFiles.set(pet, path);
    Client.loadFile(path, () => {
        if (wantedActionFiles.get(pet) === path) pet.files.body.act = path;
    });
}

/** Plays a performance. They count from 1, and start over after the last one. */
export function perform(pet: Entity, performance: number): void {
    const name = PERFORMANCES.at((performance - 1) % PERFORMANCES.length) ?? 'PERF1';
    pet.setAction(playOnce(pet.ACTION[name], loop(pet.ACTION.IDLE)));
}

function requestName(pet: Entity): void {
    const { display } = pet;
    const isDue = clock.now() - (nameRequestTimes.get(pet) ?? 0) >= NAME_REQUEST_PAUSE_MS;
    if (display.load !== display.TYPE.NONE && !isDue) return;
    nameRequestTimes.set(pet, clock.now());
    display.load = display.TYPE.LOADING;
    sendRequest(PACKET.CZ.REQNAME, { AID: Number(pet.GID) });
}

/** Shows a line of a pet. It is dropped if the pet's name is not known yet. */
function say(pet: Entity, line: string): void {
    const name = pet.display.name || (pet.GID === ownPet.id && ownPet.record.name);
    if (!name) {
        requestName(pet);
        return;
    }
    chatLog.add(`${name} : ${line}`, ChatType.PUBLIC, ChatFilter.PUBLIC_CHAT);
    pet.dialog.set(line);
}

export function onPetAct({ GID, data }: { readonly GID: number; readonly data: number }): void {
    const pet = EntityManager.get(GID);
    if (!pet) return;
    if (data < FIRST_TALK) {
        onEmotion({ GID, type: Math.floor(data / 10) });
        return;
    }
    const line = getPetTalk(data);
    if (line) say(pet, line);
}
