import badge from 'lucide-static/icons/ellipsis.svg?raw';
import { listen } from '../../../core/listen';
import { spans } from '../../../core/state/spans';
import { getTownInfo } from '../../../db/lookups/maps';
import {
    findNavigationMap,
    type NavigationKind,
    type NavigationMatch,
    searchNavigation,
} from '../../../db/lookups/navigation';
import type { TownMarker } from '../../../db/tables/world/TownInfoTable';
import { getPlayer } from '../../../entities/getPlayer';
import { Renderer } from '../../../renderer/frame/Renderer';
import { mapState } from '../../../renderer/map/mapState';
import { clampTo } from '../../../ui/kit/clampTo';
import { createElement } from '../../../ui/kit/createElement';
import { Frame } from '../../../ui/kit/Frame';
import { keepTypedKeys } from '../../../ui/kit/keys';
import { coverLastPress } from '../../../ui/window/coverLastPress';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { getSceneSize } from '../../../ui/window/getSceneSize';
import { UIManager } from '../../../ui/window/UIManager';
import { DrawnState } from '../DrawnState';
import { normaliseMapName, toBaseName } from '../mapNames';
import { CanvasPicture, MapSymbols } from '../mapPictures';
import { NAVIGATION_HEIGHT, NAVIGATION_WIDTH } from '../mapViews';
import { drawRoute } from './drawRoute';
import type { Cell } from './findClosestWalkableCell';
import styles from './Navigation.css?raw';
import markup from './Navigation.html?raw';
import phoneStyles from './Navigation.phone.css?raw';
import { type GuideEvent, getCurrentMap, getPlayerPlace, RouteGuide, type Target } from './RouteGuide';

const SIDE = 300;
const FIRST_PLACE = { min: 0, max: 200 };
const SHORTEST_SEARCH = 2;
/** Marks the window while it shows only the map and the target. */
const SMALL = 'data-small';
const SEARCH_CONTROLS = '.search-results, .search-input, .search-button, .search-type';

interface NavigationRequest {
    readonly startMap: string;
    readonly startX: number;
    readonly startY: number;
    readonly endMap: string;
    readonly endX: number;
    readonly endY: number;
    readonly displayName?: string;
}

const formatCell = (x: number, y: number): string => `${Math.floor(x)},${Math.floor(y)}`;

class NavigationWindow extends GUIComponent {
    override staysInPage = true;
    readonly frame = new Frame(this, { escape: true, close: () => this.close() });
    readonly guide = new RouteGuide();
    /** The link that has opened the window. */
    uid: string | undefined;

    private readonly picture = new CanvasPicture();
    private readonly drawn = new DrawnState();
    private services: readonly TownMarker[] = [];
    private symbols: MapSymbols | undefined;
    private context: CanvasRenderingContext2D | null = null;
    /** Whether the window can show only the map and the target, so that the player sees where he walks. */
    private canBeSmall = false;

    override render(): string {
        return markup;
    }

    override init(): void {
        const { width, height } = getSceneSize();
        this.ui?.css({ left: clampTo(width - SIDE, FIRST_PLACE), top: clampTo(height - SIDE, FIRST_PLACE) });
        this.symbols = new MapSymbols();
        this.guide.onChange((event) => this.showProgress(event));
        this.wireMap();
        this.wireSearch();
        super.hide();
        spans.stay.onEnd(() => this.forget());
        this.onShown(() => {
            Renderer.render(this.renderCanvas);
            this.whileShown.add(() => Renderer.stop(this.renderCanvas));
            this.whileShown.add(listen(document, 'click', (event) => this.closeResults(event), { capture: true }));
        });
    }

    override initOnPhone(): void {
        this.canBeSmall = true;
        const openWhole = (event: Event) => {
            if (!this.isSmall || (event.target as Element).matches('.close')) return;
            event.stopPropagation();
            this.setSmall(false);
            this.focus();
        };
        this.query('.Navigation').addEventListener('click', openWhole, { capture: true });
    }

    override onAppend(): void {
        this.clearPath();
        this.guide.search.start();
        this.loadMap(mapState.currentMap);
        this.guide.resume();
    }

    override onRemove(): void {
        this.clearPath();
        this.guide.search.stop();
    }

    override show(): void {
        super.show();
        this.clearPath();
        this.guide.search.start();
        this.query('.mouse-info').hidden = this.query('.target-info').hidden = true;
        this.guide.resume();
        this.setMapNameText(mapState.currentMap);
        if (!this.query('.location-title').textContent) this.setLocationTitle(getCurrentMap());
        this.fitToTarget();
    }

    /** Hides the window. The target stays for the next time. */
    override hide(): void {
        super.hide();
        this.guide.search.stop();
    }

    /** The small map takes no focus, but it needs its place among the windows, also after a change of map. */
    override focus(): void {
        super.focus();
        if (this.isSmall) this.placeOnTop();
    }

    /** Opens the whole window, also in place of the small map. If it is already whole, it closes. */
    toggle(): void {
        if (this.isShown && !this.isSmall) {
            if (!this.frame.raise()) this.hide();
            return;
        }
        if (!this.isShown) this.show();
        this.setSmall(false);
        this.focus();
    }

