/** A map's name, and the banner that appears when the player enters it. */
export interface MapInfoRecord {
    displayName: string;
    notifyEnter?: boolean;
    backgroundBmp?: string | null;
    signName?: { mainTitle?: string | null; subTitle?: string | null } | null;
}

const copassRoom = (): MapInfoRecord => ({
    backgroundBmp: 'noname_s2',
    signName: { mainTitle: 'PvP Room Copass' },
    notifyEnter: true,
    displayName: 'PvP : Room Copass',
});

/**
 * Maps by the name of their world file. The game's map information replaces the records of all maps that it contains.
 */
export const MapInfo: Partial<Record<string, MapInfoRecord>> = {
    'xmas.rsw': {
        backgroundBmp: 'village',
        signName: { mainTitle: 'Lutie', subTitle: 'Snow Village' },
        notifyEnter: true,
        displayName: 'Lutie, the Snow Village',
    },
    'payon_in03.rsw': { displayName: 'Inside Payon' },
    'iz_ac01.rsw': {
        backgroundBmp: 'noname_s1',
        signName: { subTitle: 'Criatura Academy F1' },
        notifyEnter: true,
        displayName: 'Criatura Academy F1',
    },
    'pvp_n_2-5.rsw': copassRoom(),
    'pvp_n_4-5.rsw': copassRoom(),
    'pvp_n_8-5.rsw': copassRoom(),
};
