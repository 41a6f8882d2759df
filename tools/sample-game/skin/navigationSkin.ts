import { GLADE, MEADOW, ORCHARD } from '../art/land/groundPlans';
import { paintMap, paintWorld } from '../art/land/paintMaps';
import { at, layers } from './painters/arrange';
import { iconButton } from './painters/controls';
import { icon } from './painters/icons';
import { label } from './painters/label';
import { panel, plate } from './painters/surfaces';
import type { SkinRow, SkinTable } from './skinFiles';

/** Mini map, navigation, world map, the maps' banners, and the pictures that NPCs show. */
export const navigationSkin: SkinTable = [
    ...[MEADOW, GLADE, ORCHARD].map((plan): SkinRow => [`map/${plan.name}.bmp`, 256, 256, paintMap(plan)]),
    ['map/map_arrow.bmp', 14, 14, icon('arrow-big-up', 'red')],
    ['map/map_plus{0,1}.bmp', 12, 12, iconButton('plus')],
    ['map/map_minus0.bmp', 12, 12, iconButton('minus')],
    ['minimap/i_object_{1,2,3}.bmp', 16, 16, iconButton('map-pin')],
    ['minimap/i_plus_{1,2,3}.bmp', 16, 16, iconButton('plus')],
    ['minimap/i_minus_{1,2,3}.bmp', 16, 16, iconButton('minus')],
    ['minimap/i_mini_{1,2,3}.bmp', 16, 16, iconButton('square')],
    ['minimap/i_viewon_{1,2,3}.bmp', 16, 16, iconButton('map')],
    ['information/store.bmp', 14, 14, icon('shopping-bag', 'gold')],
    ['information/weaponshop.bmp', 14, 14, icon('sword', 'steel')],
    ['information/armorshops.bmp', 14, 14, icon('shield', 'steel')],
    ['information/smithy.bmp', 14, 14, icon('anvil', 'grey')],
    ['information/guide.bmp', 14, 14, icon('flag', 'blue')],
    ['information/inn.bmp', 14, 14, icon('bed', 'pink')],
    ['information/kafra.bmp', 14, 14, icon('package', 'wood')],
    ['navigation_interface/navisearch_{a,b,c}.bmp', 30, 18, iconButton('search')],
    ['worldmap.jpg', 640, 512, paintWorld()],
    ['display_mapname/field.png', 250, 95, layers(at(25, 24, 200, 48, plate('teal')))],
    ['illust/hvl_daily_01.bmp', 320, 200, layers(panel(), at(96, 36, 128, 128, icon('calendar-check', 'gold')))],
    [
        'illust/meadow_guide.bmp',
        120,
        150,
        layers(panel(), at(12, 12, 96, 96, icon('compass', 'gold')), at(0, 116, 120, 24, label('GUIDE', { scale: 2 }))),
    ],
];
