/**
 * Turns tables written as effect to monsters, which are easy to maintain, into lookups from
 * monster id to effect name. Both tables below are built with it once, when the module loads, and
 * are plain lookups afterwards. An id that is not listed gives undefined, so readers must allow
 * for a monster without an effect.
 */
function byMonster(monstersByEffect: Record<string, number[]>): Readonly<Record<number, string | undefined>> {
    const rows = Object.entries(monstersByEffect);
    // Each monster becomes its own pair: 1665 under ef_canon1_projectile yields [1665,
    // 'ef_canon1_projectile']. If an id stood under two effects of one table, the later row would
    // win without an error.
    return Object.fromEntries(rows.flatMap(([effect, monsters]) => monsters.map((monster) => [monster, effect])));
}

/** The effect of a monster's plain attack, by the monster's id. */
export const MonsterEffectTable = {
    /** Effects that fly to the target. */
    PROJECTILE: byMonster({
        ef_arrow_projectile: [
            1285, 1016, 1420, 3034, 3445, 3763, 1189, 1473, 1982, 3130, 3900, 1258, 1577, 1276, 1453, 2469, 3144,
            20_368, 20_578, 21_010, 1282, 1455, 2287, 2784, 1253, 1597, 2826, 2827, 3197, 3435, 10_070, 20_369, 21_028,
            22_256, 6017, 6018, 6019, 6020, 6021, 6022, 6023, 6024, 6025, 6026,
        ],
        ef_parasite_projectile: [1500, 1555, 2720, 21_005],
        ef_stone_shooter_projectile: [1495, 20_274, 20_999],
        ef_wootan_shooter_projectile: [1498, 20_275, 20_279],
        ef_peach_tree_projectile: [1410, 1550, 2775],
        ef_hermit_projectile: [1412, 1531, 2935, 21_023],
        ef_ragged_projectile: [1865, 20_371, 21_574],
        ef_canon_projectile: [1664, 1683, 1724],
        ef_canon1_projectile: [1665],
        ef_canon2_projectile: [1666],
        ef_canon3_projectile: [1667],
        ef_tanee_projectile: [1688, 3288, 20_238],
    }),
    /** Effects that rise at the target. */
    SPAWN: byMonster({
        ef_mandragora_attack: [1020, 1589, 1859, 2765, 3506],
        ef_hydra_attack: [1068, 1579, 2081],
        ef_odium_attack: [1704, 1709, 20_796],
        ef_drosera_attack: [1781, 2844],
        ef_mavka_attack: [1884, 1886],
        ef_entweihen_attack: [1957, 1958, 1959, 1960, 1961, 20_207, 20_250, 20_251, 20_252, 20_253, 20_997],
    }),
};