    /** Follows a navigation link in a text. A second click on the same link closes the window. */
    followLink(info: string, name: string): void {
        if (!info) return;
        if (this.uid === info && this.isShown) {
            this.frame.toggle();
            return;
        }
        this.show();
        this.uid = info;
        this.setNaviInfo(info, name);
    }

    /** Shows the window and searches for a text, which may also be the name of a map. */
    searchFor(text: string, map?: string): void {
        this.show();
        this.setSmall(false);
        this.searchField.value = text;
        const maps = map ? [findNavigationMap(map, text)] : [];
        this.displaySearchResults([...maps, ...searchNavigation(text, this.searchKind)]);
        this.focus();
    }

    navigateTo({ startMap, startX, startY, endMap, endX, endY, displayName }: NavigationRequest): void {
        this.guide.navigate(
            { map: normaliseMapName(startMap), x: startX, y: startY },
            { map: normaliseMapName(endMap), x: endX, y: endY, displayName },
        );
        this.fitToTarget();
    }

    /** Guides the player to a place that is given as "map,x,y". */
    setNaviInfo(naviInfo: string, displayName?: string): void {
        const [map, ...numbers] = naviInfo.split(',');
        const [x, y] = numbers.map((number) => Number.parseInt(number, 10));
        if (!Number.isFinite(x) || !Number.isFinite(y)) return;
        this.searchField.value = '';
        this.leadTo({ map: map.trim(), x, y, displayName });
    }

    onSearch(): void {
        const text = this.searchField.value.trim();
        if (text.length >= SHORTEST_SEARCH) this.displaySearchResults(searchNavigation(text, this.searchKind));
    }

    displaySearchResults(results: readonly NavigationMatch[]): void {
        const rows = results.map((result) => {
            const row = createElement('div', 'result');
            row.append(
                createElement('span', `result-type ${result.type.toLowerCase()}`, result.type),
                createElement('span', 'result-name', result.name),
                createElement('span', 'result-map', result.mapName),
            );
            row.addEventListener('click', () => this.navigateToSearchResult(result));
            return row;
        });
        const list = this.query('.search-results');
        list.replaceChildren(...(rows.length > 0 ? rows : [createElement('div', 'no-results', 'No results found')]));
        list.hidden = false;
    }

    navigateToSearchResult({ mapName, x, y, name }: NavigationMatch): void {
        if (!mapName) return;
        this.leadTo({ map: mapName, x: x ?? 0, y: y ?? 0, displayName: name });
        this.query('.search-results').hidden = true;
    }

    /** Loads a map by its full name, because the normalised name is not always that of its files. */
    loadMap(mapName: string): void {
        this.services = getTownInfo(toBaseName(mapName)) ?? [];
        this.picture.loadMap(mapName);
        this.guide.loadMap(mapName);
        this.setMapNameText(mapName);
        if (!this.guide.target) this.setLocationTitle(normaliseMapName(mapName));
    }

    clear(): void {
        this.guide.clear();
    }

    clearPath(): void {
        this.guide.clearPath();
    }

    /** The cell at a point of the canvas; undefined until the map's size is known. */
    screenToMapCoordinates(x: number, y: number): Cell | undefined {
        return this.guide.grid?.view.toCell(x, y);
    }

    setTargetCoordinatesText(x: number, y: number, options: { noPathFound?: boolean; targetMap?: string } = {}): void {
        const { noPathFound, targetMap } = options;
        const elsewhere = targetMap && targetMap !== getCurrentMap() ? ` (${targetMap})` : '';
        this.query('.target-coordinates').textContent =
            formatCell(x, y) + (noPathFound ? ' (no path found)' : elsewhere);
        this.query('.target-info').hidden = false;
    }

    setTargetCoordinatesBlinking(isOn: boolean): void {
        this.query('.target-coordinates').classList.toggle('blinking', isOn);
    }

    setLocationTitle(currentMap: string, targetMap?: string, displayName?: string): void {
        const way = targetMap && targetMap !== currentMap ? `${currentMap} → ${targetMap}` : currentMap;
        this.query('.location-title').textContent = `[${displayName || way}]`;
    }

    setMapNameText(mapName: string): void {
        this.query('.map-name').textContent = normaliseMapName(mapName);
    }

    setMouseCoordinatesText(x: number, y: number): void {
        this.query('.mouse-coordinates').textContent = formatCell(x, y);
    }

    readonly renderCanvas = (tick: number): void => {
        const { context, symbols, guide } = this;
        if (!context || !symbols || !this.isShown) return;
        guide.update(tick);
        if (!this.isOutdated(tick)) return;
        context.fillStyle = 'black';
        context.fillRect(0, 0, NAVIGATION_WIDTH, NAVIGATION_HEIGHT);
        const view = guide.grid?.view;
        if (!view) return;
        const { image } = this.picture;
        if (image) context.drawImage(image, view.left, view.top, view.width * view.scale, view.height * view.scale);
        symbols.drawServices(context, view, this.services);
        drawRoute(context, view, guide.path, guide.walkTarget);
        const player = getPlayer();
        if (!player) return;
        const { position, direction } = player;
        symbols.drawArrow(context, view.toX(Math.ceil(position[0])), view.toY(Math.ceil(position[1])), direction);
    };

