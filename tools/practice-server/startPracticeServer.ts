import { type Feed, feeds } from './feeds';
import { CLIENT_DATES, PORTS } from './PracticeGame';
import { PracticeServer } from './PracticeServer';

// For playing by hand: npx tsx tools/practice-server/startPracticeServer.ts [client date] [feed]

const PORT = 6950;

const [date = CLIENT_DATES[0], feed = 'packets'] = process.argv.slice(2);
const clientDate = CLIENT_DATES.find((known) => known === Number(date));
if (!clientDate || !Object.hasOwn(feeds, feed)) {
    console.error(
        `The client date is one of ${CLIENT_DATES.join(', ')}, the feed one of ${Object.keys(feeds).join(', ')}.`,
    );
    process.exit(1);
}

const server = new PracticeServer({ clientDate, feed: feed as Feed, report: (line) => console.log(line) });
const [{ user, password }] = server.game.accounts;
console.log(`socketProxy     ${await server.listen(PORT)}
account server  127.0.0.1:${PORTS.account}, packetver ${clientDate}
player          ${user}, password ${password}`);
