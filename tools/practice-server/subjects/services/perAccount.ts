import type { Account } from '../../world/Account';
import type { Player } from '../../world/Player';

/** Returns a function that finds an account's record, and creates it at first use. */
export function perAccount<T>(create: () => T): (player: Player) => T {
    const records = new WeakMap<Account, T>();
    return ({ account }) => {
        const record = records.get(account) ?? create();
        records.set(account, record);
        return record;
    };
}
