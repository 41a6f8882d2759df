/** A map in a picture of the world, in pixels of a frame of 1280 by 1024. */
export interface WorldMapArea {
    id: string;
    /** First episode in which the map exists. */
    ep_from: number;
    /** The episode since which the map no longer exists. */
    ep_to: number;
    name: string;
    top: number;
    left: number;
    width: number;
    height: number;
    /** The map's number in the game's world table. */
    index?: number;
    /** 0 for a map; 1 for a dungeon of the map with the same index. */
    type?: number;
    moblevel?: string;
}

export interface WorldMapPicture {
    /** File name of the picture. */
    id: string;
    ep_from: number;
    ep_to: number;
    name: string;
    maps: WorldMapArea[];
}

type Rectangle = readonly [top: number, left: number, width: number, height: number];

function area(id: string, name: string, ep_from: number, ep_to: number, rectangle: Rectangle): WorldMapArea {
    const [top, left, width, height] = rectangle;
    return { id, ep_from, ep_to, name, top, left, width, height };
}

/** The pictures of the world map. The game's own files replace this list. */
export const WorldMapList: WorldMapPicture[] = [
    {
        id: 'worldmap.jpg',
        ep_from: 0,
        ep_to: 99,
        name: 'Midgard',
        maps: [
            area('hu_fild01', 'Hugel Field 01 - Entrance to Thanatos Tower', 10.3, 99, [0, 695, 57, 57]),
            area('hu_fild03', 'Hugel Field 03 - Royal Hunting Ground', 10.3, 13.1, [0, 811, 59, 57]),
            area('yuno_fild06', 'Yuno Field 06 - El Mes Plateau', 10.12, 99, [58, 707, 45, 58]),
            area('moc_fild04', 'Morroc Field 04 - Sograt Desert', 0, 12, [785, 777, 57, 59]),
            area('izlu2dun', 'Byalan Island', 0, 99, [644, 928, 20, 21]),
        ],
    },
    { id: 'worldmap_localizing1.bmp', ep_from: 6, ep_to: 99, name: 'Eastern Kingdoms', maps: [] },
    {
        id: 'worldmap_localizing2.bmp',
        ep_from: 12,
        ep_to: 99,
        name: 'Far Lands',
        maps: [area('moscovia', 'Moscovia', 12, 99, [332, 394, 110, 110])],
    },
    {
        id: 'worldmap_dimension.bmp',
        ep_from: 13.1,
        ep_to: 99,
        name: 'New World',
        maps: [
            area('spl_fild01', 'Splendide Field 01', 13.1, 99, [455, 483, 91, 91]),
            area('spl_fild02', 'Splendide Field 02', 13.1, 99, [544, 483, 91, 91]),
            area('spl_fild03', 'Splendide Field 03', 13.2, 99, [636, 483, 91, 91]),
        ],
    },
];
