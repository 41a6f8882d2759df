import { UIVersionSelector } from '../../../ui/window/UIVersionSelector';
import { WorldMap } from '../WorldMap/WorldMap';
import { createMiniMapWindow } from './createMiniMapWindow';
import styles from './MiniMap.css?raw';
import phoneStyles from './MiniMap.phone.css?raw';

const CANVAS = '<canvas width="128" height="128"></canvas>';

function createButton(name: string, label: string, sign: string): string {
    const [normal, hover, pressed] = [1, 2, 3].map((state) => `minimap/i_${name}_${state}.bmp`);
    return `<button class="${name}" aria-label="${label}" data-sign="${sign}"
        data-background="${normal}" data-hover="${hover}" data-down="${pressed}"></button>`;
}

const PlainMiniMap = createMiniMapWindow({
    name: 'MiniMap',
    styles,
    markup: `<div id="minimap">${CANVAS}
        <button class="plus" aria-label="Zoom in" data-sign="+"
            data-background="map/map_plus0.bmp" data-hover="map/map_plus1.bmp"></button>
        <button class="minus" aria-label="Zoom out" data-sign="–" data-background="map/map_minus0.bmp"></button>
    </div>`,
});

export const MiniMapV2 = createMiniMapWindow({
    name: 'MiniMapV2',
    styles,
    phoneStyles,
    markup: `<div id="MiniMapV2">${CANVAS}
        <div class="info_container">
            ${createButton('object', 'Services', 'i')}
            <div class="coordinates"><span class="coord x">0</span> <span class="coord y">0</span></div>
            ${createButton('plus', 'Zoom in', '+')}
            ${createButton('minus', 'Zoom out', '–')}
            ${createButton('mini', 'Mini map', '·')}
            ${createButton('viewon', 'World map', 'W')}
        </div>
    </div>`,
    worldMap: { toggle: () => WorldMap.toggle() },
    townInfoToggle: true,
    coordinates: true,
    arrowShadow: true,
});

/** The small map in the corner of the screen. */
export const MiniMap = UIVersionSelector.getUIController('MiniMap', {
    default: PlainMiniMap,
    common: { 20_180_124: MiniMapV2 },
});

// The party window may ask for a member's colour before a layout of the mini map is chosen. It then gets white.
Object.defineProperty(MiniMap, 'getMemberColor', {
    value: (AID: number): string => MiniMap.getUI()?.getMemberColor(AID) ?? 'white',
});
