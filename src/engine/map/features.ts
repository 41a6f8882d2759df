import { ConfigStore } from '../../core/state/ConfigStore';
import { PACKETVER } from '../../core/state/PACKETVER';

/** What only some servers have: the operator's switch for it, and the first client date that knows it. */
const FEATURES = {
    mapName: { setting: 'enableMapName' },
    cashShop: { setting: 'enableCashShop' },
    bank: { setting: 'enableBank' },
    refine: { setting: 'enableRefineUI', since: 20_161_012 },
    attendance: { setting: 'enableCheckAttendance', since: 20_180_307 },
    achievements: { setting: 'enableAchievements', since: 20_150_513 },
    whisperWindows: { since: 20_090_617 },
    vendingReport: { since: 20_141_016 },
    synthesis: { since: 20_160_601 },
    upgrade: { since: 20_170_726 },
    equipmentSwitch: { since: 20_170_208 },
    grading: { since: 20_200_724 },
    reform: { since: 20_200_916 },
    reputation: { since: 20_220_330 },
} satisfies Record<string, Condition>;

interface Condition {
    readonly setting?: string;
    readonly since?: number;
}

type Feature = keyof typeof FEATURES;

export function hasFeature(feature: Feature): boolean {
    const { setting, since = 0 }: Condition = FEATURES[feature];
    return PACKETVER.value >= since && (!setting || Boolean(ConfigStore.get(setting, false)));
}

/** A row of a table, for servers that have the feature: `...withFeature('bank', Bank)`. */
export const withFeature = <Row>(feature: Feature, ...rows: Row[]): Row[] => (hasFeature(feature) ? rows : []);
