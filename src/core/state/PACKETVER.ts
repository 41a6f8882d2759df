import type { BinaryReader } from '../bytes/BinaryReader';
import type { CharacterInfo } from './CharacterInfo';
import { readWOConfig } from './readWOConfig';

/** The layout of a request from a client date on: date, id, size (-1 for variable), then an offset for each field. */
export type PacketLayout = readonly [date: number, id: number, size: number, ...offsets: number[]];

/** What the objects of a request structure share once a layout is installed. */
export interface DatedRequest {
    versions?: PacketLayout[];
    getPacketVersion?(): PacketLayout;
}

/** A request structure whose layout depends on the client date. */
export interface DatedStructure {
    readonly prototype: DatedRequest;
}

/** A stored layout row: the structure stands in the place of the date. */
export type PacketLayoutRow = readonly [structure: DatedStructure, id: number, size: number, ...offsets: number[]];

/** The parts of the client date's services that the network modules bring. */
export interface PacketServices {
    /** Loads the packet lengths of a client date. */
    initLengths(date: number): void;
    parseCharInfo(reader: BinaryReader, end?: number): CharacterInfo[];
}

const LOG_STYLE = 'color:#007070';

const services: Partial<PacketServices> = {};
let setDate = 0;

const toDate = (value: unknown): number => Number.parseInt(String(value), 10) || 0;

/** The last layout that the client date has reached, else the first. */
function getPacketVersion(this: DatedRequest): PacketLayout {
    const versions = this.versions ?? [];
    return versions.findLast(([date]) => date <= setDate) ?? versions[0];
}

/** The client date, a yyyymmdd number that chooses packet layouts, packet lengths and window variants. */
export const PACKETVER = {
    /** The date set, else the configured one, else 0. */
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

    /** The date last set, 0 before any is: the configured date doesn't count here. */
    get setValue(): number {
        return setDate;
    },

    /** The network modules hand in their services; packet lengths of a date already set are loaded at once. */
    register(added: Partial<PacketServices>): void {
        Object.assign(services, added);
        if (setDate > 0) added.initLengths?.(setDate);
    },

    /** Installs a date's request layouts on their structures. Dates must come in ascending order. */
    addSupport(date: number, rows: readonly PacketLayoutRow[]): void {
        for (const [structure, ...layout] of rows) {
            const shared = structure.prototype;
            if (!Object.hasOwn(shared, 'versions')) shared.versions = [];
            shared.versions?.push([date, ...layout]);
            shared.getPacketVersion = getPacketVersion;
        }
    },

    /** The character records between the reader's cursor and `end`. */
    parseCharInfo(reader: BinaryReader, end?: number): CharacterInfo[] {
        if (!services.parseCharInfo) throw new Error('PACKETVER::parseCharInfo() - No reader is registered');
        return services.parseCharInfo(reader, end);
    },
};
