/*
 * Collects uploaded captcha pictures and tests players with them. An upload begins with an answer
 * and a size, gathers parts until that size is reached, and then joins `registered`. A test takes
 * the captcha registered last, sends its picture in parts and stays open until a right answer, the
 * last wrong one or the player's departure. Previews find a captcha by its index in the same
 * array, so entries must keep their places.
 */
import { packet } from '../../PacketWriter';
import { subject } from '../../Subject';
import type { Player } from '../../world/Player';

const KEY = 0x00_63_00_68;
const PART_BYTES = 1024;
const ANSWER_BYTES = 16;
const TRIES = 3;
const TIME_MS = 60_000;
const APPLY = { SENT: 0, FAILED: 1, BUSY: 2 };
const CLOSE = { WRONG: 1, RIGHT: 2 };

interface Captcha {
    readonly answer: string;
    readonly size: number;
    image: Buffer;
}

/** Captchas. Every player may act as a game master, the newest captcha is used, and a wrong answer has no penalty. */
export const captchas = subject((world) => {
    const registered: Captcha[] = [];
    const uploads = new Map<Player, Captcha>();
    const tested = new Map<Player, { readonly answer: string; tries: number }>();
    world.left.on((player) => tested.delete(player));

    function beginUpload(player: Player, answer: string, size: number): void {
        // Replaces an unfinished upload of the same player, whose parts so far are dropped.
        uploads.set(player, { answer, size, image: Buffer.alloc(0) });
        player.send(packet(0x0a53, 10).u32(KEY).i32(0));
    }

    function takePart(player: Player, key: number, part: Buffer): void {
        const captcha = uploads.get(player);
        if (!captcha || key !== KEY) return;
        captcha.image = Buffer.concat([captcha.image, part]);
        // With a size of 2500 and parts of 1024, 1024 and 452 bytes, the first two calls return
        // here and the third registers the captcha.
        if (captcha.image.length < captcha.size) return;
        uploads.delete(player);
        registered.push(captcha);
        player.send(packet(0x0a55, 2));
    }

    function sendParts(player: Player, id: number, { image }: Captcha): void {
        // An image of 2500 bytes goes out from 0, 1024 and 2048. The last part has 452 bytes,
        // because `subarray` stops at the end.
        for (let at = 0; at < image.length; at += PART_BYTES) {
            player.send(
                packet(id, -1)
                    .u32(KEY)
                    .bytes(image.subarray(at, at + PART_BYTES)),
            );
        }
    }

    function apply(accountId: number): number {
        const [target, captcha] = [world.findPlayer(accountId), registered.at(-1)];
        if (!target?.isOnline || !captcha) return APPLY.FAILED;
        if (tested.has(target)) return APPLY.BUSY;
        // The test holds its own answer, so a captcha registered meanwhile does not change it.
        tested.set(target, { answer: captcha.answer, tries: TRIES });
        target.send(packet(0x0a58, 8).u16(captcha.size).u32(KEY));
        sendParts(target, 0x0a59, captcha);
        return APPLY.SENT;
    }

    function check(player: Player, answer: string): void {
        const test = tested.get(player);
        if (!test) return;
        const isRight = answer === test.answer;
        // A right answer costs no try, as `&&` stops before the decrement. Wrong answers leave 2
        // tries, then 1; the third reaches 0 and falls through to close the test as WRONG.
        if (!isRight && --test.tries > 0) {
            player.send(packet(0x0a5b, 7).u8(test.tries).i32(TIME_MS));
            return;
        }
        tested.delete(player);
        player.send(packet(0x0a5d, 6).i32(isRight ? CLOSE.RIGHT : CLOSE.WRONG));
    }

    function preview(player: Player, captcha: Captcha | undefined): void {
        player.send(
            packet(0x0a6a, 12)
                .i32(captcha ? 0 : 1)
                .u16(captcha?.size ?? 0)
                .u32(KEY),
        );
        // An index without a captcha has been answered with 1 and size 0, and no parts follow.
        if (captcha) sendParts(player, 0x0a6b, captcha);
    }

    function listInRange(player: Player, x: number, y: number, range: number): void {
        const list = packet(0x0a6d, -1);
        for (const { id, cell } of world.playersOn(player.map)) {
            // The range is a square: a player 3 cells away on one axis and 5 on the other is at
            // distance 5.
            if (Math.max(Math.abs(cell[0] - x), Math.abs(cell[1] - y)) <= range) list.u32(id);
        }
        player.send(list);
    }

    return {
        requests: [
            [0x0a52, 20, (player, r) => beginUpload(player, r.text(ANSWER_BYTES), r.u16())],
            [0x0a54, -1, (player, r) => takePart(player, r.u32(), r.bytes())],
            [0x0a56, 6, (player, r) => player.send(packet(0x0a57, 6).i32(apply(r.u32())))],
            [0x0a5c, 18, (player, r) => check(player, r.text(ANSWER_BYTES))],
            [0x0a69, 6, (player, r) => preview(player, registered[r.i32()])],
            [0x0a6c, 7, (player, r) => listInRange(player, r.i16(), r.i16(), r.u8())],
        ],
    };
});
