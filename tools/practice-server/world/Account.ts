import { randomBytes, randomInt } from 'node:crypto';
import type { AccountSettings } from '../settings';
import { Bag } from './Bag';
import { type CharacterSettings, Player } from './Player';
import type { World } from './World';

/** Proof of a login, which the client shows to the other servers and to the web addresses. */
interface Login {
    readonly authCode: number;
    readonly webToken: string;
}

export class Account {
    readonly id: number;
    readonly settings: AccountSettings;
    readonly characters: Player[] = [];
    readonly storage = new Bag(1, 600);
    pin?: string;
    login?: Login;
    /** The character that the map servers let in. */
    chosen?: Player;
    private readonly world: World;

    constructor(world: World, id: number, settings: AccountSettings) {
        this.world = world;
        this.id = id;
        this.settings = settings;
        this.pin = settings.pin;
        for (const [slot, character] of settings.characters.entries()) this.addCharacter({ slot, ...character });
    }

    logIn(): Login {
        this.login = { authCode: randomInt(1, 2 ** 31), webToken: randomBytes(8).toString('hex') };
        return this.login;
    }

    addCharacter(settings: CharacterSettings): Player {
        const character = new Player(this.world, this, settings);
        this.characters.push(character);
        return character;
    }
}
