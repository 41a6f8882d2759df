/*
 * Times the tick of one set of Lua scripts in two interpreters: one is connected to the game's
 * entities through `AIDriver`, the other only has stub functions. The entities, the owner and the
 * homunculus are set up first, then both interpreters load the scripts. After a warm-up of the
 * hosted one, the two take turns round by round, and the hosted interpreter's memory is weighed
 * before and after these rounds.
 */
import { AIDriver } from '../src/ai/AIDriver';
import { Session } from '../src/core/state/Session';
import { createLuaVMs } from '../src/db/lua/machine/createLuaVMs';
import { LuaVM } from '../src/db/lua/machine/LuaVM';
import type { LuaMachine } from '../src/db/state/LuaMachines';
import { LuaMachines } from '../src/db/state/LuaMachines';
import { Entity } from '../src/entities/Entity';
import { EntityManager } from '../src/entities/EntityManager';
import { homunculus } from '../src/player/company/companions';
import { companionScripts } from '../tools/sample-game/companionScripts';

// Measures a tick of the default companion script in a crowd, while the companion stands beside its owner and lists
// everybody around. The yardstick is the same script without the game: it reads the crowd from a plain Lua table.

const ENTITIES = 500;
const [OWNER, HOMUNCULUS] = [1, 2];
const ROUNDS = 10;
const TICKS_A_ROUND = 1000;
const TICK = `AI(${HOMUNCULUS})`;

/**
 * The cells match the positions that the entities get below: id 83 stands at 10 + 3 = 13 and 10 +
 * 2 = 12 in both worlds. `GetV` returns two values for kind 1 and the owner's id for all other
 * kinds.
 */
const WITHOUT_HOST = `
local cells = {}
for id = 1, ${ENTITIES} do cells[id] = { 10 + id % 40, 10 + math.floor(id / 40) } end
function GetV(kind, id) if kind == 1 then return cells[id][1], cells[id][2] end return ${OWNER} end
function GetActors() local ids = { [0] = 0 } for id in ipairs(cells) do ids[id] = id end return ids end
function GetMsg() return { 0 } end
GetResMsg = GetMsg`;

function runScripts(machine: LuaMachine): LuaMachine {
    for (const name of ['Util', 'Const', 'AI']) machine.doStringSync(companionScripts[`AI\\${name}.lua`]);
    return machine;
}

function measureTick(machine: LuaMachine): number {
    const startedAt = performance.now();
    for (let i = 0; i < TICKS_A_ROUND; i++) machine.doStringSync(TICK);
    return (performance.now() - startedAt) / TICKS_A_ROUND;
}

const median = (values: readonly number[]) => [...values].sort((a, b) => a - b)[values.length >> 1];
/**
 * Collects the garbage first, so that the count in kilobytes covers only what is still reachable.
 */
const weigh = (machine: LuaMachine) => Number(machine.doStringSync('collectgarbage() return collectgarbage("count")'));

for (let GID = 1; GID <= ENTITIES; GID++) {
    const entity = Object.assign(new Entity(), { GID });
    Object.assign(entity.position, [10 + (GID % 40), 10 + Math.floor(GID / 40)]);
    EntityManager.add(entity);
}
Session.AID = OWNER;
homunculus.arrive(HOMUNCULUS);
await createLuaVMs();
const hosted = LuaMachines.DefaultHOAI_VM!;
Object.assign(AIDriver, { default_HO_AI: hosted, ready: true }).addCTX();
runScripts(hosted);
const plain = await LuaVM.create();
plain.doStringSync(WITHOUT_HOST);
runScripts(plain);

// Runs before the weighing, so that what the first ticks set up once doesn't count as growth.
measureTick(hosted);
const kilobytesBefore = weigh(hosted);
const rounds = Array.from({ length: ROUNDS }, () => [measureTick(hosted), measureTick(plain)]);
const growth = weigh(hosted) - kilobytesBefore;
/**
 * Divides within each round, so a slow phase of the machine affects both sides of a ratio.
 */
const ratio = median(rounds.map(([withHost, without]) => withHost / without));
const tickMs = median(rounds.map(([withHost]) => withHost));
console.log(`Companion tick (${ENTITIES} entities): ${ratio.toFixed(2)} times plain Lua (${tickMs.toFixed(3)} ms)`);
console.log(`Companion tick: the interpreter grew by ${growth.toFixed(1)} kB in ${ROUNDS * TICKS_A_ROUND} ticks`);
