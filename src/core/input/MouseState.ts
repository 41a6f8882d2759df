const MOUSE_STATE = { NORMAL: 0, DRAGGING: 1, USESKILL: 2 } as const;

/** The pointer's position on the page and on the map. */
export const MouseState = {
    /**
     * The pointer's page position, and the scene's size. There is no pointer (-1) before a mouse has moved, nor after a
     * finger has left the map.
     */
    screen: { x: -1, y: -1, width: 0, height: 0 },
    /** The map cell under the pointer with its height; -1 when there is none. */
    world: { x: -1, y: -1, z: -1 },
    /** Whether the pointer is over the map view. */
    intersect: false,
    MOUSE_STATE,
    state: MOUSE_STATE.NORMAL as (typeof MOUSE_STATE)[keyof typeof MOUSE_STATE],
};
