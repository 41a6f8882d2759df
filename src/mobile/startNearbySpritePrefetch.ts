import { after } from '../core/after';
import { Client } from '../core/files/Client';
import { MemoryManager } from '../core/files/MemoryManager';
import { Session } from '../core/state/Session';
import type { Entity } from '../entities/Entity';
import { EntityManager } from '../entities/EntityManager';
import { ObjectTypes } from '../entities/entityTypes';
import { getPlayer } from '../entities/getPlayer';
import { Camera } from '../renderer/camera/Camera';
import { everyWhileVisible } from './kit/everyWhileVisible';

const TICK_MS = 500;
const RADIUS_CELLS = 18;
const MAX_REMEMBERED = 256;
const IDLE_TIMEOUT_MS = 1500;
const WITHOUT_IDLE_MS = 100;

/** Failures are ignored here. A missing file is reported when it is needed for drawing. */
const ignore = () => {};

/**
 * Takes the nearest unit that is too far away to be drawn, and finds its first file that is neither loaded nor
 * requested.
 */
function findNextFile(player: Entity, requested: ReadonlySet<string>): string | undefined {
    let nearest = Number.POSITIVE_INFINITY;
    let next: string | undefined;
    EntityManager.forEach(({ culled, remove_tick, objecttype, position, files }) => {
        if (!culled || remove_tick) return;
        if (objecttype === ObjectTypes.TYPE_PC || objecttype === ObjectTypes.TYPE_DISGUISED) return;
        const squared = (position[0] - player.position[0]) ** 2 + (position[1] - player.position[1]) ** 2;
        if (squared > RADIUS_CELLS ** 2 || squared >= nearest) return;
        const { spr, act, pal } = files.body;
        const file = [spr, act, pal].find((name) => name && !requested.has(name) && !MemoryManager.exist(name));
        if (file) [nearest, next] = [squared, file];
    });
    return next;
}

function whenIdle(task: () => void): void {
    if (typeof requestIdleCallback === 'function') requestIdleCallback(task, { timeout: IDLE_TIMEOUT_MS });
    else after(WITHOUT_IDLE_MS, task);
}

/** Loads the sprites of units that may soon come into view, one by one while the phone has nothing else to do. */
export function startNearbySpritePrefetch(): void {
    const requested = new Set<string>();
    let map = '';
    let isBusy = false;

    const request = (file: string) => {
        isBusy = false;
        if (document.hidden || !Session.Playing || Camera.currentMap !== map) return;
        const [oldest] = requested;
        if (requested.size >= MAX_REMEMBERED) requested.delete(oldest);
        requested.add(file);
        Client.loadFile(file, ignore, ignore);
    };
    everyWhileVisible(TICK_MS, () => {
        const player = getPlayer();
        if (isBusy || !Session.Playing || !player) return;
        if (Camera.currentMap !== map) requested.clear();
        map = Camera.currentMap;
        const file = findNextFile(player, requested);
        if (!file) return;
        isBusy = true;
        whenIdle(() => request(file));
    });
}
