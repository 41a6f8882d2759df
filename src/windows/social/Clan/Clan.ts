/*
 * Shows the clan's name, level, master, territory, member counts, pictures and related clans. The
 * shared `clan` state drives it: every change runs `draw`, which either fills the whole window
 * from the facts or, when there are none, hides and empties it. The setters below `draw` in the
 * call chain each write one part of the page and keep no state of their own. The window can be
 * toggled only while a clan exists.
 */
import { type ClanCounts, clan } from '../../../player/company/clan';
import { Frame } from '../../../ui/kit/Frame';
import { showPicture } from '../../../ui/kit/showPicture';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import type { ShortCutCommand } from '../../../ui/window/windowTypes';
import styles from './Clan.css?raw';
import markup from './Clan.html?raw';
import phoneStyles from './Clan.phone.css?raw';

/**
 * The values choose the list that a related clan goes into. `getList` tests for `ALLY` only, so
 * any other number ends up in the hostile list.
 */
export const ClanRelation = Object.freeze({ ALLY: 0, ENEMY: 1 } as const);

const LEVEL = 1;

interface ClanData extends ClanCounts {
    readonly name: string;
    readonly level: number;
    readonly master: string;
    /** The file name of a map. */
    readonly territory: string;
}

/**
 * Pads the id to two digits: kind "emblem" with id 3 gives "clan_system/clan_emblem03.bmp". An id
 * of three digits stays as it is.
 */
const pictureOf = (kind: string, clanId: number) => `clan_system/clan_${kind}${String(clanId).padStart(2, '0')}.bmp`;

class ClanWindow extends GUIComponent {
    override staysInPage = true;
    readonly frame = new Frame(this, { defaults: { x: 150, y: 150 }, escape: true });

    override render(): string {
        return markup;
    }

    override init(): void {
        this.hide();
        clan.onChange(() => this.draw());
        // Draws once by hand, because facts that arrived before the subscription would not trigger
        // a change.
        this.draw();
    }

    override onShortCut({ cmd }: ShortCutCommand): void {
        if (cmd === 'TOGGLE') this.toggle();
    }

    toggle(): void {
        // Without a clan the shortcut does nothing, so an empty window cannot be opened.
        if (clan.exists) this.frame.toggle();
    }

    setData({ name, level, master, territory, ...counts }: ClanData): void {
        // Turns the map's file name into a title: "town.gat" becomes "Town". An empty territory
        // stays empty, since `charAt` and `slice` both give an empty string then.
        const place = territory.replace('.gat', '');
        this.query('.name .value').textContent = name;
        this.query('.level .value').textContent = String(level);
        this.query('.master .value').textContent = master;
        this.query('.territory .value').textContent = place.charAt(0).toUpperCase() + place.slice(1);
        this.setMembersCount(counts);
    }

    setMembersCount({ membersOnline, membersTotal }: ClanCounts): void {
        // A count that is not known yet shows as blank, while a real 0 is shown as "0".
        this.query('.online').textContent = String(membersOnline ?? '');
        this.query('.maxMember').textContent = String(membersTotal ?? '');
    }

    setIllust(clanId: number): void {
        showPicture(this.query('.clan_illust'), pictureOf('illust', clanId));
    }

    setEmblem(clanId: number): void {
        showPicture(this.query('.emblem_container'), pictureOf('emblem', clanId));
    }

    setRelations(kind: number, names: readonly string[]): void {
        // The old lines are removed first, so a redraw does not repeat them. `addRelation` alone
        // only appends and does not check for duplicates.
        this.getList(kind).replaceChildren();
        for (const name of names) this.addRelation(kind, name);
    }

    addRelation(kind: number, name: string): void {
        const line = document.createElement('div');
        // The data attribute holds the clan's name, the same text as the line, and not a number.
        line.textContent = line.dataset.clanId = name;
        this.getList(kind).append(line);
    }

    private draw(): void {
        const { facts, counts } = clan;
        if (!facts) {
            this.empty();
            return;
        }
        // `level` stands after the spreads, so the constant is what gets shown whatever the facts
        // and counts contain.
        this.setData({ ...facts, ...counts, level: LEVEL });
        this.setRelations(ClanRelation.ALLY, facts.allyList);
        this.setRelations(ClanRelation.ENEMY, facts.antagonistList);
        this.setIllust(facts.clanId);
        this.setEmblem(facts.clanId);
    }

    private empty(): void {
        this.hide();
        // Clears the texts as well as hiding, so that details of a former clan cannot appear when
        // the window is next shown.
        for (const text of this.queryAll('.value, .online, .maxMember, .ally_list, .hostile_list')) {
            text.replaceChildren();
        }
        for (const picture of this.queryAll('.clan_illust, .emblem_container')) showPicture(picture, undefined);
    }

    private getList(kind: number): HTMLElement {
        return this.query(kind === ClanRelation.ALLY ? '.ally_list' : '.hostile_list');
    }
}

/** Shows the clan that the character belongs to. */
export const Clan = UIManager.addComponent(new ClanWindow('Clan', styles, { sheet: phoneStyles }));
