/*
 * A painted scene with models, a monster, ground units and effects loses its WebGL context again
 * and again, and has to look the same each time it is compared. One frame is measured before the
 * first loss, and later frames are held against its colours and its number of shader programs. The
 * losses come in two batches, and the second also runs under a check that nothing grows. Loading
 * and fading in must be over before the first measurement, since every comparison rests on it.
 */
import { expect } from 'vitest';
import { castle } from '../../practice-server/subjects/battle/castle';
import { effects } from '../../practice-server/subjects/battle/effects';
import { monsters } from '../../practice-server/subjects/battle/monsters';
import { story } from '../helper/story';
import type { Visitor } from '../helper/Visitor';
import { createChance } from './createChance';
import { expectNoGrowth, settle, watchLeftovers } from './leftovers';
import { FAST_MOTION } from './pageTime';
import { runSize, SEED } from './runSize';

const LOSSES = runSize(5, 100);
/**
 * These losses run before the growth check, so that what is created once, at the first losses,
 * doesn't count as growth.
 */
const FIRST_COUNT = runSize(2, 10);
const GROUND = { PORTAL: 128, SANCTUARY: 131, ICE_WALL: 141, LULLABY: 158 };
/** An STR animation that never ends. */
const FIREFLIES_HAT = 1;
/** Largest accepted difference of a patch's mean colour, from 0 to 255. Effects move, so it can't be 0. */
const MOST_DIFFERENCE = 30;
/**
 * The limit itself is excluded, so a loss that isn't compared is followed by 0 to 3 frames.
 */
const MOST_FRAMES_BETWEEN = 4;

/** Describes the next frame: the mean colours of its patches, and how many shader programs drew in it. */
function watchFrame(visitor: Visitor) {
    // Two frame callbacks are needed. The first wraps the draw calls, the drawing up to the second
    // one is counted, and the second removes the wrappers and reads the picture.
    return visitor.read(async ({ Renderer }) => {
        const gl = Renderer.gl!;
        const nextFrame = <T>(look: () => T) =>
            new Promise<T>((done) => {
                const once = () => {
                    // The callback removes itself first, otherwise it would run again in every
                    // frame.
                    Renderer.stop(once);
                    done(look());
                };
                Renderer.render(once);
            });
        const programs = new Set<unknown>();
        const draws = ['drawArrays', 'drawElements', 'drawArraysInstanced', 'drawElementsInstanced'] as const;
        await nextFrame(() => {
            for (const name of draws) {
                const draw = gl[name] as (...given: number[]) => void;
                gl[name] = (...given: number[]) => {
                    // WebGL returns the same object for the same program, so the size of the set
                    // is the number of different programs, not of draw calls.
                    programs.add(gl.getParameter(gl.CURRENT_PROGRAM));
                    draw.apply(gl, given);
                };
            }
        });
        return nextFrame(() => {
            // The wrappers are own properties of the context that hide the methods of its
            // prototype. Deleting them uncovers the methods again.
            for (const name of draws) Reflect.deleteProperty(gl, name);
            const patches = new OffscreenCanvas(16, 9).getContext('2d')!;
            patches.imageSmoothingQuality = 'high';
            // Scaling down to 16 by 9 averages the picture into 144 patches. This has to happen
            // within the frame, because a browser may clear a WebGL canvas once it has been shown.
            patches.drawImage(Renderer.canvas, 0, 0, 16, 9);
            return {
                colours: [...patches.getImageData(0, 0, 16, 9).data],
                programs: programs.size,
                error: gl.getError(),
            };
        });
    });
}

story(`the picture comes back from ${LOSSES} losses of the context, and nothing grows, seed ${SEED}`, async (stage) => {
    const { world } = stage;
    const chance = createChance(SEED);
    const { layGroundUnit, setSpheres, toggleHat } = world.use(effects);
    const player = world.player('Rowan');
    const rowan = await stage.visit({ ...FAST_MOTION, isPainted: true });
    // WebGL only warns of an object that belongs to a lost context.
    const complaints = new Set<string>();
    // The listener is added before the player enters, so that warnings from loading count too. The
    // set keeps a repeated text once.
    rowan.page.on('console', (line) => /INVALID_/.test(line.text()) && complaints.add(line.text()));
    await watchLeftovers(rowan);
    await rowan.play(player);

    const models = [world.use(castle).placeBox(player), world.use(castle).raiseFlag(player)].map(({ id }) => id);
    world.use(monsters).spawn({ cell: [44, 42] });
    for (const [at, type] of Object.values(GROUND).entries()) layGroundUnit(player, type, [39 + 3 * at, 47]);
    setSpheres(player, 5);
    toggleHat(player, FIREFLIES_HAT);
    const untilFilesAreBack = () =>
        rowan.until(
            ({ EntityManager, MemoryManager }, ids) =>
                ids.every((id) => EntityManager.get(id)?.gr2Model?.screenRect) &&
                [/gold\.str/, /thunder_center/, /zz\.bmp/].every((file) => MemoryManager.search(file).length > 0),
            models,
        );
    await untilFilesAreBack();
    await settle(rowan); // waits until everything has loaded and faded in
    const whole = await watchFrame(rowan);
    await rowan.shoot('context-whole');

    async function compare() {
        const { colours, programs, error } = await watchFrame(rowan);
        const difference = Math.max(...colours.map((value, at) => Math.abs(value - whole.colours[at])));
        // Raises small differences to the limit, so that an exact comparison accepts them: 12
        // becomes 30 and passes, while 41 stays 41, fails and shows up in the message.
        return { difference: Math.max(difference, MOST_DIFFERENCE), programs, error };
    }

    async function lose(losses: number): Promise<void> {
        for (let loss = 1; loss <= losses; loss++) {
            await rowan.loseContext();
            // Some losses come while files are still loading again after the last one.
            if (loss < losses && (loss === 1 || chance.oneIn(4))) {
                await rowan.read(async (_, frames) => {
                    for (let frame = 0; frame < frames; frame++) await new Promise(requestAnimationFrame);
                }, chance.below(MOST_FRAMES_BETWEEN));
                continue;
            }
            // Files load again after a loss, so new frames are measured until one matches.
            await expect
                .poll(compare, { message: `after loss ${loss}` })
                .toEqual({ difference: MOST_DIFFERENCE, programs: whole.programs, error: 0 });
        }
    }

    await lose(FIRST_COUNT);
    // The numbers in the messages start again at 1 in this batch.
    await expectNoGrowth(rowan, () => lose(LOSSES - FIRST_COUNT));
    await rowan.shoot('context-restored');
    expect([...complaints]).toEqual([]);
});
