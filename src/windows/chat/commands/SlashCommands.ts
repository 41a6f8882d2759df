import { ConfigStore } from '../../../core/state/ConfigStore';
import { getMessage } from '../../../db/lookups/messages';
import { Emotions } from '../../../db/tables/world/Emotions';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { ChatType } from '../../../player/chat/lineKinds';
import { characterCommands } from './characterCommands';
import { effectListCommand, perfCommand, weatherCommand } from './developerCommands';
import { masterCommands } from './masterCommands';
import { reply } from './reply';
import { command, type SlashCommand } from './SlashCommand';
import { settingCommands } from './settingCommands';
import { socialCommands } from './socialCommands';

const NO_SUCH_COMMAND_MESSAGE = 95;
const RULE = '='.repeat(23);
/** The most points by which one request can raise a status value, because the packet has one byte for them. */
const MAX_RAISE = 255;
const STATUS_IDS = new Map([
    ...['str', 'agi', 'vit', 'int', 'dex', 'luk'].map((name, place) => [name, 13 + place] as const),
    ...['pow', 'sta', 'wis', 'spl', 'con', 'crt'].map((name, place) => [name, 219 + place] as const),
]);

let table: Map<string, SlashCommand> | undefined;
const aliases = new Map<string, SlashCommand>();

/** The table of all commands. It is made on first use, when the configuration is known. */
function getTable(): Map<string, SlashCommand> {
    if (table) return table;
    table = new Map(Object.entries({ ...settingCommands, ...characterCommands, ...socialCommands, ...masterCommands }));
    table.set('commands', command('Show available commands.', listCommands, 'cmd', 'h', 'help'));
    if (ConfigStore.get('development', false)) {
        table.set('weather', weatherCommand).set('d_effectmanager', effectListCommand);
    }
    if (ConfigStore.get('perfProbe', false)) table.set('perf', perfCommand);
    SlashCommands.reloadAliases();
    return table;
}

function listCommands(): void {
    const sorted = [...getTable()].sort(([a], [b]) => (a < b ? -1 : 1));
    const list = (heading: string, isCustom: boolean, type: number) => {
        const lines = sorted
            .filter(([, { custom = false }]) => custom === isCustom)
            .map(([name, { aliases: words = [], description }]) => {
                const others = words.length > 0 ? ` (${words.join(', ')})` : '';
                return `/${name}${others} : ${description || 'Unknown description.'}\n`;
            });
        if (lines.length > 0) reply(`${RULE}\n${heading}\n${RULE}\n${lines.join('')}`, type);
    };
    list('Available Commands:', false, ChatType.BLUE);
    list('Custom Commands:', true, ChatType.INFO);
}

/** Asks the server to raise a status value, for a text such as "str+ 5". */
function raiseStatus(text: string): boolean {
    const [, name = '', amount] = /^(\w{3})\+ (\d+)$/.exec(text) ?? [];
    const statusID = STATUS_IDS.get(name);
    const changeAmount = Number(amount);
    if (statusID === undefined || changeAmount === 0 || changeAmount > MAX_RAISE) return false;
    sendRequest(PACKET.CZ.STATUS_CHANGE, { statusID, changeAmount });
    return true;
}

function showEmotion(word: string): boolean {
    const type = Emotions.commands[word];
    if (type !== undefined) sendRequest(PACKET.CZ.REQ_EMOTION, { type });
    return type !== undefined;
}

/** The commands that a player types into the chat, after a "/". */
export const SlashCommands = {
    /** Runs a command, given as the text after the slash. */
    processCommand(text: string): void {
        const [word] = text.split(' ');
        const found = getTable().get(word) ?? aliases.get(word);
        if (found) found.callback(text);
        else if (!raiseStatus(text) && !showEmotion(word)) reply(getMessage(NO_SUCH_COMMAND_MESSAGE));
    },

    /** Adds a command, or replaces the one with the same name. */
    add(
        name: string,
        description = '',
        callback: SlashCommand['callback'] = () => {},
        words: readonly string[] = [],
        custom = true,
    ): void {
        getTable().set(name, { description, callback, aliases: words, custom });
        SlashCommands.reloadAliases();
    },

    remove(name: string): void {
        getTable().delete(name);
        SlashCommands.reloadAliases();
    },

    isEnabled(name: string): boolean {
        return getTable().has(name);
    },

    /** Collects the aliases of all commands. If two commands have the same alias, the later one gets it. */
    reloadAliases(): void {
        aliases.clear();
        for (const entry of getTable().values()) {
            for (const alias of entry.aliases ?? []) aliases.set(alias, entry);
        }
    },
};
