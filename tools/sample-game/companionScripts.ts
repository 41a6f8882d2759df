// The scripts that steer homunculus and mercenary, unless the operator's archives have files of these names.

const CONST = `-- What GetV is asked for
V_OWNER = 0
V_CELL = 1
V_REACH = 14

-- What GetMsg and GetResMsg tell
ORDER_MOVE = 1
ORDER_ATTACK = 3

-- Values of MyState
FOLLOWING, WAITING, FIGHTING = 'following', 'waiting', 'fighting'

-- In cells from the owner: so near is near enough, and from so far it gives up whatever it does
HEEL = 3
LEASH = 14

-- A request that has not helped is repeated after this time
REPEAT_MS = 500
`;

/**
 * Think obeys new orders before it acts on MyState, so an order takes effect in the same call.
 * request drops whatever comes within REPEAT_MS of the last one sent: after a request at 1000, one
 * at 1200 is ignored. If the clock falls back to 200, the remaining 1300 exceeds 500 and the
 * request passes. An attack order resets that time, so its first step is not held up. Out of
 * reach, fight aims for the cell beside the target on its own side: from (4, 12) to a target at
 * (10, 10), that is (9, 11).
 */
const UTIL = `local target, isTargetMonster, waitX, waitY
local nextRequestAt = 0

local function distance(a, b)
    local ax, ay = GetV(V_CELL, a)
    local bx, by = GetV(V_CELL, b)
    return math.max(math.abs(ax - bx), math.abs(ay - by))
end

local function request(send, ...)
    local now = GetTick()
    -- The device's clock may have been set back.
    if now < nextRequestAt and nextRequestAt - now <= REPEAT_MS then return end
    nextRequestAt = now + REPEAT_MS
    send(...)
end

local function obey(id, order)
    if order[1] == ORDER_MOVE then
        MyState = WAITING
        waitX, waitY = GetV(V_CELL, GetV(V_OWNER, id))
        Move(id, order[2], order[3])
    elseif order[1] == ORDER_ATTACK then
        MyState, target, nextRequestAt = FIGHTING, order[2], 0
        isTargetMonster = IsMonster(target) == 1
    end
end

local function isTargetGone()
    if isTargetMonster then return IsMonster(target) == 0 end
    return GetV(V_CELL, target) == -1
end

local function towards(from, to)
    return from + math.max(-1, math.min(1, to - from))
end

local function fight(id)
    if distance(id, target) <= GetV(V_REACH, id) then return request(Attack, id, target) end
    local x, y = GetV(V_CELL, id)
    local targetX, targetY = GetV(V_CELL, target)
    request(Move, id, towards(targetX, x), towards(targetY, y))
end

-- Sent to a cell, it waits there until its owner walks on. It fights until its target is gone. Otherwise it follows.
function Think(id)
    local owner = GetV(V_OWNER, id)
    local gap = distance(id, owner)
    MyState = MyState or FOLLOWING
    -- While the companion assists, looking around brings the order to attack.
    if MyState == FOLLOWING and gap <= HEEL then GetActors() end
    obey(id, GetMsg(id))
    obey(id, GetResMsg(id))

    if MyState == WAITING then
        local x, y = GetV(V_CELL, owner)
        if x ~= waitX or y ~= waitY then MyState = FOLLOWING end
    elseif MyState == FIGHTING then
        if isTargetGone() or distance(owner, target) > LEASH then MyState = FOLLOWING else fight(id) end
    end
    if MyState == FOLLOWING and gap > HEEL then request(MoveToOwner, id) end
end
`;

/**
 * The two results differ in their comment alone; the behaviour is in Think.
 */
const main = (who: string) => `-- Called ten times a second for the ${who}.
function AI(id)
    Think(id)
end
`;

/**
 * AI relies on the globals Think and the constants, so Util and Const must both be loaded before
 * its first call. Either may come first, because Util reads the constants only inside its
 * functions.
 */
export const companionScripts: Readonly<Record<string, string>> = {
    'AI\\Util.lua': UTIL,
    'AI\\Const.lua': CONST,
    'AI\\AI.lua': main('homunculus'),
    'AI\\AI_M.lua': main('mercenary'),
};
