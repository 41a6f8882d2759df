/*
 * Shows a world's picture with a box for each listed map; a click on a box starts a navigation
 * search, and hovering opens a tooltip. The settings and the choice of worlds are read when the
 * window is appended, and a world is loaded when the window is shown or another world is chosen.
 * The picture arrives through a callback, so wantedWorld records which request still counts.
 * Hiding the window drops the view and resets that record. Party marks and the size belong to the
 * current view, so both are set again after a load.
 */
import { ConfigStore } from '../../../core/state/ConfigStore';
import { Session } from '../../../core/state/Session';
import { WorldMapList } from '../../../db/tables/world/WorldMapList';
import { isOnline, party } from '../../../player/company/party';
import { mapState } from '../../../renderer/map/mapState';
import { loadInterfacePicture } from '../../../ui/elements/interfacePictures';
import { Frame } from '../../../ui/kit/Frame';
import { consumeKey, isEscape, takeEscape } from '../../../ui/kit/keys';
import { showPicture } from '../../../ui/kit/showPicture';
import { TickBox } from '../../../ui/kit/TickBox';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { getSceneSize } from '../../../ui/window/getSceneSize';
import { UIManager } from '../../../ui/window/UIManager';
import { withoutGat } from '../mapNames';
import { Navigation } from '../Navigation/Navigation';
import { createWorldView } from './createWorldView';
import styles from './WorldMap.css?raw';
import markup from './WorldMap.html?raw';
import phoneStyles from './WorldMap.phone.css?raw';
import { fitView, isInEpisode, readSettings, type WorldMapSettings } from './worldLayout';

const FALLBACK_WORLD = 'worldmap.jpg';
const TOOLTIP_GAP = 10;

/**
 * Pointer events often hit a span inside a box, so the search goes up to the enclosing section. A
 * null target, as when the pointer leaves the page, gives null.
 */
const findSection = (target: EventTarget | null) =>
    target instanceof Element ? target.closest<HTMLElement>('.section') : null;

class WorldMapWindow extends GUIComponent {
    override captureKeyEvents = true;
    readonly frame = new Frame(this, {
        defaults: () => ({ x: 0, y: 0, width: window.innerWidth, height: window.innerHeight, show: false }),
        handle: false,
    });

    /**
     * Holds the defaults, episode 98 and two empty lists, until onAppend reads the configured
     * values.
     */
    private settings = readSettings(undefined);
    private view: HTMLElement | undefined;
    private wantedWorld = '';
    private hovered: HTMLElement | undefined;

    override render(): string {
        return markup;
    }

    override init(): void {
        const area = this.query('.map-area');
        this.choice.addEventListener('change', () => this.loadWorld(this.choice.value));
        new TickBox(this.query('.levels'), { onChange: (isOn) => area.classList.toggle('with-levels', isOn) });
        this.query('.ids').addEventListener('click', () => this.view?.classList.toggle('with-ids'));
        for (const button of this.queryAll('.titlebar button')) {
            button.addEventListener('mousedown', (event) => event.stopPropagation());
        }
        // A click outside the boxes yields no dataset, so map stays undefined and nothing is
        // searched. A box without a display name is searched under its map id.
        area.addEventListener('click', ({ target }) => {
            const { displayName, map } = findSection(target)?.dataset ?? {};
            if (map !== undefined) Navigation.searchFor(displayName || map, map);
        });
        area.addEventListener('pointerover', ({ target }) => this.showTooltip(findSection(target)));
        // This event also fires when the pointer moves between the spans of one box. Comparing the
        // section being entered with the hovered one keeps the tooltip open in that case.
        area.addEventListener('pointerout', ({ relatedTarget }) => {
            if (findSection(relatedTarget) !== this.hovered) this.hideTooltip();
        });
        party.onChange(({ kind }) => kind !== 'life' && this.markMembers());
        this.onShown(() => this.loadWorld());
        this.onHidden(() => this.dropWorld());
    }

    override initOnPhone(): void {
        const close = this.query('.titlebar .close');
        close.textContent = 'Close ×';
        close.ariaLabel = close.title = 'Close world map';
    }

    override onAppend(): void {
        this.settings = readSettings(ConfigStore.get<Partial<WorldMapSettings>>('worldMapSettings', {}));
        const { episode, add, remove } = this.settings;
        console.log('[WoldMap] Episode: ', episode);
        if (add.length > 0) console.log('[WoldMap] Add Maps: ', add);
        if (remove.length > 0) console.log('[WoldMap] Remove Maps: ', remove);
        // The start of a range is inclusive and its end exclusive: a world from 10 to 20 is
        // offered at episode 19 but not at 20.
        const worlds = WorldMapList.filter((world) => isInEpisode(world, episode));
        this.choice.replaceChildren(...worlds.map(({ name, id }) => new Option(name, id)));
        this.ui?.css({ left: 0, top: 0 });
    }

