/** The three keys that mask the packet ids of a map connection. */
export type PacketKeys = readonly [state: number, multiplier: number, increment: number];

/**
 * Keys by the client date since which they are used, ascending. The table is empty: operators set `packetKeys` to the
 * keys of their server.
 */
export const PacketKeyTable: readonly { readonly from: number; readonly keys: PacketKeys }[] = [];
