import { loadCode } from '../core/loadCode';
import { PacketRegistry } from './PacketRegistry';
import { sizeAt } from './packets/layout/reply';

/**
 * A module of `Packets/`: packet lengths in bytes by packet id, counting the id. With -1, the length stands in the 16
 * bits after the id.
 */
interface YearModule {
    init?(date: number): LengthsById;
}

type LengthsById = Readonly<Record<number, number | undefined>>;

const FIRST_YEAR = 2003;
const LAST_YEAR = 2025;
/** Since this client date, a packet that the year's table lacks has the size of its structure. */
const STRUCTURE_SIZES_FROM = 20_130_000;
/** The packet that offers carts to choose from. The tables of older years lack it. */
const CART_OFFER = 0x097f;
const CART_CHOICE = 0x0980;

interface ClientLengths {
    readonly date: number;
    readonly ofYear: LengthsById;
    /** The length of each packet by id; 0 when it is unknown. Made when the first packet needs it. */
    table?: Int32Array;
}

let lengths: ClientLengths = { date: 0, ofYear: {}, table: new Int32Array(0x10000) };
let loading: Promise<void> | undefined;

const yearOf = (date: number) => Math.min(Math.max(Math.floor(date / 10000) || FIRST_YEAR, FIRST_YEAR), LAST_YEAR);

async function loadLengths(date: number): Promise<LengthsById | undefined> {
    const path = `Packets/packets${yearOf(date)}_len_main`;
    const years = import.meta.glob<YearModule>('../Packets/packets*_len_main.ts');
    const year = await loadCode(years[`../${path}.ts`]).catch((error) => console.error(error));
    if (!year?.init) {
        console.error(`[Network] Failed to load packet lengths for year ${yearOf(date)} (path: ./${path})`);
        return undefined;
    }
    return year.init(date);
}

/** Makes the table of packet lengths for a client date from those of its year. 0 means that the length is unknown. */
export function createLengthTable(ofYear: LengthsById, date: number): Int32Array<ArrayBuffer> {
    const table = new Int32Array(0x10000);
    for (const [id, length] of Object.entries(ofYear)) table[Number(id)] = length ?? 0;
    fillGaps(table, date);
    return table;
}

function fillGaps(table: Int32Array, date: number): void {
    table[CART_OFFER] ||= -1;
    table[CART_CHOICE] ||= 7;
    if (date < STRUCTURE_SIZES_FROM) return;
    PacketRegistry.forEach((entry, id) => {
        if (entry?.Struct.size) table[id] ||= sizeAt(entry.Struct.size, date);
    });
}

/** The length of each packet at the current client date. Only the tables of that year are loaded. */
export const PacketLengthTable = {
    /** Settles when the lengths of the last client date have loaded. Undefined when nothing is loading. */
    get loading(): Promise<void> | undefined {
        return loading;
    },

    /** Loads the lengths of a client date. If there are none for its year, the old ones stay. */
    init(date: number | string): Promise<void> {
        const clientDate = Number.parseInt(String(date), 10);
        const load = loadLengths(clientDate).then((ofYear) => {
            if (loading !== load) return;
            loading = undefined;
            if (!ofYear) return;
            lengths = { date: clientDate, ofYear };
            console.log(`[Network] Packet Length initialized ${clientDate}`);
        });
        loading = load;
        return load;
    },

    /** The length of a packet: -1 when it varies, false when it is unknown. */
    getPacketLength(id: number): number | false {
        lengths.table ??= createLengthTable(lengths.ofYear, lengths.date);
        return lengths.table[id] || false;
    },
};
