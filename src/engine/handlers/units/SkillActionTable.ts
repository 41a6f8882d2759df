/*
 * Chooses and starts the animation that a caster plays for a skill. ROWS groups skills by pose
 * factory and is flattened at load into a table keyed by skill id, with three defaults beside it.
 * takeSkillPose looks up the factory, calls it with the caster, the tick and the optional attack
 * time, and passes the resulting record to the caster. Most factories chain a first action to a
 * follow-up loop, so the caster returns to a resting stance. The table is fixed after loading;
 * what changes is the caster.
 */
import { getAttackSlice } from '../../../db/lookups/looks/attackMotions';
import { isDoram } from '../../../db/lookups/looks/classIds';
import { isMonk } from '../../../db/lookups/looks/jobFamilies';
import { SKID } from '../../../db/tables/skills/SKID';
import type { Entity } from '../../../entities/Entity';
import type { ActionRecord, ActionTable } from '../../../entities/entityTypes';
import { holdFrame, loop, playOnce } from './poses';

type ActionName = keyof ActionTable;
/**
 * Ties ROWS to the keys of SKID, so a misspelt skill name fails to compile.
 */
type SkillName = keyof typeof SKID;
/** Creates the action that a caster plays for a skill at a game tick. */
type PoseFactory = (caster: Entity, tick: number, attackMT?: number) => ActionRecord;

/**
 * Lower bound for the time added to the tick of a follow-up, used when the attack time is missing
 * or very short.
 */
const LEAST_HOLD_MS = 400;
const BLADE_STOP_MS = 3000;
const HELD_POSE_MS = 1000;
const VOLLEY_FRAME_MS = 30;
const SHOWER_FRAME_MS = 50;
const SONG = { frame: 1, length: 3, speed: 250 };

/** An entity stands idle in place of any action that it lacks. */
function makeMotionAction(name: ActionName = 'SKILL', followUp: ActionName = 'IDLE'): PoseFactory {
    // With no attack time or one of 250, the follow-up gets tick + 400; with 600 it gets tick +
    // 600.
    return ({ ACTION }, tick, attackMT = 0) =>
        playOnce(ACTION[name], loop(ACTION[followUp], tick + Math.max(attackMT, LEAST_HOLD_MS)));
}

/**
 * Differs from a plain motion in its follow-up: the caster ends in the fighting stance, not idle.
 */
const makeAttackAction = (name: ActionName = 'ATTACK') => makeMotionAction(name, 'READYFIGHT');

/** Plays only some frames of the attack, for classes whose attack consists of several blows. */
function makeSliceAction(frame: number, length: number): PoseFactory {
    // The slices used in ROWS join up: (5, 4) covers frames 5 to 8, (9, 4) covers 9 to 12 and (13,
    // 2) covers 13 and 14. CH_CHAINCRUSH, with (5, 8), spans the first two.
    return (caster, tick, attackMT) => {
        const job = Number(caster._job);
        // A negative job counts as sliced without a lookup. For other jobs the weapon is raised to
        // at least 0 before the lookup.
        const hasSlices = job < 0 || getAttackSlice(job, Math.max(caster.weapon, 0));
        // Without slices the spread adds nothing and the whole attack plays. The range must come
        // last to override the values of the base action.
        return { ...makeAttackAction()(caster, tick, attackMT), ...(hasSlices && { frame, length }) };
    };
}

/** Holds a frame. If the cast is interrupted, the pose ends with it. */
function makeHeldPose(name: ActionName, frame: number): PoseFactory {
    // The 'cast' cause is the same word that takeSkillPose passes to pose.end, so change both
    // together. The attack time plays no part here.
    return ({ ACTION }, tick) => ({
        ...holdFrame(ACTION[name], frame),
        next: loop(ACTION.READYFIGHT, tick + HELD_POSE_MS),
        cause: 'cast',
    });
}

