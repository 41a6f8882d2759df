/*
 * Builds a table of slash commands for the player's character, its companions and some questions
 * to the server. A command that needs the player's entity looks it up when it runs, so the table
 * can be made before there is one. Sitting, the call setting, rankings and similar commands only
 * send a request, while turning and head shaking first change the entity and then send its new
 * state. The companion commands flip a flag in the session, reset the companion's AI and report
 * the result in the chat.
 */
import { Session } from '../../../core/state/Session';
import { getMapName } from '../../../db/lookups/maps';
import { getMessage } from '../../../db/lookups/messages';
import type { Entity } from '../../../entities/Entity';
import { getPlayer } from '../../../entities/getPlayer';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { Renderer } from '../../../renderer/frame/Renderer';
import { mapState } from '../../../renderer/map/mapState';
import { WindowLinks } from '../../../ui/window/WindowLinks';
import { type Fighter, fighters } from '../../companions/Fighter';
import { Navigation } from '../../navigation/Navigation/Navigation';
import { reply } from './reply';
import { type CommandTable, command, withPlace } from './SlashCommand';

const { CZ } = PACKET;

const SIT_DOWN = 2;
const STAND_UP = 3;
/**
 * Directions run from 0 to 7 and wrap around.
 */
const DIRECTIONS = 8;
const URGENT_CALL_SETTING = 1;
/** After this many shakes of the head the server is told, if they were neither too fast nor too slow. */
const SHAKES = 5;
/**
 * Both bounds are exclusive, so a span of exactly 1500 or 3000 ms does not count.
 */
const SHAKES_MIN_MS = 1500;
const SHAKES_MAX_MS = 3000;

const RankingType = Object.freeze({ BLACKSMITH: 0, ALCHEMIST: 1, TAEKWON: 2, KILLER: 3 } as const);

/** The times at which the seated player last shook the head, oldest first. */
const shakeTicks = new WeakMap<Entity, number[]>();

/**
 * The player is fetched at each call, not when the table is built. Without a player the command
 * does nothing, and the typed text is ignored.
 */
const withPlayer = (use: (player: Entity) => void) => () => {
    const player = getPlayer();
    if (player) use(player);
};

const isSeated = (player: Entity) => player.action === player.ACTION.SIT;

/**
 * Only asks for the change. The action on the entity stays as it is here, so a repeat before it
 * changes sends the same request again.
 */
function sitOrStand(player: Entity): void {
    sendRequest(CZ.REQUEST_ACT, { action: isSeated(player) ? STAND_UP : SIT_DOWN });
}

function sendDirection({ headDir, direction }: Entity): void {
    sendRequest(CZ.CHANGE_DIRECTION, { headDir, dir: direction });
}

/**
 * Adding DIRECTIONS keeps the remainder from going negative: from 0, a step of -1 gives 7 % 8 = 7,
 * and from 7, a step of 1 gives 16 % 8 = 0.
 */
function turn(player: Entity, steps: number): void {
    player.direction = (player.direction + steps + DIRECTIONS) % DIRECTIONS;
    sendDirection(player);
}

/**
 * The head alternates between 1 and 2, and any other value goes to 1 first. The direction is sent
 * for standing players too, but only seated shakes are counted.
 */
function shakeHead(player: Entity): void {
    player.headDir = player.headDir === 1 ? 2 : 1;
    sendDirection(player);
    if (!isSeated(player)) return;
    // The current tick is appended before the cut, so the list is never empty and ticks[0] is the
    // oldest of at most five shakes. Five shakes 500 ms apart span 2000 ms and count; at 300 ms
    // apart they span 1200 ms and do not.
    const ticks = [...(shakeTicks.get(player) ?? []), Renderer.tick].slice(-SHAKES);
    const spanMs = Renderer.tick - ticks[0];
    const counts = ticks.length === SHAKES && spanMs > SHAKES_MIN_MS && spanMs < SHAKES_MAX_MS;
    // Emptying the list after a success means that five new shakes are needed for the next one.
    // Otherwise the window slides on, dropping the oldest shake.
    shakeTicks.set(player, counts ? [] : ticks);
    if (counts) sendRequest(CZ.DORIDORI);
}

