import { Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { ChatBox } from '../../../windows/chat/ChatBox/ChatBox';
import { ChatFilter, ChatType } from '../../../windows/chat/lineKinds';
import { Clan, type ClanCounts, ClanRelation } from '../../../windows/social/Clan/Clan';

const { ZC } = PACKET;

/** Of the last report, which may come before the clan's own packet. */
const counts = spans.stay.keep((): ClanCounts => ({ membersOnline: undefined, membersTotal: undefined }));

function onClanInfo(clan: PacketOf<typeof ZC.CLANINFO>): void {
    Clan.append();
    Clan.setData({ ...clan, ...counts, level: 1 });
    Clan.setRelations(ClanRelation.ALLY, clan.allyList);
    Clan.setRelations(ClanRelation.ENEMY, clan.antagonistList);
    Clan.setIllust(clan.clanId);
    Clan.setEmblem(clan.clanId);
    Session.hasClan = true;
}

function onConnectInfo({ membersOnline, membersTotal }: PacketOf<typeof ZC.NOTIFY_CLAN_CONNECTINFO>): void {
    Object.assign(counts, { membersOnline, membersTotal });
    Clan.setMembersCount(counts);
}

function onLeave(): void {
    Object.assign(counts, { membersOnline: 0, membersTotal: 0 });
    Clan.leave();
}

function onClanChat({ memberName, message }: PacketOf<typeof ZC.NOTIFY_CLAN_CHAT>): void {
    ChatBox.addText(memberName ? `${memberName}: ${message}` : message, ChatType.CLAN, ChatFilter.CLAN);
}

export const ClanHandlers = {
    init(): void {
        hookPackets([
            handle(ZC.CLANINFO, onClanInfo),
            handle(ZC.NOTIFY_CLAN_CONNECTINFO, onConnectInfo),
            handle(ZC.ACK_CLAN_LEAVE, onLeave),
            handle(ZC.NOTIFY_CLAN_CHAT, onClanChat),
        ]);
    },
};
