import { ConfigStore } from '../../core/state/ConfigStore';

/** Anything but a plain http or https origin counts as unset. */
function readOrigin(key: string): string | undefined {
    const value = ConfigStore.get(key);
    if (typeof value !== 'string' || !/^https?:\/\/[^/\\?#@*\s]+\/?$/i.test(value)) return undefined;
    try {
        return new URL(value).origin;
    } catch {
        return undefined;
    }
}

/** What the operator says of the server's side. Read at each use, since a server's entry may have its own. */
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

    /** The names of the pass state's numbers, in the server's order. */
    get passStateFields(): readonly unknown[] | undefined {
        const fields = ConfigStore.get('passStateFields');
        return Array.isArray(fields) ? fields : undefined;
    },
};
