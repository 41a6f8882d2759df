import { itemFunctions } from '../itemFunctions';
import { loadLuaTable } from '../luaLoads';

/**
 * Passes the items to the page in batches, because a call for each line takes longer than running the file. If several
 * files describe an item, the first one counts, so the items are remembered between files.
 */
const PASS = `
local FULL_BATCH = 1000
local NO_LINES = {}
local fields, resources = {}, {}
local field_count, resource_count = 0, 0

local function hand_over()
    SetItemResources(unpack(resources, 1, resource_count))
    AddItems(unpack(fields, 1, field_count))
    field_count, resource_count = 0, 0
end

_processedItems = _processedItems or {}
local processed = _processedItems
for id, item in pairs(tbl) do
    if not processed[id] then
        local lines = type(item) == 'table' and item.identifiedDescriptionName
        local other_lines = lines and item.unidentifiedDescriptionName or NO_LINES
        -- A damaged item ends the pass, but not what came before it.
        if type(lines) ~= 'table' or type(other_lines) ~= 'table' then
            hand_over()
            error('item ' .. tostring(id) .. ' is damaged')
        end
        local line_count = #lines
        if line_count > 0 then
            processed[id] = true
            local other_count = #other_lines
            fields[field_count + 1] = id
            fields[field_count + 2] = item.unidentifiedDisplayName
            fields[field_count + 3] = item.identifiedDisplayName
            fields[field_count + 4] = item.slotCount
            fields[field_count + 5] = item.ClassNum
            fields[field_count + 6] = item.EffectID
            fields[field_count + 7] = item.costume
            fields[field_count + 8] = item.PackageID
            fields[field_count + 9] = other_count
            field_count = field_count + 9
            for i = 1, other_count do fields[field_count + i] = other_lines[i] end
            field_count = field_count + other_count + 1
            fields[field_count] = line_count
            for i = 1, line_count do fields[field_count + i] = lines[i] end
            field_count = field_count + line_count

            resources[resource_count + 1] = item.unidentifiedResourceName
            resources[resource_count + 2] = item.identifiedResourceName
            resource_count = resource_count + 2
            if field_count >= FULL_BATCH then hand_over() end
        end
    end
end
hand_over()`;

/** Loads names, picture names and descriptions of the items. Returns whether the file was used. */
export async function loadItemInfo(path: string): Promise<boolean> {
    return (await loadLuaTable({ name: 'loadItemInfo', path, globals: itemFunctions, pass: PASS })) === 'loaded';
}
