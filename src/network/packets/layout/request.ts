import { BinaryWriter } from '../../../core/bytes/BinaryWriter';
import type { DatedRequest, PacketLayout } from '../../../core/state/PACKETVER';
import { endOf, type Fields, initialValues, maskSecrets, type ValuesOf, writeValues } from './fields';
import type { Incoming } from './reply';

/** A request with its values, ready to be sent. */
export type Request<V> = V & {
    /** Builds the whole packet, beginning with its id. */
    build(): BinaryWriter;
    /** Makes a copy with hidden secrets, for logs and dumps. */
    withoutSecrets(): Request<V>;
};

/** A structure that the client sends. `new` creates a request whose fields have their defaults. */
export interface RequestStructure<V> extends Incoming<Request<V>> {
    readonly prototype: DatedRequest;
    new (): Request<V>;
}

interface RequestOptions {
    /** Whether the server sends packets with this id too. The client then creates an empty request from them. */
    readonly alsoIncoming?: boolean;
    /** The size of the packet, if it is longer than its fields. */
    readonly size?: number;
}

/** A request with a fixed id, whose size is that of its fields. */
export function request<F extends Fields>(id: number, fields: F, options: RequestOptions = {}) {
    const build = (values: ValuesOf<F>) => buildPacket(id, fields, values, options.size);
    return customRequest(fields, build, options.alsoIncoming ? id : undefined);
}

/** A request whose id, size and offsets depend on the client date. */
export function datedRequest<F extends Fields>(fields: F, incomingId?: number) {
    const build = (values: ValuesOf<F> & DatedRequest) => {
        const [, id, size, ...offsets] = layoutOf(values);
        return buildPacket(id, fields, values, Math.max(size, 0), offsets);
    };
    return customRequest(fields, build, incomingId);
}

/** The layout of a request at the current client date, for requests with their own way to build the packet. */
export function layoutOf(request: DatedRequest): PacketLayout {
    const layout = request.getPacketVersion?.();
    if (!layout) throw new Error(`${request.constructor.name} has no layout for any client date`);
    return layout;
}

/** A request with its own function to build the packet, which can use `buildPacket`. */
export function customRequest<F extends Fields>(
    fields: F,
    build: (values: ValuesOf<F> & DatedRequest) => BinaryWriter,
    incomingId?: number,
): RequestStructure<ValuesOf<F>> {
    class PacketRequest {
        static id = incomingId;

        static read(): PacketRequest {
            return new PacketRequest();
        }

        constructor() {
            Object.assign(this, initialValues(fields));
        }

        build(): BinaryWriter {
            return build(this as unknown as ValuesOf<F> & DatedRequest);
        }

        withoutSecrets(): PacketRequest {
            return Object.assign(new PacketRequest(), this, maskSecrets(fields, this as unknown as ValuesOf<F>));
        }
    }
    return PacketRequest as unknown as RequestStructure<ValuesOf<F>>;
}

/** Builds a packet: the id, the length if it varies, and the fields, which follow each other or have offsets. */
export function buildPacket<F extends Fields>(
    id: number,
    fields: F,
    values: ValuesOf<F>,
    size = 0,
    offsets: readonly number[] = [],
): BinaryWriter {
    const varies = Object.values(fields).some((field) => field.varies);
    const start = varies ? 4 : 2;
    const length = Math.max(size, endOf(fields, values, start, offsets));
    const w = new BinaryWriter(length);
    w.writeUShort(id);
    if (varies) w.writeUShort(length);
    writeValues(w, fields, values, offsets);
    return w;
}
