/** A row of a table of commands. */
export interface SlashCommand {
    /** The text for the help listing. */
    readonly description: string;
    /** Called with the whole text after the slash, including the command's own word. */
    readonly callback: (text: string) => void;
    readonly aliases?: readonly string[];
    /** Whether the help lists the command apart from the game's own commands. */
    readonly custom?: boolean;
}

export type CommandTable = Readonly<Record<string, SlashCommand>>;

type Callback = SlashCommand['callback'];

export const command = (description: string, callback: Callback, ...aliases: string[]): SlashCommand => ({
    description,
    callback,
    aliases,
});

/** The text after the command's word and its blanks. */
export const readRest = (text: string): string => text.replace(/^\S*\s*/, '');

// The functions below make callbacks that do nothing when the player leaves out an argument.

export const withRest =
    (use: (rest: string) => void): Callback =>
    (text) => {
        const rest = readRest(text);
        if (rest) use(rest);
    };

/** Makes a command that takes a name, which may stand in double quotes. */
export const withName = (use: (name: string) => void): Callback =>
    withRest((rest) => {
        const [name] = rest.replace(/^"/, '').split('"');
        if (name.trim()) use(name);
    });

export const withNumbers = (count: number, use: (...numbers: number[]) => void): Callback =>
    withRest((rest) => {
        const numbers = /^[\d\s]*/.exec(rest)?.[0].match(/\d+/g) ?? [];
        if (numbers.length >= count) use(...numbers.slice(0, count).map(Number));
    });

/** Makes a command that takes a map's name and a cell. */
export const withPlace = (use: (map: string, x: number, y: number) => void): Callback =>
    withRest((rest) => {
        const place = /^(\S+)\s+(\d+)\s+(\d+)/.exec(rest);
        if (place) use(place[1], Number(place[2]), Number(place[3]));
    });
