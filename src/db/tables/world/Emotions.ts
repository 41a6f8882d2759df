/**
 * Emotions by type: the frame in the emotion sprite, the position in the emotion list (null: not listed), and the words
 * for the chat. The Korean words are written as windows-1252 shows their EUC-KR bytes.
 */
const ROWS: readonly (readonly [frame: number, listPosition: number | null, ...words: string[]])[] = [
    [0, 0, '!'],
    [1, 1, '?'],
    [2, 2, 'ho', 'delight', 'rlQma', '¤¡'],
    [3, 3, 'lv', 'heart', 'gkxm'],
    [5, 5, 'swt', 'sweat', 'Eka'],
    [6, 6, 'ic', 'aha', 'dkgk'],
    [7, 7, 'an', 'fret', 'Wkwmd'],
    [8, 8, 'ag', 'ghk', 'anger'],
    [9, 9, '$', 'money', 'ehs'],
    [10, 10, '...'],
    [12, 12, 'scissors', 'rkdnl', 'gawi'],
    [11, 11, 'rock', 'wnajr', 'bawi', 'qkdnl', '¹ÙÀ§'],
    [13, 13, 'paper', 'qh', 'bo'],
    [14, null],
    [4, 4, 'lv2'],
    [15, 14, 'thx', '¤£'],
    [16, 15, 'wah'],
    [17, 16, 'sry', 'sorry'],
    [18, 17, 'heh', 'ÇÏÇÏ', '¤·', 'smile'],
    [19, 18, 'swt2'],
    [20, 19, 'hmm'],
    [21, 20, 'no1', '¿øÃò', '¤º'],
    [22, 21, '??'],
    [23, 22, 'omg', '¤¾'],
    [24, 23, 'oh', 'o'],
    [25, 24, 'X', 'x'],
    [26, 25, 'hlp', '¤º¤º', 'help'],
    [27, 26, 'go'],
    [28, 27, 'sob'],
    [29, 28, 'gg', 'Å±', '¤»', 'ÄÉÄÉ'],
    [30, 29, 'kis'],
    [31, 30, 'kis2'],
    [32, 31, 'pif'],
    [33, 32, 'ok', '²ô´ö'],
    [1000, null],
    [34, null],
    [35, 33, 'bzz', 'e1', '¤¹'],
    [36, 34, 'rice', 'e2'],
    [37, 35, 'awsm', 'e3'],
    [38, 36, 'meh', 'e4'],
    [39, 37, 'shy', 'e5', 'ºÎ'],
    [40, 38, 'pat', 'e6'],
    [41, 39, 'mp', '¿¥', 'e7'],
    [42, 40, 'slur', 'e8'],
    [43, 41, 'com', 'e9'],
    [44, 42, 'yawn', '¤¸', 'e10'],
    [45, 43, 'grat', '¤º¤»', 'e11'],
    [46, 44, 'hp', 'ÇÇ', 'e12'],
    [47, null],
    [48, null],
    [49, null],
    [50, null],
    [51, 45, 'fsh', 'e13'],
    [52, 46, 'spin', 'e14'],
    [53, 47, 'sigh', 'ÇÑ¼û', 'e15'],
    [54, 48, 'dum', 'e16'],
    [55, 49, 'crwd', '½Ã²ø½Ã²ø', 'e17'],
    [56, 50, 'desp', 'otl', 'e18'],
    [57, null, 'dice', 'e19'],
    [58, null],
    [59, null],
    [60, null],
    [61, null],
    [62, null],
    [63, null],
    [64, 51, 'love', 'e20'],
    [65, null],
    [66, null],
    [67, 52, 'mobile', 'e21'],
    [68, 53, 'mail', 'e22'],
    [69, null, 'antenna0', 'e23'],
    [70, 54, 'antenna1', 'e24'],
    [71, 55, 'antenna2', 'e25'],
    [72, 56, 'antenna3', 'e26'],
    [73, 57, 'hum', 'Èì', 'e27'],
    [74, 58, 'abs', '¸Û', 'e28'],
    [75, 59, 'oops', '¿ó', 'e29'],
    [76, 60, 'spit', 'À¡', 'e30'],
    [77, 61, 'ene', 'e31', 'Å»·Â'],
    [78, 62, 'panic', 'e32', 'øÈ²'],
    [79, 63, 'whisp', 'e33', 'À§½ºÆÛ'],
    [80, null],
    [81, null],
    [82, null],
    [83, null],
    [84, null],
    [85, null],
    [86, null],
];

/** The type of the last emotion in the list, which is also its frame. */
const RADERE = 107;

interface EmotionTable {
    /** Emotion types by their words for the chat. */
    readonly commands: Readonly<Record<string, number | undefined>>;
    /** The first word for the chat, by sprite frame. */
    readonly names: Readonly<Record<number, string | undefined>>;
    /** Sprite frames by emotion type. */
    readonly indexes: Readonly<Record<number, number | undefined>>;
    /** Sprite frames in the order of the emotion list. */
    readonly order: readonly number[];
}

function createTable(): EmotionTable {
    // Players can type any word, so the table must not inherit names like "constructor".
    const commands: Record<string, number> = Object.create(null);
    const names: Record<number, string> = {};
    const indexes: Record<number, number> = {};
    const order: number[] = [];
    ROWS.forEach(([frame, listPosition, ...words], type) => {
        for (const word of words) commands[word] = type;
        indexes[type] = frame;
        if (listPosition !== null) order[listPosition] = frame;
        if (words.length > 0) names[frame] = words[0];
    });
    commands.radere = RADERE;
    names[RADERE] = 'radere';
    indexes[RADERE] = RADERE;
    order.push(RADERE);
    return { commands, names, indexes, order };
}

/** The pictures that characters show over their heads, with their words for the chat and their positions. */
export const Emotions = createTable();
