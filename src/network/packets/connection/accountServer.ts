/*
 * Describes the packets exchanged with the account server during login. CA and CS hold requests as
 * lists of typed fields, and AC and SC hold replies as an id, a size and a reader that takes
 * values in the order of its properties. Values that must not appear in a log are marked in both
 * directions: request fields are wrapped in secret, while a reply lists the offset and length of
 * such bytes as its last argument. Two answers to a login end with a list of character servers,
 * whose records depend on the client date in one of them.
 */
import { bin, binToEnd, i8, i16, i32, secret, str, u8, u32 } from '../layout/fields';
import type { PacketReader } from '../layout/PacketReader';
import { record } from '../layout/record';
import { reply } from '../layout/reply';
import { request } from '../layout/request';
import { parseServerAddress, type ServerAddress } from '../layout/serverAddress';
import { since } from '../layout/since';

/** A character server in the list of servers. */
export interface CharacterServer extends ServerAddress {
    name: string;
    usercount: number;
    state: number;
    property: number;
    /**
     * The address text as sent. It is missing in records from ACCEPT_LOGIN, and in those from
     * ACCEPT_LOGIN3 before 20170315.
     */
    serverAddress?: string;
}

/**
 * Reads the 32 bytes that both kinds of server record begin with.
 */
const readServer = (r: PacketReader): CharacterServer => ({
    ip: r.u32(),
    port: r.u16(),
    name: r.str(20),
    usercount: r.u16(),
    state: r.u16(),
    property: r.u16(),
});

const SERVER = record(readServer);

/**
 * From 20170315 a record has 160 bytes, the common 32 and an address text of 128; before that it
 * equals SERVER.
 */
const SERVER_WITH_ADDRESS = record((r): CharacterServer => {
    const server = readServer(r);
    if (!since(20_170_315)) return server;
    // Has to be read even if the text is empty, or the next server would start in the middle of
    // this one.
    const serverAddress = r.bin(128);
    return { ...server, ...parseServerAddress(serverAddress), serverAddress };
});

/**
 * Begins three of the login answers and takes 43 bytes. Offsets of secrets in those answers depend
 * on this sum, so a field added here moves them too.
 */
const readAccount = (r: PacketReader) => ({
    AuthCode: r.i32(),
    AID: r.u32(),
    userLevel: r.u32(),
    lastLoginIP: r.u32(),
    lastLoginTime: r.bin(26),
    Sex: r.u8(),
});

const readSeed = (r: PacketReader) => ({ m_SeedValue: r.bin(9) });
const readKeyError = (r: PacketReader) => ({ errorCode: r.i16() });
/**
 * One byte of code and 20 of date, with the packet id, give 23.
 */
const readRefusal = (r: PacketReader) => ({ ErrorCode: r.u8(), blockDate: r.bin(20) });
/**
 * The same as readRefusal but with a code of four bytes, hence 26.
 */
const readLongRefusal = (r: PacketReader) => ({ ErrorCode: r.u32(), blockDate: r.bin(20) });

/**
 * The seed stays visible in a log copy, but the key computed for it does not.
 */
const electronicKey = { m_SeedValue: bin(9), m_EKey: secret(bin(9)) };

/**
 * Widths are fixed, so a request has the same size whatever is typed: LOGIN has 2 + 4 + 24 + 24 +
 * 1 = 55 bytes, and a longer password is cut. The exceptions are the two SSO requests, whose t1
 * takes the rest of the packet and must therefore stay the last field. A new field with a
 * password, code or token needs secret around it, or withoutSecrets would copy it as it is.
 */
export const CA = {
    LOGIN: request(0x0064, { Version: u32, ID: str(24), Passwd: secret(str(24)), clienttype: u8 }),
    REPLY_PNGAMEROOM: request(0x01bf, { Permission: u8 }),
    REQ_HASH: request(0x01db, {}),
    LOGIN2: request(0x01dd, { Version: u32, ID: str(24), PasswdMD5: secret(str(16)), clienttype: u8 }),
    LOGIN3: request(0x01fa, {
        Version: u32,
        ID: str(24),
        PasswdMD5: secret(str(16)),
        clienttype: u8,
        ClientInfo: u8,
    }),
    CONNECT_INFO_CHANGED: request(0x0200, { ID: str(24) }),
    ACK_LOGIN_OLDEKEY: request(0x0264, electronicKey),
    ACK_LOGIN_NEWEKEY: request(0x0265, electronicKey),
    ACK_LOGIN_CARDPASS: request(0x0266, { m_cardPass: secret(str(28)) }),
    ACK_LOGIN_ACCOUNT_INFO: request(0x0271, { sex: i16, bPoint: i16, E_mail: str(34) }),
    LOGIN_PCBANG: request(0x0277, {
        Version: u32,
        ID: str(24),
        Passwd: secret(str(24)),
        clienttype: u8,
        IP: bin(16),
        MacAdress: bin(13),
    }),
    LOGIN4: request(0x027c, {
        Version: u32,
        ID: str(24),
        PasswdMD5: secret(str(16)),
        clienttype: u8,
        macData: bin(13),
    }),
    CLIENT_TYPE: request(0x027f, { ClientType: i16, nVer: i32 }),
    LOGIN_HAN: request(0x02b0, {
        Version: u32,
        ID: str(24),
        Passwd: secret(bin(24)),
        clienttype: u8,
        m_szIP: bin(16),
        m_szMacAddr: bin(13),
        isHanGameUser: u8,
    }),
    OTP_AUTH_REQ: request(0x0822, { OTPCode: secret(str(7)) }),
    SSO_LOGIN_REQ: request(0x0825, {
        Version: u32,
        clienttype: u8,
        ID: str(24),
        Passwd: secret(str(27)),
        MacAdress: bin(17),
        IP: bin(15),
        t1: secret(binToEnd),
    }),
    SSO_LOGIN_REQa: request(0x825a, {
        Version: u32,
        clienttype: u8,
        ID: str(24),
        MacAddr: bin(17),
        IpAddr: bin(15),
        t1: secret(binToEnd),
    }),
};

