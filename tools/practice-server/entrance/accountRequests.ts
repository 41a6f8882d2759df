import type { Connection } from '../Connection';
import { packet } from '../PacketWriter';
import type { RequestReader } from '../RequestReader';
import { noAnswer, type RequestRow } from '../Subject';
import type { World } from '../world/World';

const UNKNOWN_USER = 0;
const WRONG_PASSWORD = 1;

/** The account server: takes or refuses the player and names the character server. */
export function accountRequests(world: World, connection: Connection): RequestRow<Connection>[] {
    const isRecent = world.settings.clientDate >= 20_170_315;

    function refuse(code: number): void {
        connection.send((isRecent ? packet(0x083e, 26).u32(code) : packet(0x006a, 23).u8(code)).zeros(20));
    }

    function logIn(r: RequestReader): void {
        const [user, password] = [r.skip(4).text(24), r.text(24)];
        const account = world.accounts.find(({ settings }) => settings.user === user);
        if (account?.settings.password !== password) {
            refuse(account ? WRONG_PASSWORD : UNKNOWN_USER);
            return;
        }
        const { authCode, webToken } = account.logIn();
        const accepted = packet(isRecent ? 0x0ac4 : 0x0069, -1)
            .u32(authCode)
            .u32(account.id)
            .u32(0) // level of the user
            .zeros(30) // address and time of the last login
            .u8(account.settings.sex);
        if (isRecent) accepted.text(webToken, 17);
        connection
            .writeAddress(accepted, 'character')
            .text('Practice', 20)
            .u16(world.playersOnline.length)
            .u16(0) // open
            .u16(0); // no special kind of server
        connection.send(isRecent ? connection.writeAddressText(accepted, 'character') : accepted);
    }

    return [
        [0x0064, 55, (_, r) => logIn(r)],
        [0x0200, 26, noAnswer], // keeps the connection open
    ];
}
