/** A service that the map windows mark: where it stands and, from 0 to 6, which icon it has. */
export interface TownMarker {
    Name: string;
    X: number;
    Y: number;
    Type: number;
}

/** Markers by map name without extension; the game's town information replaces the lists of the towns it names. */
export const TownInfoTable: Partial<Record<string, TownMarker[]>> = {
    gef_fild10: [{ Name: 'Kafra Employee', X: 73, Y: 340, Type: 6 }],
    prontera: [{ Name: 'Kafra Employee', X: 146, Y: 89, Type: 6 }],
};
