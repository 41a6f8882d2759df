import { expect, test } from 'vitest';
import { PACKETVER } from '../core/state/PACKETVER';
import { installPacketVersions, PacketVersionTable } from './PacketVersionTable';
import type { RequestStructure } from './packets/layout/request';
import { PACKET } from './packets/PACKET';

test('every dated request builds itself with the id and size of its layout', () => {
    installPacketVersions();
    const requests: Record<string, RequestStructure<object> | undefined> = PACKET.CZ;
    const faults = Object.entries(PacketVersionTable).flatMap(([date, layouts]) => {
        PACKETVER.value = date;
        return Object.entries(layouts).flatMap(([name, [id, size]]) => {
            const Structure = requests[name];
            if (!Structure) return `${name} of ${date} is missing`;
            const { buffer } = new Structure().build();
            const isRight = new DataView(buffer).getUint16(0, true) === id && (size < 0 || buffer.byteLength === size);
            return isRight ? [] : `${name} of ${date} has ${buffer.byteLength} bytes instead of ${size}`;
        });
    });
    expect(faults).toEqual([]);
});
