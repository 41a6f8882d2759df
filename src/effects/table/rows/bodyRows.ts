import { getRandomJoke, getRandomScream } from '../../../db/lookups/contents';
import { EffectIds as Ids } from '../../../db/tables/skills/EffectIds';
import type { EffectRows } from '../../EffectPart';
import {
    fullTurn,
    motionBlur,
    playSounds,
    quake,
    quarterTurn,
    quickeningSpin,
    resize,
    resizeOver,
    speak,
} from '../behaviours/actions';
import { blueDip, flash, flicker, redFadeIn, redPulse, shimmer, withHalo, yellowFadeIn } from '../behaviours/flashes';

/** Effects without a known picture. They change their owner, shake the camera or play sounds. */
export const bodyRows: EffectRows = {
    [Ids.EF_METEORSTORM]: [quake(600)],
    [Ids.EF_CRASHEARTH]: [quake(350)],
    [Ids.EF_SUI_EXPLOSION]: [quake(0, 200)],
    [Ids.EF_POTION_BERSERK]: [quake(200, 200)],
    [Ids.EF_CHEMICAL2]: [quake(132)],
    [Ids.EF_PRESSURE]: [quake(500)],
    [Ids.EF_FALCONASSAULT]: [quake(300)],
    [Ids.EF_CHEMICAL2DASH]: [quake(132)],
    [Ids.EF_ACIDDEMON]: [quake(200)],
    [Ids.EF_SCREEN_QUAKE]: [quake(0, 200)],
    [Ids.EF_NPC_EARTHQUAKE]: [{ ...quake(), duplicate: 3, timeBetweenDupli: 35 }],
    [Ids.EF_DRAGONFEAR]: [quake()],
    quake: [quake()],
    quake_magnum: [quake(0, 50)],

    [Ids.EF_ENERGYDRAIN]: [flash(blueDip(500)), flash(blueDip(), 'otherEntity')],
    '339_beforecast': [flash(redPulse())],
    [Ids.EF_TRANSBLUEBODY]: [flash(withHalo(blueDip(500)))],
    [Ids.EF_MAGICCRASHER]: [
        {
            ...flash({ delayMs: 500, endMs: 1000, paint: shimmer(() => 0.6) }),
            wav: 'effect/\xb8\xc5\xc1\xf7 \xc5\xa9\xb7\xa1\xbd\xac', // 매직 크래쉬
        },
        quake(300),
    ],
    [Ids.EF_PORTAL5]: [flash(yellowFadeIn())],
    [Ids.EF_MAGICCRASHER2]: [{ ...flash({ endMs: 1000, paint: shimmer() }), wav: 'effect/swordman_provoke' }],
    [Ids.EF_TETRACASTING]: [flash({ paint: shimmer(() => 0.5 + Math.random() / 2) })],
    1111: [flash(redFadeIn())],
    ef_rush_windmill: [flash(flicker([1, 1, 1, 0.4]))],
    ef_swing_dance: [flash(flicker([1, 0.1, 0.5, 0.4]))],

    [Ids.EF_SONICBLOWHIT]: [quarterTurn()],
    [Ids.EF_CASTSPIN]: [quickeningSpin()],
    [Ids.EF_CASTSPIN2]: [fullTurn()],
    ef_moonslasher: [{ wav: 'effect/lg_moonslasher' }, fullTurn()],
    ef_windmill: [{ wav: 'effect/sr_windmill' }, fullTurn()],

    [Ids.EF_BABYBODY]: [resizeOver(2.5, 300)],
    [Ids.EF_BABYBODY2]: [resize(2.5)],
    [Ids.EF_GIANTBODY]: [resizeOver(7.5, 300)],
    [Ids.EF_GIANTBODY2]: [resize(7.5)],
    [Ids.EF_MAKEBLUR]: [motionBlur()],

    [Ids.EF_TALK_FROSTJOKE]: [speak(() => getRandomJoke())],
    [Ids.EF_TALK_SCREAM]: [speak(() => getRandomScream())],
    maximize_power_sounds: [
        playSounds(
            [1, 'effect/black_maximize_power_circle.wav'],
            [550, 'effect/black_maximize_power_sword.wav'],
            [700, 'effect/black_maximize_power_sword.wav'],
            [950, 'effect/black_maximize_power_sword_bic.wav'],
        ),
    ],

    [Ids.EF_HASTEUP]: [{ wav: 'effect/black_adrenalinerush_b' }],
    '98_beforecast': [{ wav: 'effect/black_adrenalinerush_a' }],
    [Ids.DROPEFFECT_PINK]: [{ wav: 'effect/drop_pink' }],
    ef_em_diamond_storm: [{ wav: 'effect/em_diamond_storm' }],
};
