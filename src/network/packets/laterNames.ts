/*
 * Gives later protocol names to requests that are declared in other modules. Nothing is copied or
 * wrapped: each entry refers to the same object as the older name, so whatever is changed or
 * registered on one holds for the other. The imports are renamed because the modules export their
 * requests under the same names, `CZ` or `CH`.
 */
import { CZ as skills } from './character/skills';
import { CZ as cashShop } from './commerce/cashShop';
import { CZ as wodexMail } from './commerce/wodexMail';
import { CH as character } from './connection/characterServer';
import { CZ as connection } from './connection/mapConnection';
import { CZ as making } from './items/itemMaking';
import { CZ as storage } from './items/storageAndCart';
import { CZ as party } from './social/partyAndFriends';
import { CZ as actions } from './world/entityActions';
import { CZ as movement } from './world/entityMovement';
import { CZ as groundItems } from './world/groundItems';

// The protocol gives a request a new name when its form changes. Here both names mean the same request, whose form
// depends only on the client date.

export const CH = {
    MAKE_CHAR2: character.MAKE_CHAR,
    MAKE_CHAR3: character.MAKE_CHAR,
    DELETE_CHAR3: character.DELETE_CHAR,
};

/**
 * A later name isn't always the older one with a number: `PARTY_JOIN_REQ` stands for
 * `REQ_JOIN_GROUP`, and `SHORTCUT_KEY_CHANGE2` for `SHORTCUT_KEY_CHANGE1`. Several names can share
 * one request, as both later forms of `USE_SKILL_TOGROUND` do, so the object alone doesn't tell
 * which name was used.
 */
export const CZ = {
    ENTER2: connection.ENTER,
    REQUEST_TIME2: connection.REQUEST_TIME,
    REQUEST_MOVE2: movement.REQUEST_MOVE,
    CHANGE_DIRECTION2: movement.CHANGE_DIRECTION,
    REQUEST_ACT2: actions.REQUEST_ACT,
    REQNAME2: actions.REQNAME,
    REQNAME_BYGID2: actions.REQNAME_BYGID,
    ITEM_PICKUP2: groundItems.ITEM_PICKUP,
    ITEM_THROW2: groundItems.ITEM_THROW,
    USE_ITEM2: groundItems.USE_ITEM,
    MOVE_ITEM_FROM_BODY_TO_STORE2: storage.MOVE_ITEM_FROM_BODY_TO_STORE,
    MOVE_ITEM_FROM_STORE_TO_BODY2: storage.MOVE_ITEM_FROM_STORE_TO_BODY,
    ITEMLISTWIN_RES2: making.ITEMLISTWIN_RES,
    USE_SKILL2: skills.USE_SKILL,
    USE_SKILL_TOGROUND2: skills.USE_SKILL_TOGROUND,
    USE_SKILL_TOGROUND3: skills.USE_SKILL_TOGROUND,
    SHORTCUT_KEY_CHANGE2: skills.SHORTCUT_KEY_CHANGE1,
    PARTY_JOIN_REQ: party.REQ_JOIN_GROUP,
    REQ_SEND_WODEX2: wodexMail.REQ_SEND_WODEX,
    CHECK_WODEX_RECEIVE: wodexMail.CHECK_RECEIVE_CHARACTER_NAME,
    SE_CASHSHOP_OPEN2: cashShop.SE_CASHSHOP_OPEN1,
};
