/*
 * Builds the DOM of one world: a background picture with connectors and boxes laid over it.
 * listSections decides which maps appear and as what kind, and each result becomes one box,
 * preceded by its connector if it has one. Positions are percentages of the 1280 by 1024 frame, so
 * resizing the view element rescales everything without building it again. The boxes carry their
 * map id and display name as data attributes, which the window reads for clicks and tooltips.
 */
import { getMapInfo, getMapName } from '../../../db/lookups/maps';
import type { WorldMapPicture } from '../../../db/tables/world/WorldMapList';
import { toBackground } from '../../../ui/elements/interfacePictures';
import { createElement } from '../../../ui/kit/createElement';
import { showPicture } from '../../../ui/kit/showPicture';
import {
    type Connector,
    FRAME_HEIGHT,
    FRAME_WIDTH,
    listSections,
    type Section,
    type WorldMapSettings,
} from './worldLayout';

const WORLD_WITH_AIRPLANE = 'worldmap';

/**
 * A box at 320 units stands at 25% of the width, whatever the size of the view in pixels.
 */
const across = (units: number) => `${(units / FRAME_WIDTH) * 100}%`;
const down = (units: number) => `${(units / FRAME_HEIGHT) * 100}%`;

/**
 * The length is a share of the width even for a steep line. This holds because the view keeps the
 * frame's proportions, so one unit is equally long in both directions and the angle stays true.
 */
function createConnector({ x, y, length, radians }: Connector): HTMLElement {
    const line = createElement('div', 'connector');
    Object.assign(line.style, { left: across(x), top: down(y), width: across(length), rotate: `${radians}rad` });
    return line;
}

/** The full records of maps are only loaded if the game shows the name of each map on arrival. */
const findMapName = (worldFile: string) => getMapInfo(worldFile)?.displayName || getMapName(worldFile, '');

function createSection({ area, kind }: Section, currentMap: string): HTMLElement {
    const { id, name, left, top, width, height, moblevel } = area;
    // Only plain maps are looked up by file name. Dungeon boxes use their own entry name without
    // its floor number, so "Cave 1" becomes "Cave".
    const displayName = kind === 'map' ? findMapName(`${id}.rsw`) : name.replace(' 1', '').trim();
    const section = createElement('div', `section ${kind}`);
    // The comparison is exact, so the caller must pass the current map without its ".gat" ending.
    section.classList.toggle('current', id === currentMap);
    Object.assign(section.dataset, { map: id, displayName });
    Object.assign(section.style, { left: across(left), top: down(top), width: across(width), height: down(height) });
    section.append(
        createElement('span', 'display-name', displayName),
        createElement('span', 'entry-name', name),
        createElement('span', 'map-id', id),
    );
    if (moblevel) section.append(createElement('span', 'level', moblevel));
    return section;
}

/** Creates a world's picture with a box for each of its maps. */
export function createWorldView(
    world: WorldMapPicture,
    pictureAddress: string,
    settings: WorldMapSettings,
    currentMap: string,
): HTMLElement {
    const view = createElement('div', 'view');
    view.style.backgroundImage = toBackground(pictureAddress);
    for (const section of listSections(world.maps, settings)) {
        if (section.connector) view.append(createConnector(section.connector));
        view.append(createSection(section, currentMap));
    }
    if (world.id === WORLD_WITH_AIRPLANE) {
        showPicture(view.appendChild(createElement('div', 'airplane')), 'worldview_interface/wv_airplen32.bmp');
    }
    return view;
}
