/*
 * Describes each picture by a name, a size and a painter, for skinFiles to paint. The mesbtn
 * buttons come from one array of name, icon and tint, so a new one needs just an entry there.
 * Backgrounds are stacked with `layers`, where a later painter covers an earlier one, and `at`
 * limits a painter to a rectangle. The trade window uses one helper twice, once for each half.
 */
import { at, layers } from './painters/arrange';
import { button, iconButton } from './painters/controls';
import { icon } from './painters/icons';
import { label } from './painters/label';
import { border, fill, paper, plate, titleBar } from './painters/surfaces';
import type { SkinTable } from './skinFiles';

// biome-ignore format: one button a row
const LIST_BUTTONS = [
    ['01', 'mail', 'teal'],
    ['02', 'message-circle', 'teal'],
    ['03', 'ellipsis', 'grey'],
    ['04', 'settings', 'wood'],
    ['05', 'user-x', 'red'],
    ['06', 'lock', 'orange'],
    ['07', 'lock-open', 'grey'],
    ['08', 'users', 'green'],
    ['09', 'log-out', 'red'],
    ['010', 'user-plus', 'green'],
    ['011', 'list-ordered', 'blue'],
    ['partymaster_01', 'compass', 'purple'],
] as const;

/**
 * Half of the trade window, shifted by `left`. The window is 560 wide, so the halves start 280
 * apart, at 1 and 281; their frames take 277 pixels each, up to 278 and 558. The label begins at y
 * 311, just below the frame, which ends at 2 + 307 = 309.
 */
const tradeSide = (left: number) =>
    layers(at(left, 2, 277, 307, border('sand', 1)), at(left + 234, 311, 30, 13, label('Zeny')));

/** The party and friend list, the trade and the clan. */
export const socialSkin: SkinTable = [
    ['btn_disband{,_a,_b}.bmp', 64, 20, button('Disband')],
    ['guild_helper/create_guild{,_a,_b}.bmp', 71, 20, button('Found one')],
    ['guild_helper/btn_ok{,_a,_b}.bmp', 42, 20, button('OK')],
    ...LIST_BUTTONS.map(
        ([name, shape, tint]) =>
            [`basic_interface/mesbtn_${name}{,_a,_b}.bmp`, 26, 20, iconButton(shape, tint)] as const,
    ),
    ['basic_interface/mesbtn_mid.bmp', 12, 20, titleBar()],
    ['basic_interface/grp_leader.bmp', 12, 12, icon('star', 'gold')],
    ['basic_interface/btn_ok{,_a,_b}.bmp', 42, 20, button('OK')],
    ['renewalparty/bg_partymember.bmp', 48, 19, plate('wood')],
    ['renewalparty/ico_partycrown.bmp', 25, 25, at(5, 5, 14, 14, icon('crown', 'gold'))],
    ['renewalparty/icon_jobs_{0,4218}_die.bmp', 25, 25, iconButton('skull', 'grey')],
    ['renewalparty/icon_party_me.bmp', 26, 12, layers(plate('gold'), label('me'))],
    ['renewalparty/icon_party_on.bmp', 26, 12, layers(plate('green'), label('on'))],
    ['renewalparty/icon_party_off.bmp', 26, 12, layers(plate('steel'), label('off'))],
    ['renewalparty/img_partymini_bg.tga', 150, 38, layers(fill('dark'), border('wood', 1))],

    ['basic_interface/exchange_bg2.bmp', 560, 363, layers(paper(), tradeSide(1), tradeSide(281))],
    ['btn_exchange{,_a,_b,_dis}.bmp', 42, 20, button('Trade', 'gold')],

    [
        'clan_system/clan_illust01.bmp',
        180,
        134,
        layers(fill('blue', 'green'), at(45, 22, 90, 90, icon('castle', 'sand'))),
    ],
    ['clan_system/clan_emblem01.bmp', 24, 24, icon('shield', 'red')],
];