export const CS = {
    REQ_ENCRYPTION: request(0x01c6, { encCount: i8, decCount: i8 }),
};

/**
 * The pairs after some readers are offset and length, counted from the start of the packet. In a
 * packet of variable size the fields start at 4, after id and length, so AuthCode is [4, 4] and
 * the token in ACCEPT_LOGIN3 stands at 4 + 43 = 47. In ACCEPT_LOGIN2 iAccountSID starts at 2 + 43
 * = 45 or, with a length in front, at 47; six bytes from 45 cover both cases. These pairs are
 * written by hand and must follow any change in the order or width of the fields before them.
 */
export const AC = {
    ACCEPT_LOGIN: reply(0x0069, -1, (r) => ({ ...readAccount(r), ServerList: r.list(SERVER) }), { AuthCode: [4, 4] }),
    REFUSE_LOGIN: reply(0x006a, 23, readRefusal),
    ASK_PNGAMEROOM: reply(0x01be, 2),
    ACK_HASH: reply(0x01dc, -1, (r) => ({ secret: r.binToEnd() })),
    NOTIFY_ERROR: reply(0x01f1, -1, (r) => ({ msg: r.text() })),
    EVENT_RESULT: reply(0x023d, 6, (r) => ({ EventItemCount: r.u32() })),
    REQ_LOGIN_OLDEKEY: reply(0x0261, 11, readSeed),
    REQ_LOGIN_NEWEKEY: reply(0x0262, 11, readSeed),
    REQ_LOGIN_CARDPASS: reply(0x0263, 11, readSeed),
    ACK_EKEY_FAIL_NOTEXIST: reply(0x0267, 4, readKeyError),
    ACK_EKEY_FAIL_NOTUSESEKEY: reply(0x0268, 4, readKeyError),
    ACK_EKEY_FAIL_NOTUSEDEKEY: reply(0x0269, 4, readKeyError),
    ACK_EKEY_FAIL_AUTHREFUSE: reply(0x026a, 4, readKeyError),
    ACK_EKEY_FAIL_INPUTEKEY: reply(0x026b, 4, readKeyError),
    ACK_EKEY_FAIL_NOTICE: reply(0x026c, 4, readKeyError),
    ACK_EKEY_FAIL_NEEDCARDPASS: reply(0x026d, 4, readKeyError),
    ACK_AUTHEKEY_FAIL_NOTMATCHCARDPASS: reply(0x026e, 4, readKeyError),
    ACK_FIRST_LOGIN: reply(0x026f, 2),
    REQ_LOGIN_ACCOUNT_INFO: reply(0x0270, 2),
    ACK_PT_ID_INFO: reply(0x0272, 44, (r) => ({ szPTID: r.bin(21), szPTNumID: r.bin(21) })),
    // Newer servers put the packet's length before the fields, so both login secrets stand two bytes later.
    ACCEPT_LOGIN2: reply(0x0276, 51, (r) => ({ ...readAccount(r), iAccountSID: r.i32() }), {
        AuthCode: [2, 6],
        iAccountSID: [45, 6],
    }),
    REQUEST_SECOND_PASSWORD: reply(0x02ad, 8, (r) => ({ Result: r.i16(), dwSeed: r.u32() })),
    OTP_USER: reply(0x0821, 2),
    OTP_AUTH_ACK: reply(0x0823, 6, (r) => ({ LoginResult: r.u16() })),
    SSO_LOGIN_ACK: reply(0x0826, 4, (r) => ({ Result: r.u16() })),
    REFUSE_LOGIN_R2: reply(0x083e, 26, readLongRefusal),
    REFUSE_LOGIN3: reply(0x09a5, 7, (r) => ({ ErrorCode: r.u8(), blockDate: r.u32() })),
    ACCEPT_LOGIN3: reply(
        0x0ac4,
        -1,
        (r) => ({
            ...readAccount(r),
            ...(since(20_170_315) && { webAuthToken: r.bin(17) }),
            ServerList: r.list(SERVER_WITH_ADDRESS),
        }),
        { AuthCode: [4, 4], webAuthToken: [47, 17] },
    ),
    LOGIN_TAREN_REFUSE: reply(0x0aca, 3, (r) => ({ ErrorCode: r.u8() })),
    LOGIN_TAREN_REFUSE2: reply(0x0acd, 23, readRefusal),
    REFUSE_LOGIN_USA: reply(0x0ae0, 30, (r) => ({ ErrorCode: r.u32(), Error: r.u32(), blockDate: r.bin(20) })),
    REFUSE_LOGIN_EX: reply(0x0b02, 26, readLongRefusal),
};

export const SC = {
    NOTIFY_BAN: reply(0x0081, 3, (r) => ({ ErrorCode: r.u8() })),
    BILLING_INFO: reply(0x01b5, 18, (r) => ({
        dwAmountRemain: r.u32(),
        dwQuantityRemain: r.u32(),
        dwReserved1: r.u32(),
        dwReserved2: r.u32(),
    })),
    ACK_ENCRYPTION: reply(0x01c7, 2),
};