/** Plays one normal swing, followed by fast ones. */
function makeVolley(swings: number): PoseFactory {
    return ({ ACTION }) => {
        // The chain is built from its end, because each record holds the one that follows it.
        let next = loop(ACTION.READYFIGHT);
        // Counting from 1 leaves room for the normal swing added on return: makeVolley(9) wraps 8
        // fast swings here and makes 9 in all.
        for (let swing = 1; swing < swings; swing++)
            next = { ...playOnce(ACTION.ATTACK, next), speed: VOLLEY_FRAME_MS };
        // The outermost record plays first and keeps the normal speed.
        return playOnce(ACTION.ATTACK, next);
    };
}

const idlePose: PoseFactory = ({ ACTION }) => loop(ACTION.IDLE);
/**
 * SONG is spread last so that its frame range and speed replace those of the loop.
 */
const songLoop: PoseFactory = ({ ACTION }) => ({ ...loop(ACTION.SKILL), ...SONG });
/**
 * Passes all arguments on, so the attack time still counts. The new speed applies to the swing
 * alone, not to the follow-up.
 */
const arrowShower: PoseFactory = (...report) => ({ ...makeAttackAction()(...report), speed: SHOWER_FRAME_MS });
/**
 * Unlike makeHeldPose, this sets no cause and returns to idle, after 3000 ms.
 */
const bladeStop: PoseFactory = ({ ACTION }, tick) => ({
    ...holdFrame(ACTION.SKILL, 3),
    next: loop(ACTION.IDLE, tick + BLADE_STOP_MS),
});