    override onRemove(): void {
        Object.assign(this.frame.record, { width: 0, height: 0 });
    }

    override onResize(): void {
        const scene = getSceneSize();
        // A title bar without layout measures 0. That becomes undefined so that fitView uses its
        // default height instead of taking the bar as absent.
        const titleHeight = this.query('.titlebar').offsetHeight || undefined;
        const { width, height } = fitView(
            scene.width || window.innerWidth,
            scene.height || window.innerHeight,
            titleHeight,
        );
        if (this.view) Object.assign(this.view.style, { width: `${width}px`, height: `${height}px` });
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        if (!this.isShown) return true;
        // Read before hide(), because hiding the window can take the focus from the list and
        // change the answer.
        const isChoosing = this.isEditableFocused();
        if (isEscape(event)) {
            this.hide();
            return isChoosing ? consumeKey(event) : takeEscape(event);
        }
        // Keeps typing in the list of worlds from reaching later listeners, while the browser
        // still handles the key.
        if (isChoosing) event.stopImmediatePropagation();
        return true;
    }

    toggle(): void {
        this.frame.toggle();
    }

    private get choice(): HTMLSelectElement {
        return this.query('#WorldMaps');
    }

    /**
     * Removes the world's picture. Its address is no longer valid once the file has left the cache, so it is made again
     * when needed.
     */
    private dropWorld(): void {
        // The hovered box is about to leave the page, so the tooltip is closed first and hovered
        // keeps no reference to a removed element.
        this.hideTooltip();
        this.wantedWorld = '';
        this.view?.remove();
        this.view = undefined;
    }

    private loadWorld(chosenId = ''): void {
        const id = chosenId || WorldMapList[0]?.id || FALLBACK_WORLD;
        // The assignment yields id itself, so wantedWorld receives it even when the list has no
        // such option.
        this.wantedWorld = this.choice.value = id;
        loadInterfacePicture(id, (address) => {
            const world = WorldMapList.find((listed) => listed.id === id);
            // A slow picture may arrive after another world was chosen or the window was hidden.
            // Only the latest request may replace the view.
            if (!world || id !== this.wantedWorld) return;
            this.hideTooltip();
            this.view = createWorldView(world, address, this.settings, withoutGat(mapState.currentMap));
            this.query('.map-area').replaceChildren(this.view);
            this.markMembers();
            this.onResize();
        });
    }

    /** Marks the maps on which other members of the party are online. */
    private markMembers(): void {
        const others = party.members.filter((member) => member.AID !== Session.AID && isOnline(member));
        // Ids of the boxes have no ".gat" ending, so it is cut here. Several members on one map
        // give a single entry.
        const unmarked = new Set(others.map(({ mapName }) => withoutGat(mapName)));
        for (const section of this.view?.querySelectorAll<HTMLElement>('.section') ?? []) {
            // delete returns true only the first time, so if two boxes share a map id, just the
            // first is marked. The forced toggle also clears marks that no longer apply.
            section.classList.toggle('members', unmarked.delete(section.dataset.map ?? ''));
        }
    }

    private showTooltip(section: HTMLElement | null): void {
        if (!section || section === this.hovered) return;
        this.hovered = section;
        const { map = '', displayName = '' } = section.dataset;
        const [tooltip, picture] = [this.query('.tooltip'), this.query('.tooltip-picture')];
        this.query('.tooltip-name').textContent = displayName;
        this.query('.tooltip-id').textContent = map;
        showPicture(picture, undefined);
        showPicture(picture, `map/${map}.bmp`);
        // The tooltip must be visible before it is measured below, because a hidden element
        // reports a size of 0.
        tooltip.hidden = false;

        const { left, right, top } = section.getBoundingClientRect();
        const { offsetWidth: width, offsetHeight: height } = tooltip;
        // Prefers the right side and changes to the left when there is no room. In a window 1280
        // wide, a box from 1200 to 1250 and a tooltip 100 wide give 1360, so x becomes 1200 - 10 -
        // 100 = 1090.
        const x = right + TOOLTIP_GAP + width > window.innerWidth ? left - TOOLTIP_GAP - width : right + TOOLTIP_GAP;
        // A tooltip that would pass the bottom is moved up to end 10 pixels above it: with a
        // window 900 high, a top of 850 and a height of 100, y becomes 790.
        const y = top + height > window.innerHeight ? window.innerHeight - TOOLTIP_GAP - height : top;
        Object.assign(tooltip.style, { left: `${Math.max(x, 0)}px`, top: `${y}px` });
    }

    private hideTooltip(): void {
        this.hovered = undefined;
        this.query('.tooltip').hidden = true;
    }
}

/** The whole world on one screen, with the maps of the player and the party marked. */
export const WorldMap = UIManager.addComponent(
    new WorldMapWindow('WorldMap', styles, { form: 'screen', sheet: phoneStyles }),
);
