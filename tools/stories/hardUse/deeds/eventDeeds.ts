import { deflateSync } from 'node:zlib';
import { expect } from 'vitest';
import { packet } from '../../../practice-server/PacketWriter';
import { fighters } from '../../../practice-server/subjects/companions/fighters';
import { pets } from '../../../practice-server/subjects/companions/pets';
import { roulette } from '../../../practice-server/subjects/townsfolk/roulette';
import { writeBmp } from '../../../sample-game/writers/writeBmp';
import { type Deeds, FIRST_BOX_BUTTON } from './Deed';

const [DRAUGHT, APPLE] = [501, 512];
/** The pet that a thistleback can evolve into, and the intimacy that it needs. */
const EMBERBACK = [1002, 9003];
const DEVOTED = 1000;
const [RIDDLE, ANSWER_BYTES] = ['thistle', 16];

export const companionDeeds: Deeds = {
    evolution: {
        ids: [0x09fb, 0x09fc],
        async prepare({ visitor, world, player }) {
            player.give(DRAUGHT, 4);
            Object.assign(world.use(pets).summon(player), { intimacy: DEVOTED });
            await visitor.until(({ Session, petRequests }, devoted) => {
                petRequests.details();
                return Session.pet.friendly === devoted;
            }, DEVOTED);
            await visitor.read(({ PetInformations }, [job, egg]) => PetInformations.reqEvolution(job, egg), EMBERBACK);
        },
        buttons: ['#PetEvolution .evolve'],
        close: '#PetEvolution .close',
    },
    meal: {
        ids: [0x01a1, 0x01a3],
        async prepare({ visitor, player }) {
            player.give(APPLE, 3);
            await visitor.read(({ petRequests }) => {
                for (let press = 0; press < 3; press++) petRequests.feed();
            });
        },
        buttons: [FIRST_BOX_BUTTON],
    },
    "homunculus's meal": {
        ids: [0x022d, 0x022f],
        async prepare({ visitor, world, player }) {
            player.give(APPLE, 3);
            world.use(fighters).callHomunculus(player);
            await visitor.until(({ Session }) => Boolean(Session.homunId));
            await visitor.read(({ homunculusRequests }) => {
                for (let press = 0; press < 3; press++) homunculusRequests.feed();
            });
        },
        buttons: [FIRST_BOX_BUTTON],
    },
};

export const eventDeeds: Deeds = {
    'spin of the roulette': {
        ids: [0x0a1f, 0x0a20],
        async prepare(hand) {
            await hand.press('.rouletteIcon');
            await hand.visitor.page.locator('#Roulette .spin:not([disabled])').waitFor();
        },
        buttons: ['#Roulette .spin'],
        close: '#Roulette .close',
        async check({ visitor, world, player }) {
            const told = `0 gold, 0 silver, ${world.use(roulette).coinsOf(player)} bronze`;
            await expect.poll(() => visitor.page.locator('#Roulette .points').textContent()).toBe(told);
        },
    },
    'answer to a captcha': {
        ids: [0x0a5c, 0x0a5d],
        async prepare(hand) {
            const { client } = hand.guest;
            const picture = deflateSync(writeBmp({ width: 2, height: 2, data: new Uint8Array(16) }));
            client.send(packet(0x0a52, 20).text(RIDDLE, ANSWER_BYTES).u16(picture.length));
            const key = (await client.next(0x0a53)).u32();
            client.send(packet(0x0a54, -1).u32(key).bytes(picture));
            await client.next(0x0a55);
            client.send(packet(0x0a56, 6).u32(hand.player.id));
            await client.next(0x0a57);
            // The window opens unasked, so it takes no press at first.
            await hand.visitor.page.locator('#CaptchaAnswer:not([inert])').waitFor();
            await hand.fill('#CaptchaAnswer .answer', RIDDLE);
        },
        buttons: ['#CaptchaAnswer .ok'],
    },
};
