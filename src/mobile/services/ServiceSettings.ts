import { ConfigStore } from '../../core/state/ConfigStore';

/** Reads a setting that must be a plain http or https origin. Anything else counts as not set. */
function readOrigin(key: string): string | undefined {
    const value = ConfigStore.get(key);
    if (typeof value !== 'string' || !/^https?:\/\/[^/\\?#@*\s]+\/?$/i.test(value)) return undefined;
    try {
        return new URL(value).origin;
    } catch {
        return undefined;
    }
}

/** The operator's settings for the online services. They are read at each use, since each server can have its own. */
export const ServiceSettings = {
    get hudBuildWord(): string | undefined {
        const word = ConfigStore.get('hudBuildWord');
        return typeof word === 'string' && /^\S+$/.test(word) ? word : undefined;
    },

    get webOrigin(): string | undefined {
        return readOrigin('webOrigin');
    },

    get voiceOrigin(): string | undefined {
        return readOrigin('voiceOrigin');
    },

    /** The names of the numbers in the server's line about the pass, in the server's order. */
    get passStateFields(): readonly unknown[] | undefined {
        const fields = ConfigStore.get('passStateFields');
        return Array.isArray(fields) ? fields : undefined;
    },
};
