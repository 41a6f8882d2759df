/** The three keys of a map connection's packet ids. */
export type PacketKeys = readonly [state: number, multiplier: number, increment: number];

/** Keys by the client date from which they hold, ascending. Empty: operators set `packetKeys` to their server's keys. */
export const PacketKeyTable: readonly { readonly from: number; readonly keys: PacketKeys }[] = [];
