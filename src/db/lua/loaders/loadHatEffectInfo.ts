/*
 * Fills the tables for hat effect ids, hat effects and footprints from three Lua files. They run
 * in one turn on the same machine, so a later file can use the globals of an earlier one. After
 * each file, a short loop in Lua passes the entries of its table to the matching Add function,
 * which converts them and stores them in LoadedTables.
 */
import { LUA_PATH } from '../../lookups/archiveNames';
import { LoadedTables } from '../../state/LoadedTables';
import { fetchLuaSource, runSources, setGlobals, takeTurn } from '../luaLoads';
import { toNumber, userText } from '../machine/luaText';

type Fields = Readonly<Record<string, unknown>>;

/**
 * A name that the file leaves out stays null instead of being converted to text.
 */
const nameOf = (value: unknown): string | null => (value === null || value === undefined ? null : userText(value));

/**
 * The default replaces just null and undefined. A stride of 0 stays 0, while a missing one becomes
 * 50.
 */
const numberOr = (value: unknown, missing: number): number =>
    value === null || value === undefined ? missing : toNumber(value);

const globals = {
    MessageBox(text: unknown): number {
        console.warn(`[HatEffect] ${userText(text)}`);
        return 1;
    },
    // In this table the name is the key and the id is the value, unlike the two below, which are
    // keyed by id.
    AddHatEffectID(name: unknown, id: unknown): number {
        LoadedTables.HatEFID[userText(name)] = toNumber(id);
        return 1;
    },
    // Flags that the file leaves out become false, so the record has a boolean for each.
    AddHatEffect(id: unknown, fields: Fields): number {
        LoadedTables.hatEffectTable[toNumber(id)] = {
            resourceFileName: nameOf(fields.resourceFileName),
            hatEffectID: toNumber(fields.hatEffectID),
            hatEffectPos: toNumber(fields.hatEffectPos),
            hatEffectPosX: toNumber(fields.hatEffectPosX),
            isAttachedHead: Boolean(fields.isAttachedHead),
            isIgnoreRiding: Boolean(fields.isIgnoreRiding),
            isRenderBeforeCharacter: Boolean(fields.isRenderBeforeCharacter),
            isAdjustPositionWhenShrinkState: Boolean(fields.isAdjustPositionWhenShrinkState),
            isAdjustSizeWhenShrinkState: Boolean(fields.isAdjustSizeWhenShrinkState),
            footprint: Boolean(fields.footprint),
        };
        return 1;
    },
    AddFootPrintEffect(id: unknown, fields: Fields): number {
        LoadedTables.FootPrintEffectTable[toNumber(id)] = {
            type: toNumber(fields.type),
            pngLeft: nameOf(fields.pngLeft),
            pngRight: nameOf(fields.pngRight),
            strBottomLeft: nameOf(fields.strBottomLeft),
            strBottomRight: nameOf(fields.strBottomRight),
            strTopLeft: nameOf(fields.strTopLeft),
            strTopRight: nameOf(fields.strTopRight),
            scaleBottom: toNumber(fields.scaleBottom),
            scaleTop: toNumber(fields.scaleTop),
            heightTop: toNumber(fields.heightTop),
            stride: numberOr(fields.stride, 50),
            gap: numberOr(fields.gap, 2),
            isAdjustAngle: Boolean(fields.isAdjustAngle),
        };
        return 1;
    },
};

/**
 * The order is the order of loading. Both table and add are pasted into Lua code, so they must
 * match the file's global and a function in globals.
 */
const STAGES = [
    { name: 'hateffectids.lub', table: 'HatEFID', add: 'AddHatEffectID', error: '[HatEffect] ID load error' },
    { name: 'hateffectinfo.lub', table: 'hatEffectTable', add: 'AddHatEffect', error: '[HatEffect] Info load error' },
    {
        name: 'footprinteffectinfo.lub',
        table: 'FootPrintEffectTable',
        add: 'AddFootPrintEffect',
        error: '[FootPrintEffect] load error',
    },
];

/** Loads the effects of hats and footprints. Each file needs the one before, so loading stops at the first failure. */
export async function loadHatEffectInfo(): Promise<void> {
    const stages = STAGES.map((stage) => ({
        ...stage,
        source: fetchLuaSource(`${LUA_PATH}hateffectinfo/${stage.name}`, stage.name),
    }));
    await takeTurn(async (machine) => {
        for (const { name, table, add, error: title, source } of stages) {
            const code = await source.code;
            // A missing file ends the loop without a message from here, and the tables filled
            // before it stay.
            if (!code) break;
            try {
                // Set again for each file, so the functions are in place even if the file before
                // used one of their names.
                setGlobals(machine, globals);
                // A file that doesn't define its table adds nothing and doesn't count as a
                // failure. The first stage runs: for key, value in pairs(HatEFID or {}) do
                // AddHatEffectID(key, value) end.
                const after = `for key, value in pairs(${table} or {}) do ${add}(key, value) end`;
                await runSources(machine, [{ name, code, after }]);
            } catch (error) {
                console.error(title, error);
                break;
            }
        }
    });
}
