import type { LoadDone } from '../../LuaTableLoaders';
import { itemFunctions } from '../itemFunctions';
import { loadLuaTable } from '../luaLoads';

/**
 * Hands the items over in batches, their texts joined by zero bytes: a call for each line of the descriptions takes
 * longer than running the file. The first file that describes an item holds, so items are remembered from file to file.
 */
const PASS = String.raw`
local BATCH = 100
local VALUES_PER_ITEM = 8
local texts, names, values = {}, {}, {}
local text_count, name_count, value_count = 0, 0, 0
local concat, unpack = table.concat, unpack

local function hand_over()
    return AddItems(concat(texts, '\0', 1, text_count), concat(names, '\0', 1, name_count), text_count, name_count,
        unpack(values, 1, value_count))
end

local function clean(list, count)
    for i = 1, count do list[i] = string.gsub(tostring(list[i]), '%z', '') end
end

local function flush()
    local ok, fits = __wo_orig_pcall(hand_over)
    if not ok or not fits then
        clean(texts, text_count)
        clean(names, name_count)
        hand_over()
    end
    text_count, name_count, value_count = 0, 0, 0
end

local function put_lines(lines)
    local count = #lines
    for i = 1, count do texts[text_count + i] = lines[i] end
    text_count = text_count + count
    return count
end

local function put_item(id, item)
    texts[text_count + 1] = item.unidentifiedDisplayName or ''
    texts[text_count + 2] = item.identifiedDisplayName or ''
    text_count = text_count + 2
    names[name_count + 1] = item.unidentifiedResourceName or ''
    names[name_count + 2] = item.identifiedResourceName or ''
    name_count = name_count + 2
    values[value_count + 1] = id
    values[value_count + 2] = put_lines(item.unidentifiedDescriptionName or {})
    values[value_count + 3] = put_lines(item.identifiedDescriptionName)
    values[value_count + 4] = item.slotCount
    values[value_count + 5] = item.ClassNum
    values[value_count + 6] = item.EffectID
    values[value_count + 7] = item.costume
    values[value_count + 8] = item.PackageID
    value_count = value_count + VALUES_PER_ITEM
    if value_count == BATCH * VALUES_PER_ITEM then flush() end
end

_processedItems = _processedItems or {}
local processed = _processedItems
for id, item in pairs(tbl) do
    if not processed[id] then
        -- An item without this list ends the pass, but not what came before it.
        if type(item.identifiedDescriptionName) ~= 'table' and value_count > 0 then flush() end
        if #item.identifiedDescriptionName > 0 then
            processed[id] = true
            put_item(id, item)
        end
    end
end
if value_count > 0 then flush() end`;

/** Loads the names, resources and descriptions of the items. Tells whether the file was used. */
export function loadItemInfo(path: string, _argument: null, done: LoadDone): void {
    loadLuaTable({ name: 'loadItemInfo', path, globals: itemFunctions, pass: PASS }, (end) => done(end === 'loaded'));
}
