import { parseArgs } from 'node:util';
import { type Feed, feeds } from './feeds';
import { PracticeServer } from './PracticeServer';
import { serveApp, serveSources } from './serveApp';
import { CLIENT_DATES, PORTS } from './settings';

// For playing by hand: npx tsx tools/practice-server/startPracticeServer.ts [--app | --sources] [client date] [feed]

const PROXY_PORT = 6950;

function giveUp(reason: string): never {
    console.error(reason);
    process.exit(1);
}

const { values, positionals } = parseArgs({
    options: { app: { type: 'boolean' }, sources: { type: 'boolean' } },
    allowPositionals: true,
});
const [date = CLIENT_DATES[0], feed = 'packets'] = positionals;
const clientDate = CLIENT_DATES.find((known) => known === Number(date));
if (!clientDate || !Object.hasOwn(feeds, feed)) {
    giveUp(`The client date is one of ${CLIENT_DATES.join(', ')}, the feed one of ${Object.keys(feeds).join(', ')}.`);
}

const server = new PracticeServer({ clientDate, feed: feed as Feed, greetsWithReward: true });
const socketProxy = await server
    .listen(PROXY_PORT)
    .catch((error: Error) => giveUp(`The practice server cannot start: ${error.message}`));

console.log(`\nPractice server  127.0.0.1:${PORTS.account}, packetver ${clientDate}, socketProxy ${socketProxy}`);
for (const { user, password } of server.world.settings.accounts) {
    console.log(`Account          ${user}, password ${password}`);
}
const page = values.sources ? await serveSources(server) : values.app ? await serveApp(server) : undefined;
if (page) console.log(`Play at          ${page.resolvedUrls!.local[0]}\n`);
