/*
 * Copies two Lua tables into the imported tables of the same names: sprite names by weapon, and
 * weapons by item. Existing entries stay unless the file has the same key.
 */
import { Expansion_Weapon_IDs } from '../../tables/items/Expansion_Weapon_IDs';
import { WeaponNameTable } from '../../tables/items/WeaponNameTable';
import { loadLuaTable } from '../luaLoads';
import { userText } from '../machine/luaText';

/**
 * Here the two names mean the Lua globals. Each is checked by itself, so a file may define just
 * one of them.
 */
const PASS = `
if type(WeaponNameTable) == 'table' then
    for weapon, name in pairs(WeaponNameTable) do
        if not AddWeaponName(weapon, name) then return end
    end
end
if type(Expansion_Weapon_IDs) == 'table' then
    for item, weapon in pairs(Expansion_Weapon_IDs) do
        if not AddExpansionWeapon(item, weapon) then return end
    end
end`;

const globals = {
    AddWeaponName(weapon: number, name: unknown): number {
        WeaponNameTable[weapon] = userText(name);
        return 1;
    },
    AddExpansionWeapon(item: number, weapon: number): number {
        Expansion_Weapon_IDs[item] = weapon;
        return 1;
    },
};

/** Loads the names of the weapons' sprites. */
export async function loadWeaponTable(path: string): Promise<void> {
    await loadLuaTable({ name: 'loadWeaponTable', path, mountedAs: 'weapontable.lub', globals, pass: PASS });
}
