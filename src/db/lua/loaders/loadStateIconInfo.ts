/*
 * Fills EFST_IDs and StatusInfo from three Lua files that run in a fixed order in one turn. The
 * ids come first and are wrapped, so that the later files can use them; PASS runs last and hands
 * over ids, descriptions and icons. If one file is missing, none of them runs.
 */
import { ensureEntry } from '../../ensureEntry';
import { findEntry } from '../../findEntry';
import { EFST_IDs } from '../../tables/skills/EFST_IDs';
import { StatusInfo, type StatusInfoRecord } from '../../tables/skills/StatusInfo';
import { fetchLuaSource, readTogether, runSources, setGlobals, takeTurn } from '../luaLoads';
import { serverText, userText } from '../machine/luaText';
import { wrapTable } from '../skillConstants';

const FILES = ['efstids.lub', 'stateiconimginfo.lub', 'stateiconinfo.lub'];
const PREFIX = 'EFST_';
const NO_STATUS = -1;

/**
 * Reads the ids from the wrapper and from its metatable's __index, since pairs doesn't follow
 * __index. A line without a full colour gets three times -1, which AddStatusDesc turns into null.
 */
const PASS = `
local function merge(list)
    for name, id in pairs(list) do
        if type(name) == 'string' and type(id) == 'number' then mergeSC(name, id) end
    end
end
if type(__wo_EFST_IDs) == 'table' then
    merge(__wo_EFST_IDs)
    local meta = getmetatable(__wo_EFST_IDs)
    if type(meta) == 'table' and type(meta.__index) == 'table' then merge(meta.__index) end
end
for status, info in pairs(StateIconList or {}) do
    SetStatusInfo(status, info.haveTimeLimit, info.posTimeLimitStr)
    for _, line in in_order(info.descript or {}) do
        local color = line[2]
        if type(color) ~= 'table' or #color < 3 then color = { -1, -1, -1 } end
        AddStatusDesc(status, line[1], color[1], color[2], color[3])
    end
end
for _, images in pairs(StateIconImgList or {}) do
    if type(images) == 'table' then
        for status, image in pairs(images) do SetStatusIcon(status, image) end
    end
end`;

const ensureStatus = (id: number): StatusInfoRecord => ensureEntry(StatusInfo, id, () => ({ descript: [] }));

const globals = {
    mergeSC(rawName: unknown, id: unknown): number {
        const ids = EFST_IDs as Record<string, number>;
        const name = userText(rawName);
        // EFST_PROVOKE with id 0 is stored as PROVOKE with 0. Names without the prefix and
        // negative ids are left out.
        if (name.startsWith(PREFIX) && typeof id === 'number' && id >= 0) ids[name.slice(PREFIX.length)] = id;
        // Gives BLANK the id -1 when it has none, and also when its id is 0.
        ids.BLANK ||= NO_STATUS;
        return 1;
    },
    SetStatusInfo(id: number, haveTimeLimit: number | null, posTimeLimitStr: number | null): number {
        const status = ensureStatus(id);
        status.haveTimeLimit = haveTimeLimit ?? undefined;
        status.posTimeLimitStr = posTimeLimitStr ?? undefined;
        // Empties the description, because AddStatusDesc appends and a repeated load would double
        // the lines.
        status.descript = [];
        return 1;
    },
    AddStatusDesc(id: number, text: unknown, ...color: number[]): number {
        const status = findEntry(StatusInfo, id);
        // SetStatusInfo comes first in PASS and creates the record.
        if (!status) return 0;
        status.descript ??= [];
        // The parts 255, 176 and 98 give 'rgb(255, 176, 98)'. One negative part is enough for
        // null, which means no colour of its own.
        status.descript.push([serverText(text), color.every((part) => part >= 0) ? `rgb(${color.join(', ')})` : null]);
        return 1;
    },
    SetStatusIcon(id: number, image: unknown): number {
        // An image can belong to a status without an entry in StateIconList, so the record is
        // created here if needed.
        ensureStatus(id).icon = userText(image);
        return 1;
    },
};

/** Loads the names, pictures and descriptions of the status icons. */
export async function loadStateIconInfo(folder: string): Promise<void> {
    const base = folder.endsWith('/') ? folder : `${folder}/`;
    const sources = FILES.map((name) => fetchLuaSource(base + name, name));
    await takeTurn(async (machine) => {
        const codes = await readTogether('loadStateIconInfo', sources);
        if (!codes) return;
        // The files also mention statuses that the list of ids lacks. These get the id -1.
        const passes = [wrapTable('EFST_IDs', NO_STATUS), undefined, PASS];
        try {
            setGlobals(machine, globals);
            await runSources(
                machine,
                FILES.map((name, i) => ({ name, code: codes[i], after: passes[i] })),
            );
        } catch (error) {
            console.error('[loadStateIconInfo] Lua Error:', error);
        }
    });
}
