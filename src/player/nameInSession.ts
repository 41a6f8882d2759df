/*
 * Turns fields of `Session` into accessors, so that code using them reaches the player's modules
 * and no second copy has to be kept in step. One helper builds the pairs that lead straight to a
 * field; zeny has its own pair, which depends on an entity being present.
 */
import { type PlayerNames, Session } from '../core/state/Session';
import { clan } from './company/clan';
import { homunculus, mercenary, pet } from './company/companions';
import { guild } from './company/guild';
import { party } from './company/party';
import { character } from './status/character';

interface Accessor<Value> {
    get(): Value;
    set(value: Value): void;
}

/**
 * The field is looked up at every access, so a value that the owner replaces later is seen too.
 */
const leadTo = <Owner, Field extends keyof Owner>(owner: Owner, field: Field): Accessor<Owner[Field]> => ({
    get: () => owner[field],
    set: (value) => {
        owner[field] = value;
    },
});

/**
 * Lets fields of `Session`, such as `zeny`, read and write the values in the modules that keep them. Called once when
 * the game starts.
 */
export function nameInSession(): void {
    // The mapped type makes compiling fail if a name of `PlayerNames` has no accessor here.
    const names: { readonly [Name in keyof PlayerNames]: Accessor<PlayerNames[Name]> } = {
        zeny: {
            get: () => (Session.Entity ? character.figures.zeny : 0),
            set: (zeny) => {
                if (Session.Entity) character.update({ zeny });
            },
        },
        petId: leadTo(pet, 'id'),
        pet: leadTo(pet, 'record'),
        homunId: leadTo(homunculus, 'id'),
        homun: leadTo(homunculus, 'record'),
        mercId: leadTo(mercenary, 'id'),
        mercenaryId: leadTo(mercenary, 'id'),
        mercenary: leadTo(mercenary, 'record'),
        hasParty: leadTo(party, 'exists'),
        isPartyLeader: leadTo(party, 'isLed'),
        hasGuild: leadTo(guild, 'exists'),
        guildPermission: leadTo(guild, 'rights'),
        guildName: leadTo(guild, 'name'),
        isGuildMaster: leadTo(guild, 'isLed'),
        hasClan: leadTo(clan, 'exists'),
    };
    // Existing configurable fields stay configurable, so a repeated call can define them again.
    Object.defineProperties(Session, names);
}
