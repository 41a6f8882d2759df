import { safeStorage } from '../../../core/state/StoredValue';
import { getPlayer } from '../../../entities/getPlayer';
import { type PartyMember, party } from '../../../player/company/party';
import { UIManager } from '../../../ui/window/UIManager';
import type { PartyFriendsWindow } from './PartyFriends';
import { type FramePlace, PartyMemberExternal } from './PartyMemberExternal';

const FIRST_SLOT_Y = 100;
const SLOT_HEIGHT = 48;
/** If two frames are no further apart than this, they count as being in the same place. */
const SAME_PLACE_PX = 5;

/** The stored places by account id. The storage may hold anything, so every part can be missing. */
type StoredPlaces = Readonly<Record<string, Partial<FramePlace> | null | undefined>>;

const slotAt = (row: number): FramePlace => ({ x: 0, y: FIRST_SLOT_Y + row * SLOT_HEIGHT });

function getStorageKey(): string | undefined {
    const name = getPlayer()?.display.name;
    return name ? `PartyFriends_${name}_Detached` : undefined;
}

function readPlaces(key: string): StoredPlaces {
    try {
        return JSON.parse(safeStorage.getItem(key) ?? '{}') ?? {};
    } catch (error) {
        console.error('[PartyFriendsV1] Failed to parse saved detached members:', error);
        return {};
    }
}

/** The frames of members that the player has pulled out of the list, and their stored places for each character. */
export class DetachedFrames {
    private readonly frames = new Map<PartyMember, PartyMemberExternal>();
    private readonly list: PartyFriendsWindow;
    private stored: StoredPlaces | undefined;

    constructor(list: PartyFriendsWindow) {
        this.list = list;
    }

    /** Whether the character has stored frames. They appear with the list, even if the list itself is hidden. */
    get areStored(): boolean {
        const key = getStorageKey();
        return key !== undefined && Object.keys(this.stored ?? readPlaces(key)).length > 0;
    }

    of(member: PartyMember): PartyMemberExternal | undefined {
        return this.frames.get(member);
    }

    /** Creates a frame for a member, who may have left the party in the meantime. */
    pullOut(member: PartyMember): void {
        if (party.members.includes(member)) this.detachMember(member, this.findFreeFrameSlot());
        this.save();
    }

    /** Removes the frame of a member. */
    putBack(member: PartyMember): void {
        this.of(member)?.hide();
        this.save();
    }

    /** Gives the member a frame if one was stored. */
    restore(member: PartyMember): void {
        const key = getStorageKey();
        if (!key) return;
        this.stored ??= readPlaces(key);
        const place = this.stored[member.AID];
        if (place) this.detachMember(member, { x: Number(place.x) || 0, y: Number(place.y) || 0 });
    }

    /** Puts a dropped frame into its place. If another frame is there, the two change places. */
    settle(dropped: PartyMemberExternal): void {
        const other = this.findFrameAt(dropped.place, dropped);
        if (other) other.place = dropped.lastPlace;
        this.save();
    }

    /** Puts the frames in a line, in the party's order. */
    sort(): void {
        const frames = party.members.flatMap((member) => this.of(member) ?? []);
        for (const [row, frame] of frames.entries()) frame.place = slotAt(row);
        this.save();
    }

    save(): void {
        const key = getStorageKey();
        if (!key) return;
        this.stored = Object.fromEntries([...this.frames].map(([{ AID }, { place }]) => [AID, place]));
        if (!safeStorage.setItem(key, JSON.stringify(this.stored))) return;
        const { size } = this.frames;
        if (size > 0) console.log(`[PartyFriendsV1] Saved ${size} detached windows for ${getPlayer()?.display.name}`);
    }

    /** Closes the frames of players who are not in a new list of members. Their places stay stored. */
    closeOrphans(): void {
        const orphans = [...this.frames].filter(([member]) => !party.members.includes(member));
        for (const [{ AID }, frame] of orphans) {
            console.log('[PartyFriendsV1] GC removing orphaned window for AID:', AID);
            frame.hide();
        }
        if (orphans.length > 0) console.log(`[PartyFriendsV1] Cleaned up ${orphans.length} orphaned detached windows`);
    }

    /** Forgets the places that were read, so that the next restored frame reads the storage again. */
    forgetPlaces(): void {
        this.stored = undefined;
    }

    private detachMember(member: PartyMember, place: FramePlace): void {
        if (this.frames.has(member)) return;
        const frame = UIManager.addComponent(new PartyMemberExternal(member, this.list));
        this.frames.set(member, frame);
        frame.onHidden(() => {
            this.frames.delete(member);
            UIManager.components.delete(frame.name);
            this.list.renderPartyMember(member);
        });
        frame.place = place;
        frame.show();
        this.list.renderPartyMember(member);
    }

    private findFrameAt({ x, y }: FramePlace, except?: PartyMemberExternal): PartyMemberExternal | undefined {
        const isThere = (place: FramePlace) => Math.max(Math.abs(place.x - x), Math.abs(place.y - y)) <= SAME_PLACE_PX;
        return [...this.frames.values()].find((frame) => frame !== except && isThere(frame.place));
    }

    private findFreeFrameSlot(): FramePlace {
        let row = 0;
        while (this.findFrameAt(slotAt(row))) row++;
        return slotAt(row);
    }
}
