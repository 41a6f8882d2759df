// What is known of the creatures that follow the player. `src/player/company` keeps it, and tells of changes.

export interface PetRecord {
    GID: number;
    name: string;
    job: number;
    clevel: number;
    /** The pet's intimacy with its owner, 0 to 1000. */
    friendly: number;
    hungry: number;
    oldHungry: number;
    lastTalk: number;
    /** The id of the item that the pet wears; 0 for none. */
    accessory: number;
    /** Not 0 once the owner has named the pet, which can't be renamed then. */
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
    /** The attack range in cells. */
    ATKRange: number;
}

export interface HomunculusRecord extends FighterRecord {
    szName: string;
    /** How often the homunculus has been renamed. */
    bModified: number;
    nLevel: number;
    /** How well fed the homunculus is, 0 to 100. */
    nFullness: number;
    /** The intimacy with the owner, 0 to 1000. */
    nRelationship: number;
    exp: number;
    maxEXP: number;
}

export interface MercenaryRecord extends FighterRecord {
    name: string;
    level: number;
    /** When the contract ends, in seconds since 1970. */
    ExpireDate: number;
    approval_monster_kill_counter: number;
    faith: number;
}