// biome-ignore format: a row's skills read best as running text
const ROWS: readonly (readonly [pose: PoseFactory | false, skills: readonly SkillName[]])[] = [
    [idlePose, [
        'AL_INCAGI', 'CASH_INCAGI', 'ST_CHASEWALK', 'CH_SOULCOLLECT', 'MO_CALLSPIRITS', 'MO_ABSORBSPIRITS',
        'MO_BODYRELOCATION', 'MO_STEELBODY', 'MO_EXPLOSIONSPIRITS', 'MO_KITRANSLATION', 'SR_CURSEDCIRCLE',
        'SR_LIGHTNINGWALK', 'SR_RAISINGDRAGON', 'SR_GENTLETOUCH', 'SR_ASSIMILATEPOWER', 'SR_POWERVELOCITY',
        'SR_GENTLETOUCH_QUIET', 'SR_GENTLETOUCH_CURE', 'SR_GENTLETOUCH_ENERGYGAIN', 'SR_GENTLETOUCH_CHANGE',
        'SR_GENTLETOUCH_REVITALIZE',
    ]],
    [makeMotionAction('SKILL'), ['AL_BLESSING', 'CASH_BLESSING']],
    [makeAttackAction('ATTACK'), [
        'SM_BASH', 'SM_MAGNUM', 'KN_PIERCE', 'KN_BRANDISHSPEAR', 'KN_SPEARSTAB', 'KN_BOWLINGBASH', 'BS_HAMMERFALL',
        'AC_CHARGEARROW', 'RG_BACKSTAP', 'RG_RAID', 'RG_INTIMIDATE', 'CR_SHIELDCHARGE', 'CR_HOLYCROSS',
        'BA_MUSICALSTRIKE', 'DC_THROWARROW', 'NPC_DARKCROSS', 'LK_SPIRALPIERCE', 'LK_HEADCRUSH', 'LK_JOINTBEAT',
        'HW_MAGICPOWER', 'PA_SACRIFICE', 'ASC_METEORASSAULT', 'TK_STORMKICK', 'TK_DOWNKICK', 'TK_TURNKICK',
        'TK_COUNTER', 'TK_JUMPKICK', 'CR_ACIDDEMONSTRATION', 'GS_TRIPLEACTION', 'GS_BULLSEYE', 'GS_TRACKING',
        'GS_DISARM', 'GS_PIERCINGSHOT', 'GS_RAPIDSHOWER', 'GS_DESPERADO', 'GS_DUST', 'GS_FULLBUSTER', 'GS_SPREADATTACK',
        'GS_GROUNDDRIFT', 'NJ_HUUMA', 'NJ_KASUMIKIRI', 'NJ_KIRIKAGE', 'NJ_ISSEN', 'RK_SONICWAVE', 'RK_HUNDREDSPEAR',
        'RK_WINDCUTTER', 'RK_IGNITIONBREAK', 'RK_DRAGONBREATH', 'GC_DARKILLUSION', 'GC_COUNTERSLASH', 'GC_WEAPONCRUSH',
        'GC_VENOMPRESSURE', 'GC_PHANTOMMENACE', 'GC_ROLLINGCUTTER', 'GC_CROSSRIPPERSLASHER', 'NC_PILEBUNKER',
        'NC_VULCANARM', 'NC_FLAMELAUNCHER', 'NC_COLDSLOWER', 'NC_ARMSCANNON', 'NC_POWERSWING', 'NC_AXETORNADO',
        'SC_FATALMENACE', 'LG_CANNONSPEAR', 'LG_MOONSLASHER', 'LG_BANISHINGPOINT', 'LG_TRAMPLE', 'LG_SHIELDPRESS',
        'LG_PINPOINTATTACK', 'LG_RAGEBURST', 'LG_OVERBRAND', 'LG_RAYOFGENESIS', 'LG_EARTHDRIVE', 'AC_DOUBLE',
        'HT_PHANTASMIC', 'SN_SHARPSHOOTING', 'RA_ARROWSTORM', 'RA_AIMEDBOLT', 'SC_TRIANGLESHOT',
    ]],
    [makeAttackAction('ATTACK1'), [
        'KN_SPEARBOOMERANG', 'CR_SHIELDBOOMERANG', 'AM_DEMONSTRATION', 'AM_ACIDTERROR', 'AM_POTIONPITCHER',
        'AM_CANNIBALIZE', 'TF_SPRINKLESAND', 'TF_THROWSTONE', 'NJ_SYURIKEN', 'NJ_KUNAI', 'NJ_ZENYNAGE', 'ITM_TOMAHAWK',
        'AS_VENOMKNIFE', 'PA_SHIELDCHAIN', 'NC_AXEBOOMERANG', 'GN_SLINGITEM',
    ]],
    [makeAttackAction('ATTACK2'), ['TF_POISON', 'MC_MAMMONITE', 'MC_CARTREVOLUTION', 'GN_CART_TORNADO']],
    [makeAttackAction('ATTACK3'), ['ASC_BREAKER']],
    [makeMotionAction('PICKUP'), [
        'HT_LANDMINE', 'HT_ANKLESNARE', 'HT_SHOCKWAVE', 'HT_SANDMAN', 'HT_FLASHER', 'HT_FREEZINGTRAP', 'HT_BLASTMINE',
        'HT_CLAYMORETRAP', 'HT_REMOVETRAP', 'HT_TALKIEBOX', 'TF_PICKSTONE', 'BS_GREED', 'RA_ELECTRICSHOCKER',
        'RA_CLUSTERBOMB', 'RA_MAGENTATRAP', 'RA_COBALTTRAP', 'RA_MAIZETRAP', 'RA_VERDURETRAP', 'RA_FIRINGTRAP',
        'RA_ICEBOUNDTRAP',
    ]],
    [makeMotionAction('ACTION'), ['SN_SIGHT']],
    [makeMotionAction('READYFIGHT'), ['SM_ENDURE']],
    [makeHeldPose('PICKUP', 1), ['NJ_TATAMIGAESHI', 'SR_EARTHSHAKER']],
    [makeHeldPose('ATTACK', 0), ['KN_AUTOCOUNTER']],
    [makeHeldPose('SKILL', 4), ['MO_INVESTIGATE', 'MO_FINGEROFFENSIVE']],
    [bladeStop, ['MO_BLADESTOP']],
    [songLoop, [
        'DC_WINKCHARM', 'DC_FORTUNEKISS', 'DC_UGLYDANCE', 'DC_HUMMING', 'DC_DONTFORGETME', 'DC_SERVICEFORYOU',
        'BA_APPLEIDUN', 'BA_DISSONANCE', 'BA_WHISTLE', 'BA_ASSASSINCROSS', 'BA_POEMBRAGI', 'BD_LULLABY',
        'BD_RICHMANKIM', 'BD_ETERNALCHAOS', 'BD_DRUMBATTLEFIELD', 'BD_SIEGFRIED', 'CG_HERMODE', 'BD_RINGNIBELUNGEN',
        'BD_ROKISWEIL', 'BD_INTOABYSS', 'CG_MOONLIT', 'CG_MARIONETTE',
    ]],
    [arrowShower, ['AC_SHOWER']],
    [makeVolley(9), ['CG_ARROWVULCAN']],
    [makeVolley(8), ['AS_SONICBLOW']],
    [makeVolley(7), ['GC_CROSSIMPACT']],
    [makeSliceAction(5, 4), ['MO_TRIPLEATTACK', 'SR_DRAGONCOMBO']],
    [makeSliceAction(9, 4), ['MO_CHAINCOMBO', 'CH_TIGERFIST', 'SR_TIGERCANNON']],
    [makeSliceAction(13, 2), [
        'MO_COMBOFINISH', 'CH_PALMSTRIKE', 'SR_FALLENEMPIRE', 'SR_CRESCENTELBOW', 'SR_GATEOFHELL', 'MO_EXTREMITYFIST',
    ]],
    [makeSliceAction(5, 8), ['CH_CHAINCRUSH']],
    [makeSliceAction(0, 5), ['SR_SKYNETBLOW']],
    [makeSliceAction(0, 4), ['SH_CHUL_HO_SONIC_CLAW', 'SH_HOGOGONG_STRIKE']],
    [false, [
        'NV_BASIC', 'TF_BACKSLIDING', 'NV_TRICKDEAD', 'TK_READYSTORM', 'TK_READYDOWN', 'TK_READYTURN',
        'TK_READYCOUNTER', 'TK_HIGHJUMP', 'TK_DODGE', 'LK_TENSIONRELAX', 'NC_F_SIDESLIDE', 'NC_B_SIDESLIDE', 'SU_HIDE',
        'SU_STOOP',
    ]],
];

