import type { BinaryReader } from '../bytes/BinaryReader';
import type { CharacterInfo } from './CharacterInfo';
import { readWOConfig } from './readWOConfig';

/** The layout of a request since a client date: date, id, size (-1 for variable), then an offset for each field. */
export type PacketLayout = readonly [date: number, id: number, size: number, ...offsets: number[]];

/** A request whose layout depends on the client date. */
export interface DatedRequest {
    versions?: PacketLayout[];
    getPacketVersion?(): PacketLayout;
}

/** The class of a request whose layout depends on the client date. */
export interface DatedStructure {
    readonly prototype: DatedRequest;
}

/** A row of the layout tables: the request's class, then the layout without its date. */
export type PacketLayoutRow = readonly [structure: DatedStructure, id: number, size: number, ...offsets: number[]];

/** Services of the network modules, which this module can't import. */
export interface PacketServices {
    /** Loads the packet lengths of a client date. */
    initLengths(date: number): void;
    parseCharInfo(reader: BinaryReader, end?: number): CharacterInfo[];
}

const LOG_STYLE = 'color:#007070';

const services: Partial<PacketServices> = {};
let setDate = 0;

const toDate = (value: unknown): number => Number.parseInt(String(value), 10) || 0;

/** The newest layout for the current client date, or the first one when the client is older than all. */
function getPacketVersion(this: DatedRequest): PacketLayout {
    const versions = this.versions ?? [];
    return versions.findLast(([date]) => date <= setDate) ?? versions[0];
}

/**
 * The date of the game's client as a number yyyymmdd. It decides packet layouts, packet lengths and window variants.
 */
export const PACKETVER = {
    /** The date that was set, else the configured one, else 0. */
    get value(): number {
        if (setDate > 0) return setDate;
        const config = readWOConfig();
        return toDate(config.servers?.[0]?.packetver) || toDate(config.packetver);
    },

    set value(date: number | string) {
        const newDate = toDate(date);
        if (newDate === setDate) return;
        services.initLengths?.(newDate);
        setDate = newDate;
        console.log(`%c[PACKETVER] Set packet version ${newDate}`, LOG_STYLE);
    },

    /** The date that was set, or 0. Unlike `value`, it ignores the configured date. */
    get setValue(): number {
        return setDate;
    },

    /** Takes the services of the network modules. If a date is set already, its packet lengths are loaded at once. */
    register(added: Partial<PacketServices>): void {
        Object.assign(services, added);
        if (setDate > 0) added.initLengths?.(setDate);
    },

    /** Adds the request layouts of a date. Dates must be added in ascending order. */
    addSupport(date: number, rows: readonly PacketLayoutRow[]): void {
        for (const [structure, ...layout] of rows) {
            const shared = structure.prototype;
            if (!Object.hasOwn(shared, 'versions')) shared.versions = [];
            shared.versions?.push([date, ...layout]);
            shared.getPacketVersion = getPacketVersion;
        }
    },

    /** Reads the character records from the reader's cursor up to `end`. */
    parseCharInfo(reader: BinaryReader, end?: number): CharacterInfo[] {
        if (!services.parseCharInfo) throw new Error('PACKETVER::parseCharInfo() - No reader is registered');
        return services.parseCharInfo(reader, end);
    },
};
