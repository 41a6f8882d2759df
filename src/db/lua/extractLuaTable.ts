/*
 * Copies one global Lua table into plain JavaScript data. The file runs in the Lua machine, then
 * WRITE_JSON walks the table and hands it over as JSON in a single call of extractValue. Bytes
 * outside ASCII travel as escapes, so after parsing each character of a text holds one byte.
 * readTexts then puts these bytes together again and decodes them.
 */
import { TextEncoding } from '../../core/bytes/TextEncoding';
import { fetchLuaSource, runSources, setGlobals, takeTurn } from './luaLoads';
import { serverText } from './machine/luaText';

/**
 * The writer uses a backslash just for escapes, so JSON without one has no text that needs
 * decoding.
 */
const BACKSLASH = 0x5c;

const WRITE_JSON = `
local pieces = {}
local function put(piece) pieces[#pieces + 1] = piece end
local function escape(character) return string.format('\\\\u%04x', string.byte(character)) end
local function write_text(text) put('"') put((string.gsub(text, '[%c"\\\\\\128-\\255]', escape))) put('"') end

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

/**
 * Lower characters are the same in ASCII, so texts without a match are returned unchanged.
 */
const BEYOND_ASCII = /[\u0080-\u00ff]/;

const readText = (byteText: string) =>
    BEYOND_ASCII.test(byteText) ? serverText(Uint8Array.from(byteText, (byte) => byte.charCodeAt(0))) : byteText;

/** Decodes the texts inside a value. Their characters each hold one byte. */
function readTexts(value: unknown): unknown {
    if (typeof value === 'string') return readText(value);
    if (Array.isArray(value)) return value.map(readTexts);
    if (typeof value !== 'object' || value === null) return value;
    // Keys are decoded as well, since they went through the same escapes.
    return Object.fromEntries(Object.entries(value).map(([key, field]) => [readText(key), readTexts(field)]));
}

/** Reads a global table as plain data. Undefined when it can't be loaded. */
export async function extractLuaTable(path: string, tableName: string): Promise<object | undefined> {
    const source = fetchLuaSource(path);
    return takeTurn(async (machine) => {
        const code = await source.code;
        if (!code) return undefined;
        let result: object | undefined;
        // Lua calls this while runSources is still working, so the result is set before it is
        // returned. An undefined global is written as null, which ends up as undefined here.
        const extractValue = (json: Uint8Array) => {
            const table = JSON.parse(TextEncoding.decode(json));
            // The largest tables contain only numbers, so there is nothing to decode.
            result = (json.includes(BACKSLASH) ? readTexts(table) : table) ?? undefined;
        };
        try {
            setGlobals(machine, { extractValue });
            // The replacement is a function, so a $ in the name isn't read as a replacement
            // pattern.
            const after = WRITE_JSON.replace('__wo_table', () => tableName);
            await runSources(machine, [{ name: path, code, after }]);
            return result;
        } catch (error) {
            console.error(`(${path}) error: `, error);
            return undefined;
        }
    });
}