    private isOutdated(tick: number): boolean {
        const { drawn, guide } = this;
        const player = getPlayer();
        drawn.note(guide.grid);
        drawn.note(guide.path);
        drawn.note(guide.walkTarget?.x);
        drawn.note(guide.walkTarget?.y);
        drawn.note(this.services);
        drawn.note(CanvasPicture.changes);
        drawn.note(player && Math.ceil(player.position[0]));
        drawn.note(player && Math.ceil(player.position[1]));
        drawn.note(player?.direction);
        return drawn.isOutdated(tick);
    }

    private get searchField(): HTMLInputElement {
        return this.query('.search-input');
    }

    private get searchKind(): NavigationKind {
        return this.query<HTMLSelectElement>('.search-type').value as NavigationKind;
    }

    private leadTo(target: Target): void {
        this.guide.navigate(getPlayerPlace(), { ...target, map: normaliseMapName(target.map) });
        this.fitToTarget();
    }

    private get isSmall(): boolean {
        return this._host?.hasAttribute(SMALL) ?? false;
    }

    private setSmall(isSmall: boolean): void {
        // The window leaves the place of the last press, as one that closes does.
        if (isSmall && !this.isSmall && this.isShown && this._host) coverLastPress(this._host);
        this._host?.toggleAttribute(SMALL, isSmall);
        this.needFocus = !isSmall;
    }

    /** On a phone, the window is small as long as there is a target, unless the player opens the whole of it. */
    private fitToTarget(): void {
        this.setSmall(this.canBeSmall && this.guide.target !== undefined);
    }

    private close(): void {
        const wasSmall = this.isSmall;
        this.fitToTarget();
        if (wasSmall || !this.isSmall) this.hide();
    }

    private showProgress(event: GuideEvent): void {
        this.setTargetCoordinatesBlinking(event.kind === 'retargeted');
        if (event.kind === 'cleared') {
            this.query('.target-info').hidden = true;
            this.setLocationTitle(getCurrentMap());
            // Without a target, the small map would grow to the whole window while the player walks.
            if (this.isSmall) this.hide();
            this.fitToTarget();
            return;
        }
        const { map, x, y, displayName } = event.target;
        this.setTargetCoordinatesText(x, y, { targetMap: map, noPathFound: event.kind === 'noPath' });
        if (event.kind === 'found') this.setLocationTitle(getCurrentMap(), map, displayName);
        else if (event.kind === 'noPath') this.setLocationTitle(getCurrentMap());
    }

    private wireMap(): void {
        const canvas = this.query<HTMLCanvasElement>('canvas');
        const mouseInfo = this.query('.mouse-info');
        this.context = canvas.getContext('2d');
        // On a phone, the canvas is shown larger or smaller than its real size.
        const cellAt = ({ clientX, clientY }: MouseEvent) => {
            const { left, top, width } = canvas.getBoundingClientRect();
            const scale = NAVIGATION_WIDTH / width;
            return this.screenToMapCoordinates(
                Math.floor((clientX - left) * scale),
                Math.floor((clientY - top) * scale),
            );
        };
        canvas.addEventListener('click', (event) => {
            const cell = cellAt(event);
            if (cell) this.leadTo({ ...cell, map: mapState.currentMap, displayName: 'Map Click', isMapClick: true });
        });
        canvas.addEventListener('pointermove', (event) => {
            const cell = cellAt(event);
            mouseInfo.hidden = !cell;
            if (cell) this.setMouseCoordinatesText(cell.x, cell.y);
        });
        canvas.addEventListener('pointerleave', () => {
            mouseInfo.hidden = true;
        });
    }

    private wireSearch(): void {
        const list = this.query('.search-results');
        const services = this.query<HTMLInputElement>('.services input');
        keepTypedKeys(this.searchField, () => this.onSearch());
        this.query('.search-button').addEventListener('click', () => this.onSearch());
        this.searchField.addEventListener('focus', () => {
            list.hidden = list.childElementCount === 0;
        });
        services.addEventListener('change', () => {
            this.guide.usesServices = services.checked;
        });
    }

    private forget(): void {
        this.hide();
        this.guide.clear();
        this.uid = undefined;
        this.searchField.value = '';
        this.query('.search-results').replaceChildren();
        this.query('.location-title').textContent = '';
    }

    private closeResults(event: Event): void {
        const isOnSearch = event
            .composedPath()
            .some((part) => part instanceof Element && part.matches(SEARCH_CONTROLS));
        if (!isOnSearch) this.query('.search-results').hidden = true;
    }
}

/** The window that guides the player to a place on this map or another. */
export const Navigation = UIManager.addComponent(
    new NavigationWindow('Navigation', styles, { form: 'panel', badge, isNavy: true, sheet: phoneStyles }),
);
