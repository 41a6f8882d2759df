export const withoutGat = (mapName: string): string => mapName.replace(/\.gat$/i, '');

/** The name up to its first dot, by which a map's files and services are found. */
export const toBaseName = (mapName: string): string => mapName.split('.', 1)[0];

/** The name of a map for comparisons. The copies "_a" to "_d" of a map count as the map itself. */
export const normaliseMapName = (mapName: string): string =>
    withoutGat(mapName)
        .toLowerCase()
        .replace(/(?<=.)_[a-d]$/, '');