function tellPlace({ position }: Entity): void {
    const map = mapState.currentMap;
    reply(`${getMapName(map)}(${map}) : ${Math.floor(position[0])}, ${Math.floor(position[1])}`);
}

function navigateTo(endMap: string, endX: number, endY: number): void {
    // Without a player the start falls back to cell 0, 0 and navigation still begins.
    const [startX = 0, startY = 0] = Array.from(getPlayer()?.position ?? [], Math.floor);
    const displayName = `${endMap} (${endX}, ${endY})`;
    // The navigation window must be shown first: only then does it draw the way and follow the player.
    Navigation.show();
    Navigation.navigateTo({ startMap: mapState.currentMap, startX, startY, endMap, endX, endY, displayName });
}

function toggleUrgentCall({ call_flag }: Entity): void {
    sendRequest(CZ.CONFIG, { Config: URGENT_CALL_SETTING, Value: call_flag ? 0 : 1 });
}

function requestRanking(kind: 'ALCHEMIST' | 'BLACKSMITH' | 'TAEKWON'): void {
    sendRequest(CZ.RANKING, { rankType: RankingType[kind] });
}

/** Lets the player's own scripts steer a companion, or the default ones again. */
function switchScripts(fighter: Fighter, messages: { readonly own: number; readonly usual: number }): void {
    const { customFlag } = fighter.traits;
    // The flag is flipped first because the lines below read its new value: going from false to
    // true answers with messages.own.
    Session[customFlag] = !Session[customFlag];
    fighter.resetAI();
    reply(getMessage(Session[customFlag] ? messages.own : messages.usual));
    // Checked only after switching to the player's own scripts, and skipped when there is no AI
    // driver. The flag stays on even if this notice is shown.
    if (Session[customFlag] && WindowLinks.aiDriver?.lacksOwnScripts(fighter === fighters.homunculus)) {
        reply('Your own script could not be loaded, so the usual one is used.');
    }
}

const switchHomunculusAI = () => switchScripts(fighters.homunculus, { own: 1024, usual: 1023 });
const switchMercenaryAI = () => switchScripts(fighters.mercenary, { own: 1274, usual: 1273 });

/** Commands for the player's character and its companions, and questions about the world. */
// biome-ignore format: one command a row
export const characterCommands: CommandTable = {
    stand: command('Makes your character sit or stand', withPlayer(sitOrStand), 'sit'),
    doridori: command("Moves your character's head from side to side", withPlayer(shakeHead)),
    bangbang: command('Rotates your character clockwise', withPlayer((player) => turn(player, 1))),
    bingbing: command('Rotates your character counterclockwise', withPlayer((player) => turn(player, -1))),
    where: command("Shows your character's location as a map name and set of coordinates", withPlayer(tellPlace)),
    navi: command('Navigate to a map location. Usage: /navi mapname x y', withPlace(navigateTo)),
    who: command('Shows the current number of players on the server', () => sendRequest(CZ.REQ_USER_COUNT), 'w'),
    memo: command('Memorizes a location for use with the Warp Portal skill', () => sendRequest(CZ.REMEMBER_WARPPOINT)),
    call: command('Toggles the ability to be Urgent Called.', withPlayer(toggleUrgentCall)),
    alchemist: command('Shows the top 10 brewing Alchemists in the server.', () => requestRanking('ALCHEMIST')),
    blacksmith: command('Shows the top 10 forging/upgrading Blacksmiths in the server', () => requestRanking('BLACKSMITH')),
    taekwon: command('Shows the top 10 TaeKwon Kids based on completion of TaeKwon Missions in the server', () => requestRanking('TAEKWON')),
    hoai: command('Switches Homunculus AI between default and custom mode', switchHomunculusAI),
    merai: command('Switches Mercenary AI between default and custom mode', switchMercenaryAI),
};
