import { readModules, resolveImport } from './moduleGraph';

// Part of `npm run lint`. Reports imports from a higher floor; ARCHITECTURE.md lists the floors. Biome's own rule
// can't: it sees only the text of an import, and "../player/…" may be the floor `player` or another folder of that
// name. Also reports modules that read the player's belongings or state from a window, because `player` keeps these.
// Tests may import from any floor.

/** The floors from the lowest to the highest. */
const FLOORS = [
    ['core', 'platform', 'preferences'],
    ['Loaders', 'Packets'],
    ['worker', 'network'],
    ['db'],
    ['player'],
    ['renderer'],
    ['ui'],
    ['entities'],
    ['effects'],
    ['scene'],
    ['windows'],
    ['controls'],
    ['engine', 'ai'],
    ['mobile'],
    ['launcher', 'offline', 'replay'],
    ['main.ts'],
];
/** The folder that imports nothing of the game, and that no module of the game imports. */
const APART = 'touch-test';
const IMPORT = /(?:\bfrom |\bimport ?\(?\s*)'(\.[^']*)'/g;

/**
 * Members of a window that higher floors may use: how it is shown, what its open dialog is about, and what replaces it.
 */
const ASKABLE = [
    /^(frame|ui|phone|query|queryAll|getUI|getRoot|whileShown|isPlacedByHand|_host|isShown|__loaded)$/,
    /^(isOpen|isAsked|ownerID|MailID|selectedSlot|presenter)$/,
    // Constants of a window, such as its types.
    /^([A-Z_\d]+|Type)$/,
];
const ASKING_NAME = /^(get|find|is|has|list|count)[A-Z](?!\w*Failed)/;
const NAMED_IMPORT = /import \{([^}]*)\} from '(\.[^']*)'/g;
/** Finds a use of a module's member, with the bracket of a call or the sign of an assignment after it. */
const MEMBER = /\b([A-Z]\w*)\.(?:getUI\(\)\??\.)?(\w+)(\(| (?:\?\?|\+)?=(?!=))?/g;
/** Finds several members that are taken from a module in one statement. */
const MEMBERS = /\{([^{}]*)\} = ([A-Z]\w*)\b(?:\.getUI\(\))?(?=;| \?\?)/g;

const getFolder = (path: string) => path.split('/')[0];
const getFloor = (path: string) => FLOORS.findIndex((folders) => folders.includes(getFolder(path)));

function mayImport(from: string, to: string): boolean {
    if (getFolder(from) === APART) return getFolder(to) === APART;
    return getFloor(to) >= 0 && getFloor(to) <= getFloor(from);
}

/**
 * Lists the members of windows that a module reads, or calls by a name such as `get…` or `is…`. Setting a slot and
 * telling a window something are allowed.
 */
function findReads(path: string, text: string): Set<string> {
    const imports = [...text.matchAll(NAMED_IMPORT)].filter(([, , id]) =>
        resolveImport(path, id).startsWith('windows/'),
    );
    const windows = new Set(imports.flatMap(([, names]) => names.match(/\w+/g)));
    const takenOut = [...text.matchAll(MEMBERS)].flatMap(([, members, window]) =>
        members.split(',').map((member) => ['', window, member.split(/[:=]/)[0].trim()]),
    );
    const reads = [...text.matchAll(MEMBER), ...takenOut].filter(
        ([, window, member, next]) =>
            windows.has(window) &&
            !ASKABLE.some((names) => names.test(member)) &&
            (!next || (next === '(' && ASKING_NAME.test(member))),
    );
    return new Set(reads.map(([, window, member]) => `${window}.${member}`));
}

function report(path: string, fault: string): void {
    console.error(`src/${path}: ${fault} (see ARCHITECTURE.md)`);
    process.exitCode = 1;
}

for (const [path, text] of readModules()) {
    for (const [, id] of text.matchAll(IMPORT)) {
        if (!mayImport(path, resolveImport(path, id))) report(path, `'${id}' is not on this floor or below`);
    }
    if (getFloor(path) <= getFloor('windows')) continue;
    for (const read of findReads(path, text)) report(path, `${read} is read from a window`);
}
