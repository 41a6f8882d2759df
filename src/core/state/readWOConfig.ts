/** The configuration that the hosting page defines before the game's modules load. */
interface WOConfigObject {
    packetver?: number | string;
    servers?: Record<string, unknown>[];
    [key: string]: unknown;
}

declare global {
    var WOConfig: WOConfigObject | undefined;
}

/** The page's configuration object, or an empty one where none is defined, as in workers. */
export function readWOConfig(): WOConfigObject {
    const config: unknown = globalThis.WOConfig;
    return typeof config === 'object' && config !== null ? (config as WOConfigObject) : {};
}
