interface TitleUnlock {
    readonly achievements: readonly { readonly id: number; readonly name: string }[];
    /** The title's effect as a text. The server applies the effect itself. */
    readonly effect: string;
}

const COSMETIC = 'Cosmetic title. No bonus while selected. Achievement completion rewards are separate.';

const by = (id: number, name: string, effect = COSMETIC): TitleUnlock => ({ achievements: [{ id, name }], effect });

/** The achievements that earn each title. */
export const TitleUnlockTable: Readonly<Record<number, TitleUnlock | undefined>> = {
    1000: by(200_000, 'Acquire the first aura!'),
    1001: by(200_001, 'Acquire the second aura!'),
    1002: by(200_002, 'Acquire the third aura!'),
    1003: by(200_003, 'Master Job level!'),
    1004: by(200_004, 'Grandmaster Job level!'),
    1022: by(220_006, 'Married with who..?'),
    1023: by(240_010, 'Reaching Level 10'),
    1024: by(240_020, 'Reaching Level 20'),
    1025: by(230_100, 'Radere is Love'),
    1026: by(230_110, 'Entomologist'),
    1027: by(230_120, 'Animals are also our friend'),
    1029: by(230_140, 'Monster Girls Unite!!'),
    1032: by(220_007, 'Can you grow?'),
    1033: by(220_008, 'Being a parent'),
    1034: by(130_000, 'Socialite debut'),
    1045: by(129_021, 'Glastheim Challenge Mode'),
    1100: by(990_001, 'Beta Tester', 'While selected and earned: Max HP +250 and relative drop bonus +3%.'),
};

/** Whether the player can use a title. Title 0 means no title, and is always available. */
export function isTitleAvailable(
    titleId: number,
    list: Readonly<Record<number, { readonly completed: number } | undefined>> = {},
    table = TitleUnlockTable,
): boolean {
    return titleId === 0 || (table[titleId]?.achievements.some(({ id }) => Number(list[id]?.completed) > 0) ?? false);
}
