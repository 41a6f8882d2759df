import { KeyState } from '../../core/input/KeyState';
import { spans } from '../../core/state/spans';
import { isSuperNovice } from '../../db/lookups/looks/jobFamilies';
import { getPlayer } from '../../entities/getPlayer';
import { canAskWhatIsHandled, onceHandled } from '../../network/keepAlive';
import { NetworkManager } from '../../network/NetworkManager';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { chatLog } from '../../player/chat/chatLog';
import { ChatType } from '../../player/chat/lineKinds';
import { unansweredTalk } from '../../player/chat/unansweredTalk';
import { character } from '../../player/status/character';
import { WhisperHandlers } from '../handlers/social/WhisperHandlers';
import { SuperNoviceChant } from './SuperNoviceChant';

const { CZ } = PACKET;

const PARTY_PREFIX = '%';
const GUILD_PREFIX = '$';

function findChannel(type: number) {
    if (type & ChatType.PARTY) return CZ.REQUEST_CHAT_PARTY;
    if (type & ChatType.GUILD) return CZ.GUILD_CHAT;
    return type & ChatType.CLAN ? CZ.CLAN_CHAT : CZ.REQUEST_CHAT;
}

let chant: SuperNoviceChant | undefined;
spans.stay.onEnd(() => {
    chant = undefined;
});

function listenForChant(text: string, isPublic: boolean): void {
    const player = getPlayer();
    if (!player) return;
    chant ??= new SuperNoviceChant();
    const isComplete = chant.hear(text, isPublic, {
        name: player.display.name,
        isSuperNovice: isSuperNovice(Number(player._job)),
        experience: character.figures.bexp.value,
        nextExperience: character.figures.bexp.max,
    });
    if (isComplete) sendRequest(CZ.CHOPOKGI);
}

/** Keeps a line until the server has handled it. If the connection is lost before, the player is told. */
function keepUntilHandled(text: string): void {
    if (!canAskWhatIsHandled()) return;
    const { lines } = unansweredTalk;
    const line = { text };
    lines.add(line);
    onceHandled(() => lines.delete(line));
}

/**
 * Sends a line: as a whisper if there is a receiver, or else to the channel `type`. A prefix or the Ctrl key switches
 * to another channel. While the connection is lost, nothing is sent, and the fields keep their text.
 */
export function sendTalk(receiver: string, line: string, type = 0): void {
    if (NetworkManager.isRestoring) {
        chatLog.add('Not sent, since the connection is lost.', ChatType.ERROR);
        return;
    }
    const togglesParty = line.startsWith(PARTY_PREFIX);
    const togglesGuild = line.startsWith(GUILD_PREFIX);
    const text = togglesParty || togglesGuild ? line.slice(1) : line;
    if (receiver) {
        WhisperHandlers.send(receiver, text);
        return;
    }
    const toggles = (togglesParty || KeyState.CTRL ? ChatType.PARTY : 0) | (togglesGuild ? ChatType.GUILD : 0);
    const channel = findChannel(type ^ toggles);
    sendRequest(channel, { msg: `${getPlayer()?.display.name ?? ''} : ${text}` });
    keepUntilHandled(text);
    listenForChant(text, channel === CZ.REQUEST_CHAT);
}
