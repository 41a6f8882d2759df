/*
 * Checks that received names and chat lines are read in the right code page, and that requests
 * send a name back with the bytes it came with. Reading a 24-byte name that isn't valid UTF-8 also
 * remembers its bytes, and a request looks them up when it is built. So a test must call
 * `readName` before it sends such a name. The tests share that memory and the mocked `charset`.
 */
import { expect, test, vi } from 'vitest';
import { sentBytes } from '../../../../tools/testing/packetFixtures';
import { TextEncoding } from '../../../core/bytes/TextEncoding';
import { PACKET } from '../PACKET';
import { PacketReader } from './PacketReader';

/**
 * Vitest moves `vi.mock` above the imports, so the object that it returns must be hoisted too. It
 * stays mutable, so that a test can switch the code page.
 */
const charset = vi.hoisted(() => ({ serverCharset: 'windows-1251' }));
vi.mock('../../../core/text/serverCharset', () => charset);

const { CZ } = PACKET;

const utf8 = (text: string) => [...new TextEncoder().encode(text)];
const russian = (text: string) => [...TextEncoding.encode(text, 'windows-1251')];

function readName(bytes: readonly number[]): string {
    const field = new Uint8Array(24);
    field.set(bytes.slice(0, 24));
    return new PacketReader(field).str(24);
}

const FOREST = utf8('Gardiens de la Forêt Né').slice(0, 24);
const WIND = utf8('Северный Ветер').slice(0, 24);

// After plain letters, an odd end is dropped only if the field is full. The 22 letters and two
// Thai bytes fill all 24, but "Vasyaя" has six bytes, so its last one is read as windows-1251.
test.each([
    ['an accent cut in two', FOREST, 'Gardiens de la Forêt N'],
    ['a Russian letter cut in two', WIND, 'Северный Вет'],
    ['the only accent cut in two', utf8('Twenty-three charactersé'), 'Twenty-three characters'],
    ['a picture cut after three of four bytes', utf8(`${'é'.repeat(10)}.😀`), `${'é'.repeat(10)}.`],
    ['plain letters before a Thai one cut in three', utf8('Two and twenty lettersก'), 'Two and twenty letters'],
    ['a name of another code page', russian('Северный'), 'Северный'],
    ['plain letters before one of another code page', russian('Vasyaя'), 'Vasyaя'],
])('reads %s', (_, bytes, text) => expect(readName(bytes)).toBe(text));

test.each([
    ['as it is shown', FOREST, 'Gardiens de la Forêt N'],
    ['as it was meant', FOREST, 'Gardiens de la Forêt Né'],
    ['as it was meant, in Russian', WIND, 'Северный Ветер'],
    ['of another code page', russian('Северный'), 'Северный'],
    ['of another code page, which is too long for UTF-8', russian('Северный Ветерок'), 'Северный Ветерок'],
])('a guild is disbanded by typing its name %s', (_, bytes, typed) => {
    // Remembers the bytes under the name as it is shown. The typed "Né" makes 25 bytes of UTF-8,
    // so it is cut to 24, loses its half character and then matches that name.
    readName(bytes);
    const request = new CZ.REQ_DISORGANIZE_GUILD();
    request.key = typed;
    expect(sentBytes(request).slice(2)).toEqual([...bytes, ...new Array(40 - bytes.length).fill(0)]);
});

test('a name that is later received as UTF-8 is sent back as UTF-8', () => {
    const whisper = new CZ.WHISPER();
    Object.assign(whisper, { receiver: readName(russian('Вася')), msg: 'a' });
    expect(sentBytes(whisper).slice(4, 8)).toEqual(russian('Вася'));
    // Valid UTF-8 makes the reader forget the older bytes, so the same request now sends eight
    // bytes for the name instead of four.
    readName(utf8('Вася'));
    expect(sentBytes(whisper).slice(4, 12)).toEqual(utf8('Вася'));
});

test.each([
    ['a long sentence with a colon', 'windows-1252', 'Die Belohnung ist sehr groß : 10'],
    ['an accent at the end, on a Korean server', 'windows-949', 'Café'],
    ['an accent in the middle, on a Korean server', 'windows-949', 'Café am Markt'],
    ['two accents side by side, on a Korean server', 'windows-949', 'Süße Grüße : Größe'],
    ['an ideograph after a letter, on a Korean server', 'windows-949', 'o天o', 'windows-949'],
])('reads %s', (_, serverCharset, text, sentIn = 'windows-1252') => {
    const before = charset.serverCharset;
    charset.serverCharset = serverCharset;
    try {
        expect(new PacketReader(TextEncoding.encode(text, sentIn)).text()).toBe(text);
    } finally {
        // The next test needs windows-1251 again, even if this one fails.
        charset.serverCharset = before;
    }
});

test("the speaker's name and the words of a chat line may have different code pages", () => {
    const name = readName(russian('Вася'));
    const line = [...russian('Вася'), ...utf8(' : Привет')];
    expect(new PacketReader(Uint8Array.from(line)).text()).toBe('Вася : Привет');
    const chat = new CZ.GUILD_CHAT();
    chat.msg = `${name} : Привет`;
    // The length is the 19 bytes of the line plus 5, for the id, the length itself and the last
    // zero.
    expect(sentBytes(chat)).toEqual([0x7e, 1, line.length + 5, 0, ...line, 0]);
});
