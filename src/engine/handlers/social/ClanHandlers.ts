/*
 * Passes the server's clan packets on to the shared clan state and the chat log. Facts, counts and
 * leaving go straight to `clan`, while chat becomes a line under the clan filter. Nothing arrives
 * before `init` has registered the hooks.
 */
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { clan } from '../../../player/company/clan';

const { ZC } = PACKET;

function onClanChat({ memberName, message }: PacketOf<typeof ZC.NOTIFY_CLAN_CHAT>): void {
    // Without a member name the message stands alone, with no colon before it.
    chatLog.add(memberName ? `${memberName}: ${message}` : message, ChatType.CLAN, ChatFilter.CLAN);
}

export const ClanHandlers = {
    init(): void {
        hookPackets([
            handle(ZC.CLANINFO, (facts) => clan.setFacts(facts)),
            handle(ZC.NOTIFY_CLAN_CONNECTINFO, (counts) => clan.setCounts(counts)),
            handle(ZC.ACK_CLAN_LEAVE, () => clan.leave()),
            handle(ZC.NOTIFY_CLAN_CHAT, onClanChat),
        ]);
    },
};
