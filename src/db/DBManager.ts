import { INTERFACE_PATH, LUA_PATH } from './lookups/archiveNames';
import { _resolveNameCallbacks, getNameByGID } from './lookups/characterNames';
import {
    getAchievementTable,
    getAllTitles,
    getCashShopBannerTable,
    getCheckAttendanceInfo,
    getHatResource,
    getQuestInfo,
    getRandomJoke,
    getRandomScream,
    getReputeData,
    getReputeGroup,
    getReputeGroupList,
    getReputeInfo,
    getTitleString,
} from './lookups/contents';
import { loadClanEmblem, loadGroupEmblem, loadMobEmblem } from './lookups/emblems';
import { getItemName } from './lookups/items/getItemName';
import { getItemInfo, getItemPath } from './lookups/items/itemInfo';
import { createItemLink, getItemNameFromLink, parseItemLink } from './lookups/items/itemLinks';
import {
    findReformListByItemID,
    getAllReformInfos,
    getBasefromItemID,
    getBuyingStoreItemList,
    getEnchantGroup,
    getEnchantGroups,
    getEnchantSlot,
    getItemIdfromBase,
    getLaphineSysInfoById,
    getLaphineSysList,
    getLaphineUpgInfoById,
    getLaphineUpgList,
    getReformInfo,
    isBuyable,
    isPetEgg,
} from './lookups/items/itemRecipes';
import { getAttackSlice, getPCAttackMotion, getWeaponAction, isDualWeapon } from './lookups/looks/attackMotions';
import { getAdminPath, getBodyPath, getHeadPath } from './lookups/looks/bodyPaths';
import {
    isAbr,
    isBaby,
    isBionic,
    isDoram,
    isElem,
    isHomunculus,
    isMercenary,
    isMonster,
    isNPC,
    isPlayer,
    isWarp,
} from './lookups/looks/classIds';
import {
    getCartPath,
    getHatPath,
    getPetEquipPath,
    getPetIllustPath,
    getRobePath,
    getRobePathNoSex,
    getShieldPath,
    getWeaponPath,
    getWeaponTrail,
} from './lookups/looks/equipmentPaths';
import { getJobClass } from './lookups/looks/getJobClass';
import { getJobHitSound, getWeaponHitSound, getWeaponSound } from './lookups/looks/hitSounds';
import {
    isAssassin,
    isGunslinger,
    isHunter,
    isMadogear,
    isMonk,
    isRoyalGuard,
    isSuperNovice,
    isTaeKwon,
    jobFamilies,
} from './lookups/looks/jobFamilies';
import { getBodyPalPath, getHeadPalPath, hasMountPalettes } from './lookups/looks/palettePaths';
import {
    getWeaponType,
    getWeaponViewID,
    isBow,
    isKatar,
    isShield,
    isShieldItem,
    mountWeapon,
} from './lookups/looks/weaponTypes';
import {
    findSignboard,
    getAllSignboardsForMap,
    getMap,
    getMapInfo,
    getMapName,
    getMonsterName,
    getTownInfo,
    getTranslatedSignBoard,
    isIndoor,
} from './lookups/maps';
import {
    formatMsgToHtml,
    formatUnixDate,
    getMessage,
    getMessageEmotionCSV,
    getOptionName,
    getSkillDescription,
    getSkillName,
} from './lookups/messages';
import {
    getNaviLinkDistanceTable,
    getNaviLinkTable,
    getNaviNpcDistanceTable,
    searchNavigation,
} from './lookups/navigation';
import {
    getPetActText,
    getPetByEggID,
    getPetByJobID,
    getPetEmotion,
    getPetEvolutionByJob,
    getPetFriendlyState,
    getPetHungryState,
    getPetHungryText,
    getPetTalk,
    getPetTalkNumber,
} from './lookups/pets';
import { init } from './stages/loadFirstStage';
import { lazyInit, prepareLazyInit, releaseDatabaseLua } from './stages/loadSecondStage';
import { DBState } from './state/DBState';
import { LuaMachines } from './state/LuaMachines';

/** The game database: tables of the game's files and the look-ups on them. Other modules know it as `DB`. */
export const DBManager = Object.assign(DBState, {
    INTERFACE_PATH,
    LUA_PATH,

    init,
    prepareLazyInit,
    lazyInit,
    releaseDatabaseLua,
    getHOAI_VM: () => LuaMachines.HOAI_VM,
    getMERAI_VM: () => LuaMachines.MERAI_VM,
    getDefaultHOAI_VM: () => LuaMachines.DefaultHOAI_VM,
    getDefaultMERAI_VM: () => LuaMachines.DefaultMERAI_VM,

    isNPC,
    isMercenary,
    isHomunculus,
    isMonster,
    isPlayer,
    isDoram,
    isBaby,
    isElem,
    isAbr,
    isBionic,
    isWarp,

    ...jobFamilies,
    isAssassin,
    isHunter,
    isMonk,
    isSuperNovice,
    isTaeKwon,
    isGunslinger,
    isRoyalGuard,
    isMadogear,

    getJobClass,

    getWeaponType,
    getWeaponViewID,
    mountWeapon,
    isBow,
    isKatar,
    isShieldItem,
    isShield,

    getWeaponAction,
    getAttackSlice,
    isDualWeapon,
    getPCAttackMotion,

    getBodyPath,
    getAdminPath,
    getHeadPath,

    getBodyPalPath,
    getHeadPalPath,
    hasMountPalettes,

    getHatPath,
    getRobePath,
    getRobePathNoSex,
    getPetEquipPath,
    getPetIllustPath,
    getShieldPath,
    getWeaponPath,
    getWeaponTrail,
    getCartPath,

    getWeaponSound,
    getWeaponHitSound,
    getJobHitSound,

    getItemInfo,
    getItemPath,

    getItemName,

    createItemLink,
    parseItemLink,
    getItemNameFromLink,

    _resolveNameCallbacks,
    getNameByGID,

    getMessage,
    getMessageEmotionCSV,
    getSkillName,
    getSkillDescription,
    getOptionName,
    formatUnixDate,
    formatMsgToHtml,

    getMap,
    getMapName,
    isIndoor,
    getMapInfo,
    getTownInfo,
    getMonsterName,
    getAllSignboardsForMap,
    findSignboard,
    getTranslatedSignBoard,

    searchNavigation,
    getNaviLinkTable,
    getNaviLinkDistanceTable,
    getNaviNpcDistanceTable,

    isPetEgg,
    getBuyingStoreItemList,
    isBuyable,
    getLaphineSysList,
    getLaphineSysInfoById,
    getLaphineUpgList,
    getLaphineUpgInfoById,
    getEnchantGroups,
    getEnchantGroup,
    getEnchantSlot,
    getItemIdfromBase,
    getBasefromItemID,
    findReformListByItemID,
    getReformInfo,
    getAllReformInfos,

    getQuestInfo,
    getAllTitles,
    getTitleString,
    getAchievementTable,
    getCheckAttendanceInfo,
    getCashShopBannerTable,
    getReputeGroup,
    getReputeGroupList,
    getReputeInfo,
    getReputeData,
    getHatResource,
    getRandomJoke,
    getRandomScream,

    getPetHungryState,
    getPetFriendlyState,
    getPetHungryText,
    getPetActText,
    getPetTalkNumber,
    getPetTalk,
    getPetEmotion,
    getPetByJobID,
    getPetEvolutionByJob,
    getPetByEggID,

    loadClanEmblem,
    loadGroupEmblem,
    loadMobEmblem,
});
