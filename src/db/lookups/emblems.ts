import { Client } from '../../core/files/Client';
import { INTERFACE_PATH } from './archiveNames';

type ImageCallback = (image: HTMLImageElement) => void;

const ANIMATED_GROUPS = [22, 23, 24, 25];
const MONSTER_EMBLEMS: Readonly<Record<number, string>> = { 1: 'montype_boss.bmp', 2: 'montype_mvp.bmp' };

/** Loads an image. If that fails, the callback is never called. */
function loadImage(name: string, callback: ImageCallback): void {
    Client.loadFile<string>(INTERFACE_PATH + name, (address) => {
        const image = new Image();
        image.decoding = 'async';
        image.onload = () => callback(image);
        image.src = address;
    });
}

export function loadClanEmblem(clanId: number, callback: ImageCallback): void {
    loadImage(`clan_system/clan_emblem${String(clanId).padStart(2, '0')}.bmp`, callback);
}

export function loadGroupEmblem(groupId: number, callback: ImageCallback): void {
    loadImage(`group/group_${groupId}.${ANIMATED_GROUPS.includes(groupId) ? 'gif' : 'bmp'}`, callback);
}

/** Loads the picture that marks a boss (type 1) or one of the strongest monsters (type 2). */
export function loadMobEmblem(monsterType: number, callback: ImageCallback): void {
    const name = MONSTER_EMBLEMS[monsterType];
    if (name) loadImage(name, callback);
    else console.error('Unknown mob type:', monsterType);
}