/** The caster's action by skill id; false if a skill doesn't change it. */
const SkillActionTable: Readonly<Record<number | string, PoseFactory | false | undefined>> = {
    DEFAULT: makeMotionAction(),
    DEFAULT_MONK: makeMotionAction('IDLE'),
    DEFAULT_DORAM: makeMotionAction('ATTACK2'),
    ...Object.fromEntries(ROWS.flatMap(([pose, skills]) => skills.map((name) => [SKID[name], pose]))),
};

function findDefault(job: number): string {
    // The Doram test comes first and would win if a job matched both families.
    if (isDoram(job)) return 'DEFAULT_DORAM';
    return isMonk(job) ? 'DEFAULT_MONK' : 'DEFAULT';
}

/** Plays the caster's action for a skill. Returns false for a caster who sits or is dead, and stays so. */
export function takeSkillPose(caster: Entity, skillId: number, tick: number, attackMT?: number): boolean {
    // This must precede any change, so that a refused skill leaves the current pose untouched.
    if (caster.isDead() || caster.action === caster.ACTION.SIT) return false;
    // Ends a pose tied to casting before the new action is set, and does so even for skills that
    // set none.
    caster.pose.end('cast');
    // The operator must be ?? and not ||, because false is a real entry. TK_HIGHJUMP finds false
    // and keeps it, whereas an unlisted skill finds undefined and takes the default for the
    // caster's job.
    const createPose = SkillActionTable[skillId] ?? SkillActionTable[findDefault(Number(caster.job))];
    if (createPose) caster.setAction(createPose(caster, tick, attackMT));
    // True means the caster was able to act, not that an action was set: a skill with a false
    // entry also ends here.
    return true;
}
