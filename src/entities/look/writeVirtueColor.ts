import { StateConsts } from './StateConsts';

const { OPT3 } = StateConsts;

type Channel = number | undefined;

/** Red, green, blue and alpha by skill bits. A later row overwrites the channels that it names. */
const ROWS: readonly (readonly [bits: number, red?: Channel, green?: Channel, blue?: Channel, alpha?: Channel])[] = [
    [OPT3.QUICKEN, undefined, undefined, 0],
    [OPT3.EXPLOSIONSPIRITS, 1, 0.75, 0.75],
    [OPT3.BLADESTOP, 0.25, 0.25, 0.25],
    [OPT3.ENERGYCOAT | OPT3.BUNSIN, 0.5, 0.5, 0.85],
    [OPT3.OVERTHRUST, undefined, 0.75, 0.75],
    [OPT3.WARM, undefined, 0.4, 0.4],
    [OPT3.SOULLINK, 0.35, 0.35, 0.9, 0.9],
    [OPT3.UNDEAD, 0.7, undefined, 0.65],
    [OPT3.MARIONETTE, 1, 0.34, 0.71, 0.5],
    [OPT3.BERSERK, 1, 0.4, 0.4, 1],
];

/** Writes the colour that an entity takes from its skills. */
export function writeVirtueColor(virtue: number, out: Float32Array): void {
    out.fill(1);
    for (const [bits, ...channels] of ROWS) {
        if (!(virtue & bits)) continue;
        channels.forEach((value, channel) => {
            if (value !== undefined) out[channel] = value;
        });
    }
}
