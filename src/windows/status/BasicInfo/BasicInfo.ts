/*
 * Builds the layouts of the basic information window and hands them to one selector. Each layout
 * is an options object, which `createBasicInfoWindow` turns into a registered window as this
 * module loads. The selector's `common` table is keyed by client date, and its `job` table by job
 * class, with a default in both.
 */
import { UIVersionSelector } from '../../../ui/window/UIVersionSelector';
import { createBasicInfoWindow } from './createBasicInfoWindow';
import { GRID_MENU, ICON_MENU, SIDE_MENU, STRIP_MENU } from './menuStyles';

const BACKGROUND = 'basic_interface/basewin_bg2.bmp';

const BasicInfoV0 = createBasicInfoWindow({
    name: 'BasicInfoV0',
    title: 'Basic Info',
    background: 'basic_interface/basewin_bg.bmp',
    miniBackground: 'basic_interface/basewin_mini.bmp',
    menu: SIDE_MENU,
    reduceDefault: false,
    barScale: 0.77,
});

export const BasicInfoV1 = createBasicInfoWindow({
    name: 'BasicInfoV1',
    background: BACKGROUND,
    menu: STRIP_MENU,
    hasViewToggle: true,
    infoOpensWinStats: false,
});

const BasicInfoV3 = createBasicInfoWindow({ name: 'BasicInfoV3', background: BACKGROUND, menu: ICON_MENU });

/**
 * The shared grid menu minus `repute`. The spread makes a new object, so V5 keeps the full list.
 */
export const BasicInfoV4 = createBasicInfoWindow({
    name: 'BasicInfoV4',
    background: BACKGROUND,
    menu: { ...GRID_MENU, keys: GRID_MENU.keys.filter((key) => key !== 'repute') },
    topbarDblClick: true,
    buttonsEvent: 'click',
});

/**
 * The one layout with an AP gauge; `Fourth_Class` jobs get it whatever the date table says.
 */
export const BasicInfoV5 = createBasicInfoWindow({
    name: 'BasicInfoV5',
    background: 'basic_interface/w_basewin_bg2.bmp',
    menu: GRID_MENU,
    topbarDblClick: true,
    buttonsEvent: 'click',
    hasApBar: true,
});

/** The window with the player's most important values and the main menu. `chooseBasicInfo` chooses its layout. */
export const BasicInfo = UIVersionSelector.getUIController('BasicInfo', {
    default: BasicInfoV0,
    common: { 20_090_601: BasicInfoV1, 20_160_101: BasicInfoV3, 20_180_124: BasicInfoV4, 20_200_520: BasicInfoV5 },
    job: { Fourth_Class: BasicInfoV5, default: BasicInfoV4 },
});
