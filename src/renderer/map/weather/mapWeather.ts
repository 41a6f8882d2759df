interface SkyColors {
    /** The colour that is seen outside the map's edges. */
    readonly sky: readonly [red: number, green: number, blue: number, alpha: number];
    readonly cloud: readonly [red: number, green: number, blue: number];
}

const CLEAR_SKY: SkyColors = { sky: [0.4, 0.6, 0.8, 1], cloud: [1, 1, 1] };

/** The weather of particular maps, by the name of their world file. */
export const mapWeather = {
    sky: {
        'airplane.rsw': CLEAR_SKY,
        'airplane_01.rsw': CLEAR_SKY,
        'gonryun.rsw': CLEAR_SKY,
        'gon_dun02.rsw': CLEAR_SKY,
        'himinn.rsw': CLEAR_SKY,
        'ra_temsky.rsw': CLEAR_SKY,
        'rwc01.rsw': CLEAR_SKY,
        'sch_gld.rsw': CLEAR_SKY,
        'valkyrie.rsw': CLEAR_SKY,
        'yuno.rsw': CLEAR_SKY,
        'thana_boss.rsw': { sky: [0.88, 0.83, 0.76, 1], cloud: [0.37, 0, 0] },
    } as Readonly<Record<string, SkyColors | undefined>>,

    /** The permanent weather of maps, by its name in `WeatherEffects`. */
    effects: {
        'xmas.rsw': 'snow',
        'comodo.rsw': 'fireworks',
        'einbroch.rsw': 'cloud3',
    } as Readonly<Record<string, string | undefined>>,
};
