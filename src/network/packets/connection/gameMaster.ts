/*
 * Declares packets for game master commands and for the captcha check against macros, with
 * requests in CZ and replies in ZC. The captcha key arrives in several replies and goes back in
 * UPLOAD_MACRO_DETECTOR_CAPTCHA, so it is kept as a string with one character for each byte. Both
 * tables also receive 42 numbered placeholders, whose ids are counted up from a first one.
 */
import { readStatus } from '../character/characterStatus';
import { bin, bytes, i8, i16, i32, knownName, signedLine, str, u16, u32 } from '../layout/fields';
import type { PacketReader } from '../layout/PacketReader';
import { reply } from '../layout/reply';
import { datedRequest, request } from '../layout/request';

const ALSO_INCOMING = { alsoIncoming: true };
/**
 * Used for reading and for writing the key, so that both sides agree on where the image data
 * starts.
 */
const CAPTCHA_KEY_BYTES = 4;

type Digit = 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9;
/**
 * Covers 01 to 09, 10 to 39 and 40 to 42, which are 9 + 30 + 3 = 42 names.
 */
type PlaceholderNumber = `0${Digit}` | `${1 | 2 | 3}${0 | Digit}` | `4${0 | 1 | 2}`;
type Placeholders<T> = Readonly<Record<`REASSEMBLY_AUTH${PlaceholderNumber}`, T>>;

/**
 * Has to match PlaceholderNumber. The compiler doesn't compare them, because Object.fromEntries
 * returns `any` for these entries: a smaller count would leave declared names undefined.
 */
const PLACEHOLDER_COUNT = 42;

/** Creates structures for packets without known fields, numbered from 01. */
function createPlaceholders<T>(firstId: number, create: (id: number) => T): Placeholders<T> {
    // The first entry is 01 with firstId itself, and the last is 42 with firstId + 41. The padding
    // to two digits is what makes the names fit the type.
    const named = Array.from({ length: PLACEHOLDER_COUNT }, (_, i) => [
        `REASSEMBLY_AUTH${String(i + 1).padStart(2, '0')}`,
        create(firstId + i),
    ]);
    return Object.fromEntries(named);
}

/** Reads the captcha key with all its bytes, since the answer must repeat it exactly. A zero byte doesn't end it. */
const readCaptchaKey = (r: PacketReader) => String.fromCharCode(...r.bytes(CAPTCHA_KEY_BYTES));

/**
 * The key has to be read first, as `bytes()` without a count takes the whole rest. If the packet
 * ends after the key, imageData is empty.
 */
const readCaptchaPiece = (r: PacketReader) => ({ captchaKey: readCaptchaKey(r), imageData: r.bytes() });

/**
 * The placeholders take the ids 0x0884 to 0x08ad, directly after those of ZC. As they are spread
 * last, a placeholder would replace an earlier entry of the same name. REMOVE_AID_SSO names no id
 * of its own, unlike the plain requests.
 */
