/**
 * Lua code that runs once in every machine. It makes `require`, `dofile` and `loadfile` find the game's files. A script
 * that may wait also fetches missing files, even inside a `pcall`: Lua 5.1 can't pause there, so the function runs in a
 * coroutine, whose pauses are passed on.
 */
export const LuaPrelude = String.raw`
local yield, running, create = coroutine.yield, coroutine.running, coroutine.create
local resume, status = coroutine.resume, coroutine.status

__wo_orig_loadfile = __wo_orig_loadfile or loadfile
__wo_orig_dofile = __wo_orig_dofile or dofile
__wo_orig_pcall = __wo_orig_pcall or pcall
__wo_orig_xpcall = __wo_orig_xpcall or xpcall
local orig_loadfile, orig_pcall, orig_xpcall = __wo_orig_loadfile, __wo_orig_pcall, __wo_orig_xpcall

package = package or {}
package.loaded = package.loaded or {}
package.preload = package.preload or {}
package.loaders = package.loaders or {}
package.searchers = package.loaders

local function run_on(thread, ok, ...)
    if not ok then return false, ... end
    if status(thread) == 'dead' then return true, ... end
    return run_on(thread, resume(thread, yield(...)))
end

local function is_callable(value)
    if type(value) == 'function' then return true end
    local meta = debug.getmetatable(value)
    return type(meta) == 'table' and meta.__call ~= nil
end

function pcall(f, ...)
    if not running() or not is_callable(f) then return orig_pcall(f, ...) end
    local is_lua, thread = orig_pcall(create, f)
    if not is_lua then thread = create(function(...) return f(...) end) end
    return run_on(thread, resume(thread, ...))
end
local pcall = pcall

function xpcall(f, handler)
    if not running() then return orig_xpcall(f, handler) end
    local function handle(ok, ...)
        if ok or type(handler) ~= 'function' then return ok, ... end
        local _, result = orig_pcall(handler, (...))
        return false, result
    end
    return handle(pcall(f))
end

local function find(name, resolve, fetch)
    local async = running() ~= nil
    local path = type(package.path) == 'string' and package.path or ''
    local answer = resolve(name, path, async)
    if answer.found or not async or answer.needsAsync == false then return answer end
    local promise = fetch(name, path)
    if promise == nil then return answer end
    yield(promise)
    return resolve(name, path, false)
end

local function search_preload(name)
    if type(package.preload) ~= 'table' then error("'package.preload' must be a table", 0) end
    local loader = package.preload[name]
    if loader == nil then return "\n\tno field package.preload['" .. name .. "']" end
    return loader
end

local function search_files(name)
    local answer = find(name, __wo_resolve_module, __wo_fetch_module_async)
    if not answer.found then
        local tried = answer.triedMessage
        return tried and tried ~= '' and tried or "\n\tno file '" .. name .. "'"
    end
    local loader, message = orig_loadfile(answer.memfsPath)
    if loader then return loader end
    local file = answer.candidate or answer.memfsPath
    error("error loading module '" .. name .. "' from file '" .. file .. "':\n\t" .. message, 3)
end

local loaders = { search_preload, search_files }
if __wo_loaders_initialized then
    for i = 3, #package.loaders do
        if type(package.loaders[i]) == 'function' then loaders[#loaders + 1] = package.loaders[i] end
    end
end
for i = 1, math.max(#package.loaders, #loaders) do package.loaders[i] = loaders[i] end
__wo_loaders_initialized = true

-- No table: 'module' would take that for the module.
local sentinel = newproxy()

local function find_loader(name)
    if type(package.loaders) ~= 'table' then error("'package.loaders' must be a table", 3) end
    local tried = ''
    for i = 1, math.huge do
        local searcher = package.loaders[i]
        if searcher == nil then error("module '" .. name .. "' not found:" .. tried, 3) end
        local result = searcher(name)
        if type(result) == 'function' then return result end
        if type(result) == 'string' then tried = tried .. result end
    end
end

function require(...)
    local name = ...
    if type(name) == 'number' then name = tostring(name) end
    if type(name) ~= 'string' then
        local got = select('#', ...) == 0 and 'no value' or type(name)
        error("bad argument #1 to 'require' (string expected, got " .. got .. ')', 2)
    end
    local loaded = package.loaded
    local value = loaded[name]
    if value == sentinel then error("loop or previous error loading module '" .. name .. "'", 2) end
    if value then return value end
    local loader = find_loader(name)
    loaded[name] = sentinel
    local ok, result = pcall(loader, name)
    if not ok then
        if loaded[name] == sentinel then loaded[name] = nil end
        error(result, 2)
    end
    if result ~= nil then
        loaded[name] = result
    elseif loaded[name] == sentinel then
        loaded[name] = true
    end
    return loaded[name]
end

function loadfile(name)
    if name == nil then return orig_loadfile() end
    name = tostring(name)
    local answer = find(name, __wo_resolve_file, __wo_fetch_file_async)
    return orig_loadfile(answer.found and answer.memfsPath or name)
end
local loadfile = loadfile

function dofile(name)
    local chunk, message = loadfile(name)
    if not chunk then error(message, 2) end
    return chunk()
end
`;
