import type { LoadDone } from '../LuaTableLoaders';
import { fetchLuaSource, runSources, setGlobals, takeTurn } from './luaLoads';
import { userText } from './machine/luaText';

const WRITE_JSON = `
local pieces = {}
local function put(piece) pieces[#pieces + 1] = piece end
local function escape(character) return string.format('\\\\u%04x', string.byte(character)) end
local function write_text(text) put('"') put((string.gsub(text, '[%c"\\\\]', escape))) put('"') end

local function is_list(value)
    local count = 0
    for key in pairs(value) do
        count = count + 1
        if key ~= count then return false end
    end
    return true
end

local write
local function write_fields(value)
    local separator = ''
    for key, field in pairs(value) do
        if type(key) == 'string' or type(key) == 'number' then
            put(separator) write_text(tostring(key)) put(':') write(field)
            separator = ','
        end
    end
end

function write(value)
    local kind = type(value)
    if kind == 'boolean' or kind == 'number' and value - value == 0 then
        put(tostring(value))
    elseif kind == 'string' then
        write_text(value)
    elseif kind == 'table' and is_list(value) then
        put('[')
        for i, item in ipairs(value) do
            if i > 1 then put(',') end
            write(item)
        end
        put(']')
    elseif kind == 'table' then
        put('{') write_fields(value) put('}')
    else
        put('null')
    end
end
write(__wo_table)
extractValue(table.concat(pieces))`;

/** Hands over a global table as plain data, null when it cannot be had. */
export function extractLuaTable(
    path: string,
    tableName: string,
    onResult: (table: object | null) => void,
    done?: LoadDone,
): void {
    const source = fetchLuaSource(path);
    takeTurn(
        async (machine) => {
            const code = await source.code;
            let result: object | null = null;
            const extractValue = (text: unknown) => {
                result = JSON.parse(userText(text));
            };
            try {
                if (code) {
                    setGlobals(machine, { extractValue });
                    const after = WRITE_JSON.replace('__wo_table', () => tableName);
                    await runSources(machine, [{ name: path, code, after }]);
                }
            } catch (error) {
                console.error(`(${path}) error: `, error);
                result = null;
            }
            onResult(result);
        },
        () => done?.(),
    );
}
