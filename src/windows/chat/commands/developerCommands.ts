/*
 * Provides chat commands for trying out weather effects, printing the effect list and reading the
 * performance probe. The weather and probe callbacks split the typed text into lower-case words
 * and choose an action by the first word after the command. Answers go to the chat, and fuller
 * data goes to the console. The commands are exported singly, so that the command table can add
 * each one depending on the configuration.
 */
import { Session } from '../../../core/state/Session';
import { EffectIds } from '../../../db/tables/skills/EffectIds';
import { EffectManager } from '../../../effects/EffectManager';
import { Renderer } from '../../../renderer/frame/Renderer';
import { CloudWeather } from '../../../renderer/map/weather/clouds/CloudWeather';
import { FireworksWeather } from '../../../renderer/map/weather/FireworksWeather';
import { LeavesWeather } from '../../../renderer/map/weather/LeavesWeather';
import { RainWeather } from '../../../renderer/map/weather/rain/RainWeather';
import { SnowWeather } from '../../../renderer/map/weather/SnowWeather';
import { PerfProbe } from '../../../renderer/probes/PerfProbe';
import { reply } from './reply';
import { command, type SlashCommand } from './SlashCommand';

const WEATHER_USAGE = 'Usage: /weather snow|rain|leaves|sakura|fireworks|cloud|cloud2|off';
const PERF_USAGE = 'Usage: /perf [reset|slow|overlay on|off]';
const END_WORDS = ['off', 'stop', 'clear'];

/**
 * Keyed by the word typed after the command. The word "on" starts the same effect as "snow".
 */
const WEATHER = new Map<string, readonly [effectId: number, answer: string]>([
    ['snow', [EffectIds.EF_SNOW, 'Snow started.']],
    ['on', [EffectIds.EF_SNOW, 'Snow started.']],
    ['rain', [EffectIds.EF_RAIN, 'Rain started.']],
    ['sakura', [EffectIds.EF_SAKURA, 'Cherry tree leaves have begun to fall.']],
    ['leaves', [EffectIds.EF_MAPLE, 'Fallen leaves fall.']],
    ['fireworks', [EffectIds.EF_POKJUK, 'Fireworks are launched.']],
    ['cloud', [EffectIds.EF_CLOUD, 'Clouds appear.']],
    ['cloud2', [EffectIds.EF_CLOUD2, 'Alternative clouds appear.']],
]);

/**
 * The callback's text includes the command's own word, which slice(1) drops: "weather Snow" gives
 * ["snow"], and "weather" alone gives an empty list, so the callers' default words apply.
 */
const readWords = (text: string) => text.toLowerCase().trim().split(/\s+/).slice(1);

function changeWeather(text: string): void {
    const [word = 'help'] = readWords(text);
    // Answered before the player is looked up, so the usage text can be read without one.
    if (word === 'help') {
        reply(WEATHER_USAGE);
        return;
    }
    const player = Session.Entity;
    if (!player) return;
    // A value of 0 also falls through to the next one. The same ID is used for starting and for
    // stopping weather, so both must derive it in this way.
    const ownerAID = player.GID || Session.GID || Session.AID;
    const weather = WEATHER.get(word);
    if (weather) {
        const [effectId, answer] = weather;
        EffectManager.spam({ effectId, ownerAID });
        reply(answer);
    } else if (END_WORDS.includes(word)) {
        // All five kinds are stopped, whichever of them was started.
        const kinds = [SnowWeather, RainWeather, LeavesWeather, FireworksWeather, CloudWeather];
        for (const kind of kinds) kind.stop(ownerAID, Renderer.tick);
        reply('Weather stopping.');
    } else {
        reply(`Unknown weather. ${WEATHER_USAGE}`);
    }
}

function reportStats(): void {
    const stats = PerfProbe.stats();
    const { fps, drawingSeconds, frameMs, workMs, drawCalls, hitches } = stats;
    console.log('[PerfProbe] stats', stats);
    const frames = `${fps} fps over ${drawingSeconds} s of drawing: frame p50 ${frameMs.p50} / p99 ${frameMs.p99} ms`;
    reply(`${frames}, work ${workMs.avg} ms, ${drawCalls.avg} draws, ${hitches} hitches`);
}

function reportSlowFrames(): void {
    const listed = PerfProbe.slowFrames();
    // This is the full count, which can exceed the number of frames listed. With 120 counted and
    // 50 listed, the reply gives 120 and adds that the first 50 are listed.
    const count = PerfProbe.stats().slowFrames;
    console.table(listed);
    const cut = count > listed.length ? `; the first ${listed.length} are listed` : '';
    reply(`${Math.max(count, listed.length)} frames over 33 ms since the last reset${cut}.`);
}

function resetProbe(): void {
    PerfProbe.reset();
    reply('Performance probe reset.');
}

/**
 * With no word it reports the statistics. For "overlay", only "off" hides it; any other setting,
 * or none, shows it.
 */
function askProbe(text: string): void {
    const [word = 'stats', setting] = readWords(text);
    // Comes first, so every word gets this answer while the probe is not enabled.
    if (!PerfProbe.enabled) reply('The performance probe is not running.');
    else if (word === 'stats') reportStats();
    else if (word === 'reset') resetProbe();
    else if (word === 'slow') reportSlowFrames();
    else if (word === 'overlay') PerfProbe.overlay(setting !== 'off');
    else reply(PERF_USAGE);
}

export const weatherCommand = command(`Dev-only weather toggle. ${WEATHER_USAGE}`, changeWeather);
/**
 * The helper has no parameter for custom, so the flag is added to its result. It puts the command
 * under the custom heading in the help.
 */
export const effectListCommand: SlashCommand = {
    ...command('Print EffectManager list to console.', () => EffectManager.debug(), 'd_em'),
    custom: true,
};
export const perfCommand = command(`Performance probe. ${PERF_USAGE}`, askProbe);
