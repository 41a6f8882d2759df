/*
 * Builds the paths of body and head sprites from class ids. An id is first sorted by kind with the
 * ranges of classIds; the kind decides the folder and how the name is found, with a fallback look
 * for most kinds. Players take their names from jobNames, so their paths can change once more
 * names are found there. Heads follow the same split between human and Doram folders, and their
 * numbers may be remapped first.
 */
import { lowerAscii } from '../../../core/bytes/lowerAscii';
import { hasFeature } from '../../../core/state/features';
import { HairStyleRemapTable } from '../../tables/jobs/HairStyleRemapTable';
import { isCostumeJob } from '../../tables/jobs/isCostumeJob';
import { JobNameTable } from '../../tables/jobs/JobNameTable';
import { BODIES, DORAMS, EFFECTS, HEADS, HUMANS, MONSTERS, SEX_NAMES } from '../archiveNames';
import { isDoram, isHomunculus, isMercenary, isNPC, isPlayer } from './classIds';
import { jobNames } from './jobNames';

const ADMIN = '\xBF\xEE\xBF\xB5\xC0\xDA'; // 운영자
const FALCON = `${EFFECTS}/\xB8\xC5`; // 매
const OWL = `${EFFECTS}/owl`;
const HAWK = `${EFFECTS}/windhawk_hawk`;
const WOLF = `${MONSTERS}/\xBF\xF6\xB1\xD7`; // 워그

/** Class ids of invisible objects, which are on the map only to be touched. */
const WITHOUT_BODY = new Set([45, 111, 139, 2337]);

/** The class id whose sprite is shown for classes without a name. */
const FALLBACK_NPC = 46;
const FALLBACK_HOMUNCULUS = 1002;
const FALLBACK_MONSTER = 1001;

/**
 * Ids that need a look of their own. Others with the same ending get the common falcon or wolf
 * from getCompanionPath.
 */
const HUNTING_COMPANIONS: Readonly<Record<string, string>> = {
    '11_FALCON': FALCON,
    '4034_FALCON': FALCON,
    '4012_FALCON': `${FALCON}2`,
    '4056_FALCON': OWL,
    '4062_FALCON': OWL,
    '4098_FALCON': OWL,
    '4257_FALCON': HAWK,
    '4270_FALCON': HAWK,
    '4278_FALCON': HAWK,
    '4257_WUG': `${EFFECTS}/windhawk_wolf`,
};

function getPlayerBodyPath(job: number, sex: number, costumeJob: number, useOwnJob: boolean): string {
    const sexName = SEX_NAMES[sex];
    const folder = `${isDoram(job) ? DORAMS : HUMANS}/${BODIES}/${sexName}/`;
    // The default costumeJob of -1 means no costume, and so does 0 or the player's own job.
    const isCostume = hasFeature('outfits') && costumeJob > 0 && costumeJob !== job;
    if (!isCostume) return `${folder}${jobNames.getBody(job)}_${sexName}`;
    // With useOwnJob the name stays that of the player's job, while the costume still decides
    // below whether the costume_1 folder is used.
    const name = jobNames.getBody(useOwnJob ? job : costumeJob);
    return isCostumeJob(costumeJob) ? `${folder}costume_1/${name}_${sexName}_1` : `${folder}${name}_${sexName}`;
}

/**
 * The fallback id must have a name in the table, since nothing catches its absence.
 */
const spriteName = (id: number, fallback: number) => lowerAscii(JobNameTable[id] ?? JobNameTable[fallback]!);
const getMonsterPath = (id: number) => `${MONSTERS}/${spriteName(id, FALLBACK_MONSTER)}`;

function getCompanionPath(id: string): string {
    // Looks at own keys only, so a text such as "constructor" can't return something inherited
    // from Object.
    if (Object.hasOwn(HUNTING_COMPANIONS, id)) return HUNTING_COMPANIONS[id];
    if (id.includes('_FALCON')) return FALCON;
    return id.includes('_WUG') ? WOLF : getMonsterPath(FALLBACK_MONSTER);
}

/**
 * The body sprite of anything on a map, without extension. Null for things without a body. A hunter's animal has a text
 * as id, such as "11_FALCON".
 */
export function getBodyPath(id: number | string, sex: number, costumeJob = -1, useOwnJob = false): string | null {
    if (typeof id === 'string') return getCompanionPath(id);
    // Must precede the range checks: 111 also lies in the NPC range and 2337 in the monster range,
    // while 45 and 139 would end at the monster fallback.
    if (WITHOUT_BODY.has(id)) return null;
    if (isPlayer(id)) return getPlayerBodyPath(id, sex, costumeJob, useOwnJob);
    if (isNPC(id)) return `data/sprite/npc/${spriteName(id, FALLBACK_NPC)}`;
    if (isMercenary(id)) return `${HUMANS}/${BODIES}/${JobNameTable[id]}`;
    if (isHomunculus(id)) return `data/sprite/homun/${spriteName(id, FALLBACK_HOMUNCULUS)}`;
    // Takes every id that no check above claimed, even one outside the monster ranges; without a
    // name it looks like class 1001.
    return getMonsterPath(id);
}

export function getAdminPath(sex: number): string {
    return `${HUMANS}/${BODIES}/${SEX_NAMES[sex]}/${ADMIN}_${SEX_NAMES[sex]}`;
}

/** The number of a head in its file names. */
export function getHeadFile(hair: number, sex: number, isDoramHead: boolean): number {
    // Rows 0 and 1 are for human heads, 2 and 3 for Doram heads, so a male Doram reads row 3. A
    // style without an entry, or with 0, keeps its number.
    return HairStyleRemapTable[isDoramHead ? sex + 2 : sex]?.[hair] || hair;
}

export function getHeadPath(hair: number, job: number, sex: number, hasOrcFace = false): string {
    if (hasOrcFace) return `${EFFECTS}/orcface`;
    const sexName = SEX_NAMES[sex];
    const file = getHeadFile(hair, sex, isDoram(job));
    return `${isDoram(job) ? DORAMS : HUMANS}/${HEADS}/${sexName}/${file}_${sexName}`;
}
