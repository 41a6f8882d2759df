import { BinaryWriter } from '../../../core/bytes/BinaryWriter';
import type { DatedRequest, PacketLayout } from '../../../core/state/PACKETVER';
import { endOf, type Fields, initialValues, maskSecrets, type ValuesOf, writeValues } from './fields';
import type { Incoming } from './reply';

/** A request as its sender fills it. */
export type Request<V> = V & {
    /** The whole packet, id first. */
    build(): BinaryWriter;
    /** A copy whose secrets are masked, for logs and dumps. */
    withoutSecrets(): Request<V>;
};

/** A structure that the client sends: `new` gives a request with the fields at their defaults. */
export interface RequestStructure<V> extends Incoming<Request<V>> {
    readonly prototype: DatedRequest;
    new (): Request<V>;
}

interface RequestOptions {
    /** The server may send the id as well; the client then makes an empty request of it. */
    readonly alsoIncoming?: boolean;
    /** The bytes of the packet where its fields take fewer. */
    readonly size?: number;
}

/** A request with an id of its own, as long as its fields. */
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

/** The layout of a request at the client date, for those that build themselves. */
export function layoutOf(request: DatedRequest): PacketLayout {
    const layout = request.getPacketVersion?.();
    if (!layout) throw new Error(`${request.constructor.name} has no layout for any client date`);
    return layout;
}

/** A request that builds itself in a way of its own; `buildPacket` helps. */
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

/** The packet with its id, its length where a field's length varies, and its fields: one after another or at offsets. */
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
