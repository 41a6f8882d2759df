const CLIENT_DATE = /^20\d\d(0\d|1[0-2])[0-3]\d$/;
/** Values with which the client date comes from elsewhere. */
const NO_DATE = /^(0*|executable)$/i;
/** Settings whose value without its brackets would stop the game. */
const LISTS = ['BGMFileExtension', 'adminList'];

type Settings = Readonly<Record<string, unknown>>;

const isRecord = (value: unknown): value is Settings => typeof value === 'object' && value !== null;

function describe(value: unknown): string {
    if (value === undefined) return 'missing';
    if (Array.isArray(value)) return 'a list';
    if (isRecord(value)) return 'an object';
    return typeof value === 'string' ? `'${value}'` : String(value);
}

const report = (setting: string, value: unknown, expected: string) =>
    `config.js: ${setting} is ${describe(value)}. It should be ${expected}.`;

const isDate = (packetver: unknown) => CLIENT_DATE.test(String(packetver));
/** Such a text is ignored, while a number, even as a text, always counts as the date. */
const isWords = (packetver: unknown) => typeof packetver === 'string' && !/^\d+$/.test(packetver);

/**
 * Checks what may stand in a server's entry as well as outside. `place` is the name of the entry with a dot, and
 * `hasOtherDate` tells whether the client date is also given where the game looks for it if it isn't here.
 */
function listSharedFaults(settings: Settings, place: string, isSecure: boolean, hasOtherDate: boolean): string[] {
    const { packetver, socketProxy } = settings;
    const faults = LISTS.filter((name) => settings[name] && !Array.isArray(settings[name])).map((name) =>
        report(`${place}${name}`, settings[name], 'a list, as in [ … ]'),
    );
    const isFit = isDate(packetver) || NO_DATE.test(String(packetver ?? '')) || (hasOtherDate && isWords(packetver));
    if (!isFit) {
        faults.push(report(`${place}packetver`, packetver, 'eight digits for year, month and day, such as 20250716'));
    }
    const proxy = isSecure ? /^wss:\/\//i : /^wss?:\/\//i;
    if (socketProxy && !proxy.test(String(socketProxy))) {
        const start = isSecure
            ? 'an address with wss://, because the page has https://'
            : 'an address with wss:// or ws://';
        faults.push(report(`${place}socketProxy`, socketProxy, start));
    }
    return faults;
}

function listEntryFaults(entry: unknown, place: string, isSecure: boolean, hasOtherDate: boolean): string[] {
    if (!isRecord(entry)) return [report(place, entry, 'an object, as in { address: … }')];
    const missing = ['address', 'port'].filter((name) => !entry[name]);
    return [
        ...missing.map((name) => report(`${place}.${name}`, entry[name], `the ${name} of the account server`)),
        ...listSharedFaults(entry, `${place}.`, isSecure, hasOtherDate),
    ];
}

/**
 * Describes for the operator which settings keep the online game from starting. All others pass, also those that are
 * unknown here. `isSecure` tells whether the page has an https address.
 */
export function listConfigFaults(config: unknown, isSecure: boolean): string[] {
    if (!isRecord(config)) {
        return [report('WOConfig', config, 'an object. If it is in the file, the file has a typing error')];
    }
    const { servers, packetver } = config;
    const entries: readonly unknown[] = Array.isArray(servers) ? servers : [];
    const haveDates = entries.length > 0 && entries.every((entry) => isRecord(entry) && isDate(entry.packetver));
    const faults = listSharedFaults(config, '', isSecure, haveDates);
    if (Array.isArray(servers)) {
        // A date outside the entries counts before a server is chosen only if it is a number.
        const hasDate = typeof packetver === 'number' && isDate(packetver);
        faults.push(...entries.flatMap((entry, i) => listEntryFaults(entry, `servers[${i}]`, isSecure, hasDate)));
    } else if ('servers' in config && typeof servers !== 'string') {
        faults.push(report('servers', servers, 'a list, as in [{ … }], or the name of a server list file'));
    }
    return faults;
}
