/*
 * Translates a status id into the display bit that stands for it, through a table built once when
 * the module loads. Several ids lead to one bit, so the bit alone does not tell which status set
 * it: OVERTHRUST, OVERTHRUSTMAX and SWOO all give OPT3.OVERTHRUST.
 */
import { StateConsts } from './StateConsts';

const { OPT3, Status } = StateConsts;

/** Statuses that share a bit look the same. */
const BITS: ReadonlyMap<number, number> = new Map([
    [Status.TWOHANDQUICKEN, OPT3.QUICKEN],
    [Status.SPEARQUICKEN, OPT3.QUICKEN],
    [Status.LKCONCENTRATION, OPT3.QUICKEN],
    [Status.ONEHANDQUICKEN, OPT3.QUICKEN],
    [Status.EXPLOSIONSPIRITS, OPT3.EXPLOSIONSPIRITS],
    [Status.STEELBODY, OPT3.STEELBODY],
    [Status.AURABLADE, OPT3.AURABLADE],
    [Status.BLADESTOP, OPT3.BLADESTOP],
    [Status.OVERTHRUST, OPT3.OVERTHRUST],
    [Status.OVERTHRUSTMAX, OPT3.OVERTHRUST],
    [Status.SWOO, OPT3.OVERTHRUST],
    [Status.ENERGYCOAT, OPT3.ENERGYCOAT],
    [Status.BERSERK, OPT3.BERSERK],
    [Status.MARIONETTE, OPT3.MARIONETTE],
    [Status.MARIONETTE_MASTER, OPT3.MARIONETTE],
    [Status.ASSUMPTIO, OPT3.ASSUMPTIO],
    [Status.ASSUMPTIO2, OPT3.ASSUMPTIO],
    [Status.SG_WARM, OPT3.WARM],
    [Status.SG_SUN_WARM, OPT3.WARM],
    [Status.SG_MOON_WARM, OPT3.WARM],
    [Status.SG_STAR_WARM, OPT3.WARM],
    [Status.KAITE, OPT3.KAITE],
    [Status.NJ_BUNSINJYUTSU, OPT3.BUNSIN],
    [Status.SOULLINK, OPT3.SOULLINK],
    [Status.PROPERTYUNDEAD, OPT3.UNDEAD],
    [Status.DA_CONTRACT, OPT3.CONTRACT],
    [Status.HALLUCINATIONWALK, OPT3.HALLUCINATIONWALK],
]);

/** The bit of `virtue` that a status sets: 0 without one. */
export function findOpt3Bit(statusId: number): number {
    // Zero means no status, so it returns before the lookup and causes no warning.
    if (!statusId) return 0;
    const bit = BITS.get(statusId);
    // An id without a row is reported but does not throw. The caller gets 0, which adds no bit
    // when combined with others by OR.
    if (bit === undefined) console.warn('toggleState: unknown state', statusId);
    return bit ?? 0;
}
