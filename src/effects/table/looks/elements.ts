import type { OwnPicture } from '../../drawing/ownPictures';

/** An element or material of effects. All shapes use its colour and its small picture. */
export interface Element {
    readonly tint: { readonly red: number; readonly green: number; readonly blue: number };
    readonly grain: OwnPicture;
}

const made = (grain: OwnPicture, red: number, green: number, blue: number): Element => ({
    grain,
    tint: { red, green, blue },
});

export const ELEMENTS = {
    fire: made('flame', 1, 0.42, 0.08),
    ice: made('shard', 0.55, 0.85, 1),
    water: made('drop', 0.2, 0.5, 1),
    wind: made('gust', 0.45, 1, 0.7),
    thunder: made('spark', 1, 0.92, 0.3),
    earth: made('rock', 0.85, 0.58, 0.3),
    poison: made('bubble', 0.7, 0.25, 0.95),
    holy: made('cross', 1, 0.88, 0.45),
    dark: made('skull', 0.42, 0.12, 0.6),
    soul: made('wisp', 0.75, 0.6, 1),
    plant: made('leaf', 0.4, 0.95, 0.3),
    blood: made('blood', 1, 0.12, 0.18),
    love: made('heart', 1, 0.5, 0.8),
    star: made('star', 1, 0.95, 0.65),
    sound: made('tune', 0.95, 0.6, 1),

    // Things that are thrown or that break.
    steel: made('blade', 0.62, 0.72, 0.95),
    axe: made('axe', 0.62, 0.72, 0.95),
    knife: made('shuriken', 0.5, 0.58, 0.8),
    shield: made('buckler', 0.55, 0.7, 1),
    gold: made('coin', 1, 0.8, 0.25),
    bomb: made('bomb', 1, 0.35, 0.06),
    glass: made('bottle', 1, 0.45, 0.5),
    paper: made('card', 1, 0.9, 0.7),
    machine: made('gear', 0.75, 0.82, 0.92),
} satisfies Record<string, Element>;

export type ElementName = keyof typeof ELEMENTS;
