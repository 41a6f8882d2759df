// What is known of the creatures that follow the player. `src/player/company` keeps it, and tells of changes.

export interface PetRecord {
    GID: number;
    name: string;
    job: number;
    clevel: number;
    /** Intimacy, 0 to 1000. */
    friendly: number;
    hungry: number;
    oldHungry: number;
    lastTalk: number;
    /** The item that it wears; 0 for none. */
    accessory: number;
    /** Not 0 once its owner has named it: then the name stays. */
    bModified: number;
}

export interface FighterRecord {
    atk: number;
    Matk: number;
    hit: number;
    critical: number;
    def: number;
    Mdef: number;
    flee: number;
    aspd: number;
    hp: number;
    maxHP: number;
    sp: number;
    maxSP: number;
    /** In cells. */
    ATKRange: number;
}

export interface HomunculusRecord extends FighterRecord {
    szName: string;
    /** How often it has been renamed. */
    bModified: number;
    nLevel: number;
    /** 0 to 100. */
    nFullness: number;
    /** 0 to 1000. */
    nRelationship: number;
    exp: number;
    maxEXP: number;
}

export interface MercenaryRecord extends FighterRecord {
    name: string;
    level: number;
    /** The end of the contract, in seconds since 1970. */
    ExpireDate: number;
    approval_monster_kill_counter: number;
    faith: number;
}
