/** The configuration that the hosting page defines before the game's modules load. */
interface WOConfigObject {
    packetver?: number | string;
    servers?: Record<string, unknown>[];
    [key: string]: unknown;
}

declare global {
    var WOConfig: WOConfigObject | undefined;
}

/** The configuration object of the hosting page. Workers have none and get an empty one. */
export function readWOConfig(): WOConfigObject {
    const config: unknown = globalThis.WOConfig;
    return typeof config === 'object' && config !== null ? (config as WOConfigObject) : {};
}
