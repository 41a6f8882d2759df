/*
 * Turns what a game master types into server requests, and opens two captcha windows. Each row of
 * the table pairs a help text with a handler. The wrappers from SlashCommand give the handler a
 * name, numbers, a place or the rest of the line, and short handlers send their packet on the
 * spot. The functions above the table serve the commands that check or store something first. The
 * state they leave behind is Session.gmCheckTarget, written before the status request goes out.
 */
import { Session } from '../../../core/state/Session';
import { StateConsts } from '../../../entities/look/StateConsts';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { CaptchaSelector } from '../../events/captcha/CaptchaSelector';
import { CaptchaUpload } from '../../events/captcha/CaptchaUpload';
import { type CommandTable, command, readRest, withName, withNumbers, withPlace, withRest } from './SlashCommand';
import { signLine } from './socialCommands';

const { CZ } = PACKET;

/**
 * Both resets travel in the same CZ.RESET request, and its type field tells them apart: 0 for
 * stats, 1 for skills.
 */
const RESET_STATS = 0;
const RESET_SKILLS = 1;
/**
 * Matches a whole name of one or more ASCII letters, digits, underscores or dots: "a_1.gat"
 * passes, an empty name or "a b" doesn't.
 */
const MAP_NAME = /^[\w.]+$/;

function moveToMap(mapName: string, xPos: number, yPos: number): void {
    // A name that fails the pattern ends the command without a request or an answer. The
    // coordinates go out as they come, with no range check here.
    if (MAP_NAME.test(mapName)) sendRequest(CZ.MOVETO_MAP, { mapName, xPos, yPos });
}

/**
 * Gets its text without a wrapper, so it looks for a space itself: a single word sends nothing,
 * and otherwise readRest supplies the account name.
 */
function removeAccount(text: string): void {
    if (text.includes(' ')) sendRequest(CZ.REMOVE_AID, { AccountName: readRest(text) });
}

function checkStatus(name: string): void {
    // The server's answer doesn't name the character, so the name is kept here.
    Session.gmCheckTarget = name.trim();
    // Sends the stored, trimmed name, so the request and the kept target can't differ. A second
    // check replaces the first target.
    sendRequest(CZ.REQ_STATUS_GM, { CharName: Session.gmCheckTarget });
}

/** The requests of game masters. They are sent as they are typed: only the server knows who may make them. */
// biome-ignore format: one command a row
export const masterCommands: CommandTable = {
    broadcast: command('Sends a broadcast message with your name (yellow).', withRest((text) => sendRequest(CZ.BROADCAST, { msg: signLine(text) })), 'b'),
    nb: command('Sends a broadcast message without your name (yellow).', withRest((msg) => sendRequest(CZ.BROADCAST, { msg }))),
    localbroadcast: command('Sends a local broadcast message with your name. (yellow)', withRest((text) => sendRequest(CZ.LOCALBROADCAST, { msg: signLine(text) })), 'lb'),
    nlb: command('Sends a local broadcast message without your name. (yellow)', withRest((msg) => sendRequest(CZ.LOCALBROADCAST, { msg }))),
    mapmove: command('Move to map x y.', withPlace(moveToMap), 'mm'),
    shift: command('Warp to a character.', withName((name) => sendRequest(CZ.SHIFT, { CharacterName: name.trim() }))),
    summon: command('Recall a player to your position.', withName((name) => sendRequest(CZ.RECALL_GID, { CharacterName: name.trim() }))),
    recall: command('Recall a player by account name.', withRest((name) => sendRequest(CZ.RECALL, { AccountName: name.trim() }))),
    hide: command('Toggle Perfect Hide.', () => sendRequest(CZ.CHANGE_EFFECTSTATE, { EffectState: StateConsts.EffectState.INVISIBLE })),
    kill: command('Disconnect a player (needs account id).', withNumbers(1, (AID) => sendRequest(CZ.DISCONNECT_CHARACTER, { AID }))),
    killall: command('Disconnect all players.', () => sendRequest(CZ.DISCONNECT_ALL_CHARACTER)),
    item: command("Create an item or a monster, by its name in the server's database.", withName((itemName) => sendRequest(CZ.ITEM_CREATE, { itemName })), 'monster'),
    resetstate: command('Reset Stats.', () => sendRequest(CZ.RESET, { type: RESET_STATS })),
    resetskill: command('Reset Skills.', () => sendRequest(CZ.RESET, { type: RESET_SKILLS })),
    remove: command('Remove a player (need account name)', removeAccount),
    changemaptype: command('Change a cell type (x,y,type).', withNumbers(3, (xPos, yPos, type) => sendRequest(CZ.CHANGE_MAPTYPE, { xPos, yPos, type })), 'cmt'),
    check: command('Check stats of a player (GM command).', withName(checkStatus)),
    macro_register: command('Open the interface to upload image to captcha system', () => CaptchaUpload.show(), 'mr'),
    macro_detector: command('Open the macro detector interface', () => CaptchaSelector.show(), 'md'),
    macro_preview: command('Request to preview a captcha image', withNumbers(1, (captchaID) => sendRequest(CZ.REQ_PREVIEW_MACRO_DETECTOR, { captchaID }))),
};
