/** A shop or service that the map windows mark, with its cell and the number of its icon (0 to 6). */
export interface TownMarker {
    Name: string;
    X: number;
    Y: number;
    Type: number;
}

/**
 * Markers by the name of the map without extension. The game's town information replaces the lists of all towns that it
 * contains.
 */
export const TownInfoTable: Partial<Record<string, TownMarker[]>> = {
    gef_fild10: [{ Name: 'Kafra Employee', X: 73, Y: 340, Type: 6 }],
    prontera: [{ Name: 'Kafra Employee', X: 146, Y: 89, Type: 6 }],
};
