import { createTable } from '../state/createTable';
import { fetchLuaSource, runSources, setGlobals, takeTurn } from './luaLoads';
import { serverText, userText } from './machine/luaText';

type LuaKeyValueTable = Record<string, string>;

/** Turns a value's bytes into text; by default they are in the server's code page. */
type ValueDecoder = (bytes: Uint8Array, key: number | string) => string;

const PASS = `
for key, value in pairs(__wo_table) do
    if type(value) == 'table' then
        for _, line in pairs(value) do addKeyAndMoreValuesToTable(key, line) end
    else
        addKeyAndValueToTable(key, value)
    end
end`;

/** Reads a global table. One file names its keys, another one has its texts. Undefined when they can't be loaded. */
export async function loadLuaKeyValueTable(
    files: readonly [idFile: string, nameFile: string],
    tableName: string,
    decode: ValueDecoder = serverText,
): Promise<LuaKeyValueTable | undefined> {
    const [ids, names] = files.map((path) => fetchLuaSource(path));
    return takeTurn(async (machine) => {
        const idCode = await ids.code;
        const table: LuaKeyValueTable = createTable();
        const toKey = (key: unknown) => (typeof key === 'number' ? key : userText(key));
        const toText = (value: unknown, key: number | string) =>
            value instanceof Uint8Array ? decode(value, key) : userText(value);
        const add = (rawKey: unknown, value: unknown) => {
            const key = toKey(rawKey);
            table[key] = toText(value, key);
        };
        const addLine = (rawKey: unknown, value: unknown) => {
            const key = toKey(rawKey);
            table[key] = `${table[key] ?? ''}${toText(value, key)}\n`;
        };
        let running = ids.path;
        try {
            if (!idCode) return undefined;
            // Other files need the ids too, so they are loaded even if the file with the names is missing.
            await runSources(machine, [{ name: ids.name, code: idCode }]);
            const nameCode = await names.code;
            if (!nameCode) return undefined;
            running = names.path;
            setGlobals(machine, { addKeyAndValueToTable: add, addKeyAndMoreValuesToTable: addLine });
            const pass = PASS.replace('__wo_table', () => tableName);
            await runSources(machine, [{ name: names.name, code: nameCode, after: pass }]);
            return table;
        } catch (error) {
            console.error(`(${running}) error: `, error);
            return undefined;
        }
    });
}
