/*
 * Lists the items of the sample game as fixed-order rows: number, name, picture shape and tint,
 * description, and a last object for what only some items have. The rows are plain data, and the
 * almanac's text is kept apart because it is too long for a row. Other tables point to items by
 * number, such as 501 and 512 in the quest and attendance rewards. The rows are not sorted
 * throughout (4700 follows 9003), so an item has to be found by its number and not by its
 * position.
 */
import type { Tint } from '../skin/painters/Painter';
import type { Shape } from '../skin/painters/traceShape';

/**
 * Every field is optional, and a row without extras has no sixth element at all, so a reader has
 * to allow for both a missing object and a missing field. The presence of cardPrefix or book is
 * what makes an item a card or a book; no separate type field exists that could contradict it.
 */
export interface ItemExtras {
    /**
     * The rows that set this use 1 to 3. Equipment may leave it out: the Straw Hat has a view but
     * no slots, so a reader must not infer one from the other.
     */
    readonly slots?: number;
    /** The kind of a weapon, or the look of a headgear. */
    readonly view?: number;
    /** The item's name before it is identified. */
    readonly unknownAs?: string;
    /** Makes the item a card. An item with this card gets the word in its name. */
    readonly cardPrefix?: string;
    /** Makes the item a book with this text. */
    readonly book?: string;
}

/**
 * Elements are told apart by position alone. Name and description are both strings, so the
 * compiler would not notice if they were swapped. For 512, 'Apple' is the name, 'apple' the shape
 * and 'red' the tint. A line break in the description starts a new line, and a colour code such as
 * ^777777 is closed with ^000000 in each row that uses one.
 */
export type SampleItem = readonly [id: number, name: string, Shape, Tint, description: string, ItemExtras?];

/**
 * Line breaks and blank lines inside the backticks are part of the book, so indenting this text to
 * match the code would change what is read. Each heading sits between a colour code and ^000000,
 * which keeps the colour from running into the lines below. The constant must stay above
 * sampleItems: the row for 11001 reads it while the module loads, and a later declaration would
 * throw a ReferenceError.
 */
const ALMANAC = `%f8edd3
^8a5a3cThe Miller's Almanac^000000
Sow when the thistlebacks wake, and reap before they sleep.
A bread knife is a fine thing, but a carving knife is finer.
Berries pressed at dawn make the best draught.

^8a5a3cSpring^000000
Mend the fence before the grass hides the gaps.
Grease the mill while the wind is still making up its mind.

^8a5a3cSummer^000000
A straw hat is worth two shady trees, for it comes along.
Never count your apples while they hang.

^8a5a3cAutumn^000000
Thistle down in the bedding, and none in the flour.
Sharpen in the evening what you will need at dawn.

^8a5a3cWinter^000000
Sit by the hearth, and read this book again.`;

// biome-ignore format: a row for each item
export const sampleItems: readonly SampleItem[] = [
    [501, 'Berry Draught', 'flask-round', 'red', 'Pressed from the berries of the meadow.\n^777777Restores some HP.^000000', { unknownAs: 'Red Flask' }],
    [504, 'Milk Draught', 'flask-round', 'steel', 'A gift for the first day of the calendar.'],
    [505, 'Dew Draught', 'flask-round', 'blue', 'Gathered before sunrise.\n^777777Restores some SP.^000000'],
    [512, 'Apple', 'apple', 'red', 'From the tree behind the hut.\n^777777Restores a little HP.^000000'],
    [607, 'Golden Cherry', 'cherry', 'gold', 'Ripe once in a long while.'],
    [611, 'Reading Glass', 'search', 'steel', 'Shows what an unknown thing is.'],
    [613, "Smith's Hammer", 'hammer', 'steel', 'Forges a blade. Stones and Star Crumbs make it a better one.'],
    [909, 'Thistle Down', 'feather', 'purple', 'What a thistleback leaves behind. Traders buy it.'],
    [994, 'Ember Stone', 'flame', 'orange', 'Gives a forged weapon the nature of fire.'],
    [1000, 'Star Crumb', 'star', 'gold', 'Makes a forged weapon stronger.'],
    [1010, 'Bog Iron', 'mountain', 'steel', 'Refines equipment. A failure shatters it.'],
    [1116, 'Harvest Blade', 'sword', 'gold', 'So long that it takes both hands.\nAttack: 60', { slots: 2, view: 3, unknownAs: 'Long Sword' }],
    [1201, 'Bread Knife', 'sword', 'steel', 'Good for bread, and not bad against thistles.\nAttack: 17', { slots: 3, view: 1, unknownAs: 'Knife' }],
    [1204, 'Carving Knife', 'sword', 'blue', 'Kept sharp for feast days.\nAttack: 30', { slots: 2, view: 1, unknownAs: 'Knife' }],
    [1701, 'Willow Bow', 'bow-arrow', 'wood', 'Bent from a willow by the pond.\nAttack: 15', { slots: 3, view: 11, unknownAs: 'Bow' }],
    [1750, 'Reed Arrow', 'move-up-right', 'wood', 'Light and straight.\nAttack: 25'],
    [2101, 'Barrel Lid', 'shield', 'wood', 'It has a handle, so it is a shield.\nDefence: 20', { slots: 1, unknownAs: 'Shield' }],
    [2208, 'Straw Hat', 'hard-hat', 'gold', 'Keeps the sun off.\nDefence: 2', { view: 9001, unknownAs: 'Hat' }],
    [2301, 'Linen Shirt', 'shirt', 'teal', 'Woven in the valley.\nDefence: 10', { slots: 1, unknownAs: 'Shirt' }],
    [4001, 'Thistleback Card', 'bug', 'green', 'Set it into a weapon.\nLUK +2', { cardPrefix: 'Prickly' }],
    [7539, 'Meadow Coin', 'coins', 'gold', 'Good at every fair in the vale.'],
    [9001, 'Thistleback Egg', 'egg', 'blue', 'Something prickly sleeps in it.'],
    [9002, 'Sunback Egg', 'egg', 'gold', 'It glows a little in the dark.'],
    [9003, 'Emberback Egg', 'egg', 'red', 'Warm to the touch.'],
    [4700, 'Rune of Might', 'hexagon', 'red', 'An enchant.\nSTR +1'],
    [4701, 'Great Rune of Might', 'hexagon', 'orange', 'An enchant.\nSTR +2'],
    [4710, 'Rune of Wit', 'hexagon', 'blue', 'An enchant.\nINT +1'],
    [6225, 'Pure Iron', 'gem', 'teal', 'Refines equipment. A failure only costs a level.'],
    [6635, "Smith's Blessing", 'anvil', 'gold', 'Keeps an item from harm when refining fails.'],
    [7620, 'Star Shard', 'star', 'purple', 'Raises grades and pays for enchants.'],
    [7621, 'Lucky Dust', 'clover', 'green', 'Betters the chance of a higher grade.'],
    [11001, "Miller's Almanac", 'book', 'orange', 'Well thumbed, with flour between the pages.', { book: ALMANAC }],
    [12210, 'Lucky Clover', 'clover', 'green', 'It has a leaf to spare.'],
    [23101, 'Whetstone', 'anvil', 'grey', 'Reforms a Bread Knife into a Carving Knife.'],
    [23102, 'Berry Press', 'package-open', 'red', 'Turns apples and thistle down into draughts.'],
    [23103, 'Polishing Kit', 'sparkles', 'blue', 'Raises a knife by one refine level.'],
    [62021, 'VIP Pass', 'ticket', 'gold', 'Makes you a VIP for 30 days.'],
];
