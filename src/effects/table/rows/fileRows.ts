import { EffectIds as Ids } from '../../../db/tables/skills/EffectIds';
import type { EffectRows, StrPart } from '../../EffectPart';
import { safetyWallBands } from './ownLooks';

/** An animation whose textures lie beside it. */
const inFolder = (file: string): StrPart => ({
    type: 'STR',
    file,
    texturePath: file.slice(0, file.lastIndexOf('/') + 1),
});

/** Effects that play an animation, a sprite or a sound of the game's files. */
export const fileRows: EffectRows = {
    [Ids.EF_GLASSWALL]: [{ type: 'STR', file: 'effect/safetywall' }],
    [Ids.EF_GLASSWALL2]: [{ type: 'STR', file: 'safetywall', repeat: false }, ...safetyWallBands()],
    [Ids.EF_ANGELUS]: [{ type: 'STR', file: 'angelus', min: 'jong_mini', attachedEntity: true }],
    [Ids.EF_WINDHIT]: [{ type: 'STR', file: 'windhit%d', wav: '_hit_fist%d', rand: [1, 3], attachedEntity: true }],
    [Ids.EF_CURE]: [{ type: 'STR', file: 'cure', min: 'cure_min', attachedEntity: true }],
    [Ids.EF_STORMGUST]: [{ type: 'STR', file: 'stormgust', min: 'storm_min' }],
    [Ids.EF_MAXPOWER]: [{ type: 'STR', file: 'maximizepower', min: 'maximize_min', attachedEntity: true }],
    ef_hn_overcoming_crisis: [inFolder('hyper_novice/hn_overcoming_crisis/overcoming_crisis/overcoming_crisis')],
    ef_ig_guard_stance: [
        {
            ...inFolder('imperial_guard/ig_guard_stance/new_guard_stance/new_guard_stance/new_guard_stance'),
            fallback: ['guard_stance/guard_stance/guard_stance'],
        },
    ],
    ef_dk_stormslash_hit: [
        {
            ...inFolder('dragon_knight/dk_stormslash/stormslash/stormslash_%d'),
            min: 'dragon_knight/dk_stormslash/stormslash/min_stormslash_%d',
            fallback: ['stormslash/stormslash/stormslash_%d'],
            rand: [1, 5],
        },
    ],

    [Ids.EF_NEW_SUCCESS]: [inFolder('grade_enchant/new_success/new_success')],
    [Ids.EF_NEW_FAILURE]: [inFolder('grade_enchant/new_failed/new_failed')],
    [Ids.EF_NEW_INTRO]: [inFolder('grade_enchant/new_intro/new_intro')],
    [Ids.EF_UI_ENCHANT_INTRO_YELLOW]: [inFolder('ui_enchant/ui_intro_yellow/ui_intro_yellow')],
    [Ids.EF_UI_ENCHANT_SUCCESS]: [inFolder('ui_enchant/ui_enchant_success/ui_enchant_success')],
    [Ids.EF_UI_ENCHANT_FAIL]: [inFolder('ui_enchant/ui_fail/ui_enchant_fail')],
    [Ids.EF_UI_ENCHANT_INTRO_BLUE]: [inFolder('ui_enchant/ui_intro_blue/ui_intro_blue')],
    [Ids.EF_UI_ENCHANT_UP_SUCCESS]: [inFolder('ui_enchant/ui_levelup_success/ui_levelup_success')],
    [Ids.EF_UI_ENCHANT_UP_FAIL]: [inFolder('ui_enchant/ui_fail/ui_levelup_fail')],
    [Ids.EF_UI_ENCHANT_INTRO_GREEN]: [inFolder('ui_enchant/ui_intro_green/ui_intro_green')],
    [Ids.EF_UI_ENCHANT_RESET_SUCCESS]: [inFolder('ui_enchant/ui_reset_success/ui_reset_success')],
    [Ids.EF_UI_ENCHANT_RESET_FAIL]: [inFolder('ui_enchant/ui_fail/ui_reset_fail')],

    [Ids.EF_BLESSING]: [
        {
            type: 'SPR',
            file: '\xc3\xe0\xba\xb9', // 축복
            frame: 0,
            delayFrame: 30,
            repeat: true,
            duration: 1500,
            stackable: true,
            head: true,
            yOffset: -120,
            attachedEntity: true,
        },
    ],
    spear_hit_sound: [{ wav: '_hit_spear' }],
    [Ids.EF_POISONHIT]: [{ type: 'SPR', file: 'poisonhit' }],
    [Ids.EF_ITEM_THUNDER]: [{ type: 'SPR', file: 'item_thunder', attachedEntity: true }],
    [Ids.EF_M02]: [{ type: 'SPR', file: 'm_ef02', direction: true, attachedEntity: true }],
    [Ids.EF_NPC_STOP2]: [{ type: 'SPR', file: 'cconfine', stopAtEnd: true, attachedEntity: true }],
    [Ids.EF_BAKURETSU_HADOU]: [{ type: 'SPR', file: 'bakuretsu_hadou/bakuretsu_hadou', attachedEntity: true }],
    [Ids.EF_DIGITAL_SPACE]: [{ type: 'SPR', file: 'digital_space/digital_space', attachedEntity: true }],

    [Ids.EF_WATERFALL]: [{ type: 'WATERFALL', variant: 'large', vertical: false }],
    [Ids.EF_WATERFALL_90]: [{ type: 'WATERFALL', variant: 'large', vertical: true }],
    [Ids.EF_WATERFALL_SMALL]: [{ type: 'WATERFALL', variant: 'small', vertical: false }],
    [Ids.EF_WATERFALL_SMALL_90]: [{ type: 'WATERFALL', variant: 'small', vertical: true }],
    [Ids.EF_WATERFALL_T2]: [{ type: 'WATERFALL', variant: 'dark-large', vertical: false }],
    [Ids.EF_WATERFALL_T2_90]: [{ type: 'WATERFALL', variant: 'dark-large', vertical: true }],
    [Ids.EF_WATERFALL_SMALL_T2]: [{ type: 'WATERFALL', variant: 'dark-small', vertical: false }],
    [Ids.EF_WATERFALL_SMALL_T2_90]: [{ type: 'WATERFALL', variant: 'dark-small', vertical: true }],

    // These effects stay invisible, because the game's own data shows nothing for them.
    [Ids.EF_FIREFLY]: [{ type: 'FUNC', attachedEntity: true }],
    [Ids.EF_LEVEL99_4]: [{}],
    [Ids.EF_LEVEL99_5]: [{}],
    [Ids.EF_LEVEL99_6]: [{}],
    [Ids.EF_GRANDCROSS2]: [{}],
    [Ids.EF_BOTTOM_HERMODE]: [{}],
    [Ids.EF_BOTTOM_RUNNER]: [{}],
    [Ids.EF_BOTTOM_TRANSFER]: [{}],
    charge_attack: [{ attachedEntity: true }],
    white_pulse: [{ attachedEntity: true }],
    yellow_pulse: [{ attachedEntity: true }],
    black_pulse: [{ attachedEntity: true }],
};
