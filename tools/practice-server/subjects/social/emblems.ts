/*
 * Stores guild emblems sent over the web and serves them again, with a separate step that spreads
 * the new version on the map server. Both web paths pass through `forGuild`, which reads the form,
 * then finds the account and the guild before it calls the answer. `upload` changes the guild
 * alone; `announce` later copies the version into the members' looks and sends it to all players.
 */
import { packet } from '../../PacketWriter';
import { subject, type WebAnswer } from '../../Subject';
import type { Guild } from '../../world/Guild';
import type { Player } from '../../world/Player';
import { guilds } from './guilds';

const MAX_EMBLEM_BYTES = 50_000;

/** The web service that keeps the guilds' emblems, and the map server's notice of a new one. */
export const emblems = subject((world) => {
    const { all, ledBy } = world.use(guilds);

    /** Wraps an answer so that it is only given to requests with the token of the account's login. */
    const forGuild =
        (answer: (guild: Guild, accountId: number, form: FormData) => Response): WebAnswer =>
        async (request) => {
            // A body that cannot be read as a form becomes undefined here, so it ends in a 400
            // answer and not in a rejected promise.
            const form = await request.formData().catch(() => undefined);
            if (!form) return new Response('A form is expected.', { status: 400 });
            const account = world.findByWebToken(Number(form.get('AID')), String(form.get('AuthToken')));
            if (!account) return new Response('Not logged in.', { status: 403 });
            const guild = [...all].find(({ id }) => id === Number(form.get('GDID')));
            return guild ? answer(guild, account.id, form) : new Response('No such guild.', { status: 404 });
        };

    function upload(guild: Guild, accountId: number, form: FormData): Response {
        const file = form.get('Img');
        if (guild.master?.id !== accountId) return new Response('Only the master may.', { status: 403 });
        if (!(file instanceof Blob) || file.size > MAX_EMBLEM_BYTES) return new Response('No emblem.', { status: 400 });
        // The content type follows the `ImgType` field and not the file's own type: 'GIF' gives
        // image/gif, and other values give image/bmp.
        guild.emblem = new Blob([file], { type: form.get('ImgType') === 'GIF' ? 'image/gif' : 'image/bmp' });
        // The count goes up before it is sent, so a guild at version 3 answers with 4.
        return Response.json({ version: ++guild.emblemVersion });
    }

    const download = ({ emblem }: Guild) =>
        emblem ? new Response(emblem) : new Response('No emblem.', { status: 404 });

    function announce(player: Player): void {
        const guild = ledBy(player);
        if (!guild) return;
        for (const { look } of guild.members.keys()) look.emblemVersion = guild.emblemVersion;
        world.sendToAll(packet(0x0b47, 14).u32(guild.id, guild.emblemVersion, player.id));
    }

    return {
        requests: [[0x0b46, 10, announce]],
        paths: { '/emblem/upload': forGuild(upload), '/emblem/download': forGuild(download) },
    };
});
