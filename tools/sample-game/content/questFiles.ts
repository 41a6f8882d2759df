/*
 * Builds five data files as pairs of a path and its bytes: three carry Lua text and two carry BSON
 * documents. The tables are fixed when the module loads, except the attendance script, which is
 * written anew on each call because it contains the current year. Text goes through one encoder,
 * while the reputation objects go straight to the BSON serialiser. Rewards refer to items by
 * number, so those numbers have to exist among the sample items.
 */
import { serialize } from 'bson';

/**
 * Rewards are optional: 7003 and 7005 have none, and 7004 gives only experience. Experience is
 * written as a quoted string, but item numbers and amounts are plain numbers. A backslash or a
 * dollar sign with a brace would be taken by the template literal before Lua sees it.
 */
const QUESTS = `
QuestInfoList = {
    [7001] = {
        Title = "Thistles Again", Summary = "Clear the path to the mill.",
        Description = { "The miller cannot reach his mill.", "Drive off five thistlebacks." },
        RewardEXP = "50", RewardItemList = { { ItemID = 501, ItemNum = 5 } }
    },
    [7002] = {
        Title = "A First Lesson", Summary = "Get the better of a thistleback.",
        Description = { "They are ^C00000prickly^000000, but slow.", "Take an <ITEM>apple<INFO>512</INFO></ITEM> along." },
        RewardEXP = "20", RewardJEXP = "10", RewardItemList = { { ItemID = 512, ItemNum = 3 } }
    },
    [7003] = {
        Title = "The Old Orchard", Summary = "See what lies to the south.",
        Description = { "A <NAVI>passage<INFO>new_zone01,44,19,0,000,0</INFO></NAVI> leads out of the meadow." }
    },
    [7004] = {
        Title = "Down for the Pillows", Summary = "Winter is not far.",
        Description = { "The miller's pillows have gone flat. Twenty thistlebacks have enough down." }, RewardEXP = "200"
    },
    [7005] = {
        Title = "Flour Day", Summary = "The mill grinds once a day.", Description = { "Come back tomorrow." }
    },
}`;

/**
 * Unlike a quest, an achievement always has its reward table here, even when it is empty, as for
 * 200102. The resource field is a list of tables although each entry has just one goal.
 */
const ACHIEVEMENTS = `
achievement_tbl = {
    [200001] = {
        group = "BATTLE", major = 3, minor = 1, title = "First Prickle", score = 10,
        content = { summary = "Defeat a monster.", details = "The meadow is a little safer for it." },
        resource = { { text = "Defeat 1 monster" } }, reward = { title = 1001, item = 501 }
    },
    [200101] = {
        group = "BATTLE", major = 3, minor = 1, title = "Weeder", score = 20,
        content = { summary = "Defeat ten monsters.", details = "They do grow back." },
        resource = { { text = "Defeat 10 monsters" } }, reward = { item = 501 }
    },
    [200102] = {
        group = "ADVENTURE", major = 2, minor = 0, title = "Under Old Trees", score = 10,
        content = { summary = "Visit the orchard.", details = "Nobody has picked these apples for years." },
        resource = { { text = "Enter the Old Orchard" } }, reward = {}
    },
}`;

/** The event lasts the year in which the game is built. */
const writeAttendance = (year: number) => `
function main()
    InsertCheckAttendanceConfig("", ${year}0101, ${year}1231)
    for day = 1, 20 do InsertCheckAttendanceReward(day, day % 5 == 0 and 501 or 512, day) end
end`;

/**
 * The numbers in ReputeList are keys of REPUTES, so group 2 holds Thistlebacks (3) and Folk of the
 * Glade (4). Renumbering a reputation means changing both tables.
 */
const REPUTE_GROUPS = {
    1: { Name: 'Villagers', ReputeList: [1, 2] },
    2: { Name: 'The Wild', ReputeList: [3, 4] },
};

/**
 * BSON field names are strings, so the numeric keys are stored as "1" to "4", while the members of
 * ReputeList stay numbers. Whoever joins the two has to convert one side.
 */
const REPUTES = {
    1: { Name: 'The Mill', MaxPoint_Positive: 5000, Invisible: 'VISIBLE_TRUE' },
    2: { Name: 'Orchard Keepers', MaxPoint_Positive: 3000, Invisible: 'VISIBLE_TRUE' },
    3: { Name: 'Thistlebacks', MaxPoint_Positive: 3000, Invisible: 'VISIBLE_TRUE' },
    4: { Name: 'Folk of the Glade', MaxPoint_Positive: 3000, Invisible: 'VISIBLE_EXIST' },
};

/**
 * Encodes as UTF-8 without a byte order mark. The three texts are plain ASCII, so each character
 * becomes one byte; an accented letter would take more.
 */
const encode = (text: string) => new TextEncoder().encode(text);

/** The tables of quests, achievements, attendance and reputation. */
export const questFiles = (): [name: string, bytes: Uint8Array][] => [
    ['System\\OngoingQuestInfoList.lub', encode(QUESTS)],
    ['System\\achievement_list.lub', encode(ACHIEVEMENTS)],
    ['System\\CheckAttendance.lub', encode(writeAttendance(new Date().getFullYear()))],
    ['data\\contentdata\\repute\\reputegroupdata.bson', serialize({ ReputeGroup: REPUTE_GROUPS })],
    ['data\\contentdata\\repute\\reputeinfodata.bson', serialize({ reputeInfo: REPUTES })],
];