export const CZ = {
    BROADCAST: request(0x0099, { msg: signedLine }),
    LOCALBROADCAST: request(0x019c, { msg: signedLine }),
    MOVETO_MAP: request(0x0140, { mapName: bin(16), xPos: i16, yPos: i16 }),
    RECALL: request(0x01bc, { AccountName: str(24) }),
    RECALL_GID: request(0x01bd, { CharacterName: knownName() }),
    DISCONNECT_CHARACTER: request(0x00cc, { AID: u32 }),
    DISCONNECT_ALL_CHARACTER: request(0x00ce, {}),
    ITEM_CREATE: request(0x013f, { itemName: str(24) }),
    RESET: request(0x0197, { type: i16 }),
    CHANGE_MAPTYPE: request(0x0198, { xPos: i16, yPos: i16, type: i16 }),
    CHANGE_EFFECTSTATE: request(0x019d, { EffectState: i32 }),
    REMOVE_AID: request(0x01ba, { AccountName: str(24) }),
    REQ_STATUS_GM: request(0x0213, { CharName: knownName() }),
    GM_FULLSTRIP: request(0x07f5, { TargetAID: u32 }),
    REMOVE_AID_SSO: datedRequest({ AID: u32 }),

    REQ_UPLOAD_MACRO_DETECTOR: request(0x0a52, { answer: str(16), imageSize: u16 }, ALSO_INCOMING),
    UPLOAD_MACRO_DETECTOR_CAPTCHA: request(
        0x0a54,
        { captchaKey: bin(CAPTCHA_KEY_BYTES), imageData: bytes },
        ALSO_INCOMING,
    ),
    REQ_APPLY_MACRO_DETECTOR: request(0x0a56, { AID: u32 }, ALSO_INCOMING),
    COMPLETE_APPLY_MACRO_DETECTOR_CAPTCHA: request(0x0a5a, {}, ALSO_INCOMING),
    ACK_ANSWER_MACRO_DETECTOR: request(0x0a5c, { answer: str(16) }, ALSO_INCOMING),
    REQ_PREVIEW_MACRO_DETECTOR: request(0x0a69, { captchaID: i32 }, ALSO_INCOMING),
    REQ_PLAYER_AID_IN_RANGE: request(0x0a6c, { xPos: i16, yPos: i16, RadiusRange: i8 }, ALSO_INCOMING),

    ...createPlaceholders(0x0884, (id) => request(id, {}, ALSO_INCOMING)),
};

/**
 * The captcha key has no fixed place: it comes before captchaFlag in ACK_UPLOAD_MACRO_DETECTOR,
 * but after imageSize in APPLY_MACRO_DETECTOR and ACK_PREVIEW_MACRO_DETECTOR. Reordering the keys
 * of these objects would change which bytes are read. ACK_PLAYER_AID_IN_RANGE throws a RangeError
 * if its bytes don't divide into whole AIDs. The placeholders take 0x085a to 0x0883 and consist of
 * the id alone, hence their size of 2.
 */
export const ZC = {
    ACK_DISCONNECT_CHARACTER: reply(0x00cd, 3, (r) => ({ result: r.u8() })),
    ACK_STATUS_GM: reply(0x0214, 42, readStatus),

    ACK_UPLOAD_MACRO_DETECTOR: reply(0x0a53, 10, (r) => ({ captchaKey: readCaptchaKey(r), captchaFlag: r.i32() })),
    COMPLETE_UPLOAD_MACRO_DETECTOR_CAPTCHA: reply(0x0a55, 2),
    ACK_APPLY_MACRO_DETECTOR: reply(0x0a57, 6, (r) => ({ status: r.i32() })),
    APPLY_MACRO_DETECTOR: reply(0x0a58, 8, (r) => ({ imageSize: r.u16(), captchaKey: readCaptchaKey(r) })),
    APPLY_MACRO_DETECTOR_CAPTCHA: reply(0x0a59, -1, readCaptchaPiece),
    REQ_ANSWER_MACRO_DETECTOR: reply(0x0a5b, 7, (r) => ({ retryCount: r.u8(), timeout: r.i32() })),
    CLOSE_MACRO_DETECTOR: reply(0x0a5d, 6, (r) => ({ status: r.i32() })),
    ACK_PREVIEW_MACRO_DETECTOR: reply(0x0a6a, 12, (r) => ({
        captchaFlag: r.i32(),
        imageSize: r.u16(),
        captchaKey: readCaptchaKey(r),
    })),
    PREVIEW_MACRO_DETECTOR_CAPTCHA: reply(0x0a6b, -1, readCaptchaPiece),
    ACK_PLAYER_AID_IN_RANGE: reply(0x0a6d, -1, (r) => ({ AID: r.listWhileBytes(u32) })),

    ...createPlaceholders(0x085a, (id) => reply(id, 2)),
};
