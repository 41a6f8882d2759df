import { errorText } from '../../../core/errorText';
import { getPlayer } from '../../../entities/getPlayer';
import { type PartyMember, party } from '../../../player/company/party';
import { UIManager } from '../../../ui/window/UIManager';
import type { PartyFriendsWindow } from './PartyFriends';
import { type FramePlace, PartyMemberExternal } from './PartyMemberExternal';

const FIRST_SLOT_Y = 100;
const SLOT_HEIGHT = 48;
/** Frames that are no further apart stand in the same place. */
const SAME_PLACE_PX = 5;

/** By account id. What was read from the storage may hold anything. */
type StoredPlaces = Readonly<Record<string, Partial<FramePlace> | null | undefined>>;

const slotAt = (row: number): FramePlace => ({ x: 0, y: FIRST_SLOT_Y + row * SLOT_HEIGHT });

function getStorageKey(): string | undefined {
    const name = getPlayer()?.display.name;
    return name ? `PartyFriends_${name}_Detached` : undefined;
}

function readPlaces(key: string): StoredPlaces {
    try {
        return JSON.parse(localStorage.getItem(key) ?? '{}') ?? {};
    } catch (error) {
        console.error('[PartyFriendsV1] Failed to parse saved detached members:', error);
        return {};
    }
}

/** The frames of the members that the player has pulled out of the list, and where each character keeps them. */
export class DetachedFrames {
    private readonly frames = new Map<PartyMember, PartyMemberExternal>();
    private readonly list: PartyFriendsWindow;
    private stored: StoredPlaces | undefined;

    constructor(list: PartyFriendsWindow) {
        this.list = list;
    }

    /** The character has frames, which come with the list, shown or hidden. */
    get areStored(): boolean {
        const key = getStorageKey();
        return key !== undefined && Object.keys(this.stored ?? readPlaces(key)).length > 0;
    }

    of(member: PartyMember): PartyMemberExternal | undefined {
        return this.frames.get(member);
    }

    /** The player wants a frame for the member, who may have left in the meantime. */
    pullOut(member: PartyMember): void {
        if (party.members.includes(member)) this.detachMember(member, this.findFreeFrameSlot());
        this.save();
    }

    /** The player wants the frame no longer. */
    putBack(member: PartyMember): void {
        this.of(member)?.remove();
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

    /** A frame that was dropped on another changes places with it. */
    settle(dropped: PartyMemberExternal): void {
        const other = this.findFrameAt(dropped.place, dropped);
        if (other) other.place = dropped.lastPlace;
        this.save();
    }

    /** Lines the frames up in the party's order. */
    sort(): void {
        const frames = party.members.flatMap((member) => this.of(member) ?? []);
        for (const [row, frame] of frames.entries()) frame.place = slotAt(row);
        this.save();
    }

    save(): void {
        const key = getStorageKey();
        if (!key) return;
        this.stored = Object.fromEntries([...this.frames].map(([{ AID }, { place }]) => [AID, place]));
        try {
            localStorage.setItem(key, JSON.stringify(this.stored));
        } catch (error) {
            console.warn(`[PartyFriendsV1] The detached windows were not saved: ${errorText(error)}`);
            return;
        }
        const { size } = this.frames;
        if (size > 0) console.log(`[PartyFriendsV1] Saved ${size} detached windows for ${getPlayer()?.display.name}`);
    }

    /** Closes the frames of those whom a new list does not name. Their places stay stored. */
    closeOrphans(): void {
        const orphans = [...this.frames].filter(([member]) => !party.members.includes(member));
        for (const [{ AID }, frame] of orphans) {
            console.log('[PartyFriendsV1] GC removing orphaned window for AID:', AID);
            frame.remove();
        }
        if (orphans.length > 0) console.log(`[PartyFriendsV1] Cleaned up ${orphans.length} orphaned detached windows`);
    }

    /** The next frame that is restored reads the storage again. */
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
        frame.append();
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
