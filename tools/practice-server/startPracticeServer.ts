/*
 * Checks the client date and feed from the command line, then opens the practice server with them.
 * With `--app` it also serves the built app, whose settings are led to this server's socket
 * address. Wrong arguments or a failed start end the process with code 1.
 */
import { parseArgs } from 'node:util';
import { SAMPLE_RECORDING_FILE } from '../sample-game/sampleRecordingFile';
import { type Feed, feeds } from './feeds';
import { openPracticeServer } from './openPracticeServer';
import { leadTo, serveApp } from './serveApp';
import { CLIENT_DATES } from './settings';

// Starts the practice server by hand: npx tsx tools/practice-server/startPracticeServer.ts [--app] [client date] [feed]

function giveUp(reason: string): never {
    console.error(reason);
    process.exit(1);
}

const { values, positionals } = parseArgs({ options: { app: { type: 'boolean' } }, allowPositionals: true });
/**
 * The words count by position, so a feed can only be given after a date.
 */
const [date = CLIENT_DATES[0], feed = 'packets'] = positionals;
/**
 * A word that is no number becomes NaN, which equals no known date and so is refused below.
 */
const clientDate = CLIENT_DATES.find((known) => known === Number(date));
if (!clientDate || !Object.hasOwn(feeds, feed)) {
    giveUp(`The client date is one of ${CLIENT_DATES.join(', ')}, the feed one of ${Object.keys(feeds).join(', ')}.`);
}

const { server, socketProxy } = await openPracticeServer({ clientDate, feed: feed as Feed }).catch((error: Error) =>
    giveUp(`The practice server cannot start: ${error.message}`),
);
if (values.app) {
    const page = await serveApp(server, { plugins: [leadTo(() => socketProxy)] });
    console.log(`Recording        ${SAMPLE_RECORDING_FILE}`);
    console.log(`Play at          ${page.resolvedUrls!.local[0]}\n`);
}
