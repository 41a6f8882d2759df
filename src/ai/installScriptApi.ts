/*
 * Gives a Lua interpreter the global functions through which a companion's scripts read values,
 * fetch commands, move, attack and use skills. JavaScript functions are set as globals first; then
 * a piece of Lua wraps those whose results need another shape. Looking around can also post an
 * attack command to the driver, which the script later fetches like any other message.
 */
import { clock } from '../core/clock';
import { ConfigStore } from '../core/state/ConfigStore';
import { toNumber, userText } from '../db/lua/machine/luaText';
import type { LuaMachine } from '../db/state/LuaMachines';
import { fighterRequests } from '../windows/companions/companionRequests';
import type { CompanionDriver } from './AIDriver';
import { findNearestMonster, isMonster, listActors, useSkillOnCell, useSkillOnTarget } from './fighterActions';
import { readValue } from './readValue';
import { SCRIPTED_HOMUNCULUS, type ScriptedFighter } from './scriptedFighters';

/**
 * The first number of a posted command; the target's id follows, as in "3,1234".
 */
const ATTACK_COMMAND = 3;
/** Up to this length, a list of actors has nobody to attack: it holds the leading 0, the player and the companion. */
const FEWEST_ACTORS_TO_ASSIST = 3;

/**
 * The functions of the page return only one value, and their lists count from 0. So scripts call these Lua functions,
 * which convert the results.
 */
const LUA_SIDE = `
function GetV(kind, id)
    local value = GetVJS(kind, id)
    if type(value) == 'table' then return value[1], value[2] end
    return value
end

local function from_one(values)
    local list, i = {}, 0
    while values[i] ~= nil do
        list[i + 1] = values[i]
        i = i + 1
    end
    return list
end

function GetMsg(id) return from_one(GetMsgJS(id)) end
function GetResMsg(id) return from_one(GetResMsgJS(id)) end
`;

/** Converts arguments to numbers, because scripts also pass texts or leave arguments out. */
const withNumbers =
    (run: (...values: number[]) => unknown) =>
    (...values: unknown[]) =>
        run(...Array.from({ length: run.length }, (_, i) => toNumber(values[i])));

/**
 * Byte arrays are objects too, but they hold text and so go to `userText` instead of becoming
 * "table".
 */
function toText(value: unknown): string {
    if (value === null || value === undefined) return 'nil';
    return typeof value === 'object' && !(value instanceof Uint8Array) ? 'table' : userText(value);
}

/**
 * The setting is read at each call, so switching it takes effect without installing the functions
 * again.
 */
const trace = (print: (text: string) => void) => (value: unknown) => {
    if (ConfigStore.get('debugAI', false)) print(toText(value));
};

/**
 * Lists the actors for `GetActors` and, if the companion is set to assist, posts an attack on the
 * nearest monster. The list itself is the same either way. Since `setmsg` fills the first slot and
 * then the reserved one, repeated calls before the script fetches its messages replace only the
 * reserved command.
 */
function lookAround(scripted: ScriptedFighter, driver: CompanionDriver): number[] {
    driver.exec('status = MyState', scripted === SCRIPTED_HOMUNCULUS);
    const ids = listActors();
    const { id, entity, traits } = scripted.fighter();
    // With only the 0, the player and the companion the length is 3, so the search is skipped.
    if (!entity || !driver[traits.assistKey] || ids.length <= FEWEST_ACTORS_TO_ASSIST) return ids;
    const target = findNearestMonster(entity, ids);
    if (target) driver.setmsg(id, `${ATTACK_COMMAND},${target}`);
    return ids;
}

/** Adds the functions with which a companion's scripts see the map and act on it. */
export function installScriptApi(machine: LuaMachine, scripted: ScriptedFighter, driver: CompanionDriver): void {
    const { fighter } = scripted;
    // Asks for the fighter at each call, so a companion that was replaced is noticed. Another id
    // gives null, and the skill functions then send nothing and return 0.
    const findCaster = (id: number) => (id === fighter().id ? fighter().entity : null);
    // The keys are the names that scripts and `LUA_SIDE` call, so renaming one breaks its callers.
    // `withNumbers` counts the declared parameters of a callback through `run.length`; a default
    // or rest parameter would not be counted and its argument would be lost.
    const globals = {
        GetVJS: (kind: unknown, id: unknown) => readValue(kind === null ? -1 : toNumber(kind), toNumber(id)),
        GetMsgJS: withNumbers((id) => driver.messages.take('first', id)),
        GetResMsgJS: withNumbers((id) => driver.messages.take('reserved', id)),
        GetActors: () => lookAround(scripted, driver),
        // Reads `clockOrigin` when called, so ticks count from the driver's latest start.
        GetTick: () => clock.now() - driver.clockOrigin,
        // The id is not converted, so an id passed as text gives 0 even if it names a monster.
        IsMonster: (id: unknown) => Number(isMonster(id)),
        MoveToOwner: withNumbers((id) => fighterRequests.moveToOwner(id)),
        Move: withNumbers((id, x, y) => fighterRequests.moveTo(id, x, y)),
        Attack: withNumbers((id, target) => fighterRequests.attack(id, target)),
        SkillObject: withNumbers((id, level, skill, target) => {
            const caster = findCaster(id);
            if (caster) useSkillOnTarget(caster, level, skill, target);
            return 0;
        }),
        SkillGround: withNumbers((id, level, skill, x, y) => {
            const caster = findCaster(id);
            if (caster) useSkillOnCell(caster, level, skill, x, y);
            return 0;
        }),
        TraceAI: trace((text) => console.log(`TraceAI - ${text}`)),
        Trace: trace((text) => console.debug(text)),
        log: trace((text) => console.log(text)),
        TraceValue: (value: unknown) => (value instanceof Uint8Array ? value : toText(value)),
    };
    for (const [name, run] of Object.entries(globals)) machine.global.set(name, run);
    machine.doStringSync(LUA_SIDE);
}
