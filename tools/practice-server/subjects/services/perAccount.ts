import type { Account } from '../../world/Account';
import type { Player } from '../../world/Player';

/** Gives the way to an account's record, which is made when it is first asked for. */
export function perAccount<T>(create: () => T): (player: Player) => T {
    const records = new WeakMap<Account, T>();
    return ({ account }) => {
        const record = records.get(account) ?? create();
        records.set(account, record);
        return record;
    };
}
