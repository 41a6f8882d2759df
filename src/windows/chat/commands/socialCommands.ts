/*
 * Handles the chat commands for rooms, parties, guilds, friends, the clan and whispers. Room,
 * party and guild commands are passed to companyRequests, while whisper settings and clan lines
 * are sent from here as packets. Blocking and allowing one player share unansweredTalk.blockNicks,
 * where the name is added before its request leaves. socialRequests starts empty, so the hi
 * command does nothing until greetFriends is filled in.
 */
import { getMessage } from '../../../db/lookups/messages';
import { getPlayer } from '../../../entities/getPlayer';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { unansweredTalk } from '../../../player/chat/unansweredTalk';
import { companyRequests } from '../../../player/company/companyRequests';
import { ChatRoomCreate } from '../../social/ChatRoomCreate/ChatRoomCreate';
import { reply } from './reply';
import { type CommandTable, command, readRest, withName, withRest } from './SlashCommand';

const { CZ } = PACKET;

/**
 * These two values serve both kinds of whisper request, the one for a single player and the one
 * for everyone.
 */
const BLOCK = 0;
const ALLOW = 1;
const NAME_MISSING_MESSAGE = 44;

/** Requests to the friends' engine, which fills them in when it starts. */
export const socialRequests: { greetFriends?(): void } = {};

/** Puts the character's name before a line, as the server expects it. */
export function signLine(text: string): string {
    // The name Anna and the text "hi" give "Anna : hi". Without a player the name is empty and the
    // line starts with " : ".
    return `${getPlayer()?.display.name ?? ''} : ${text}`;
}

function setWhispersFrom(name: string, type: number): void {
    // The server's answer doesn't name the player whose whispers are blocked or allowed, so the name is kept here.
    unansweredTalk.blockNicks.push(name);
    // Callers make sure that the name isn't empty. Each call adds one entry and sends one request,
    // so the entries are added in the order of the requests.
    sendRequest(CZ.SETTING_WHISPER_PC, { name, type });
}

function blockWhispers(text: string): void {
    // trimEnd turns a rest of nothing but spaces into an empty name, which then asks for the list
    // instead of blocking anyone.
    const name = readRest(text).trimEnd();
    if (name) setWhispersFrom(name, BLOCK);
    else sendRequest(CZ.REQ_WHISPER_LIST);
}

/**
 * Without a name there is nothing to list here, unlike in blockWhispers, so the player gets a
 * message and no request is sent.
 */
function allowWhispers(text: string): void {
    const name = readRest(text).trimEnd();
    if (name) setWhispersFrom(name, ALLOW);
    else reply(getMessage(NAME_MISSING_MESSAGE));
}

function inviteToGuild(text: string): void {
    const name = readRest(text);
    // The name goes on as readRest returns it, with no trimming here. An empty one only shows the
    // usage line.
    if (name) companyRequests.guild.inviteByName(name);
    else reply('Usage: /guildinvite <Character Name>');
}

// biome-ignore format: one command a row
export const socialCommands: CommandTable = {
    chat: command('Creates a chat room', () => ChatRoomCreate.show()),
    q: command('Leaves a chat room', companyRequests.chatRoom.exitRoom),
    leave: command('Allows one to leave a party', companyRequests.party.leave),
    invite: command('"<name>" Invite a person to your party. Works across different maps', withName((name) => companyRequests.party.invite(0, name))),
    organize: command('Creates a party named <Party Name>', withName((name) => companyRequests.party.create(name))),
    hi: command('Sends the specified message to everyone on your friend list', () => socialRequests.greetFriends?.()),
    ex: command('Blocks whispers from <Character Name>, or lists the blocked characters', blockWhispers),
    in: command('Allows whispers from <Character Name>', allowWhispers),
    exall: command('Blocks whispers from everyone', () => sendRequest(CZ.SETTING_WHISPER_STATE, { type: BLOCK })),
    inall: command('Allows whispers from everyone', () => sendRequest(CZ.SETTING_WHISPER_STATE, { type: ALLOW })),
    guild: command("Creates a guild named <Guild Name>. This requires an Emperium to be in the creator's inventory", withName(companyRequests.guild.create)),
    guildinvite: command('Invites the specified player to your guild', inviteToGuild),
    breakguild: command('Disbands a guild. Can only be used by the guild leader. All members must be expelled first', withName((name) => companyRequests.guild.disband(name))),
    cl: command('Sends a message to the player clan.', withRest((text) => sendRequest(CZ.CLAN_CHAT, { msg: signLine(text) }))),
};
