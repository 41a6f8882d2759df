import { KeyState } from '../../../core/input/KeyState';
import { spans } from '../../../core/state/spans';
import { toCssColor } from '../../../core/text/toCssColor';
import { getTownInfo } from '../../../db/lookups/maps';
import type { TownMarker } from '../../../db/tables/world/TownInfoTable';
import type { Entity } from '../../../entities/Entity';
import { getPlayer } from '../../../entities/getPlayer';
import { guild } from '../../../player/company/guild';
import { party } from '../../../player/company/party';
import { Renderer } from '../../../renderer/frame/Renderer';
import { WalkGrid } from '../../../renderer/map/grid/WalkGrid';
import { clampTo } from '../../../ui/kit/clampTo';
import { Frame } from '../../../ui/kit/Frame';
import { consumeKey } from '../../../ui/kit/keys';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { DrawnState } from '../DrawnState';
import { toBaseName } from '../mapNames';
import { CanvasPicture, MapSymbols } from '../mapPictures';
import { MINI_MAP_SIDE, MiniMapView, ZOOM_FACTORS } from '../mapViews';
import { MapMarks } from './MapMarks';

const [HIDDEN, HALF, FULL] = [0, 1, 2];
const ZOOM_LEVELS = { min: 0, max: ZOOM_FACTORS.length - 1 };
const ARROW_SHADOW_BLUR = 5;
const COLOR_STEPS = 255;

interface MiniMapOptions {
    readonly name: string;
    readonly markup: string;
    readonly styles: string;
    readonly phoneStyles?: string;
    /** The window that the view-world button opens and closes. */
    readonly worldMap?: { toggle(): void };
    /** Whether a button shows and hides the icons of the town's services. */
    readonly townInfoToggle?: boolean;
    readonly coordinates?: boolean;
    readonly arrowShadow?: boolean;
}

class MiniMapWindow extends GUIComponent {
    override needFocus = false;
    override staysInPage = true;
    readonly frame: Frame<{ zoom: number; opacity: number; townInfoShow?: boolean }>;
    readonly marks = new MapMarks((AID) => this.getMemberColor(AID));

    private readonly options: MiniMapOptions;
    private readonly drawn = new DrawnState();
    private readonly memberColors = new Map<number, string>();
    private readonly picture = new CanvasPicture();
    private readonly view = new MiniMapView();
    private readonly shownCell = { x: 0, y: 0 };
    private services: readonly TownMarker[] = [];
    private symbols: MapSymbols | undefined;
    private context: CanvasRenderingContext2D | null = null;

    constructor(options: MiniMapOptions) {
        super(options.name, options.styles, { form: 'hud', sheet: options.phoneStyles });
        this.options = options;
        const defaults = { zoom: 0, opacity: FULL, ...(options.townInfoToggle && { townInfoShow: true }) };
        this.frame = new Frame(this, { defaults, handle: false });
    }

    override render(): string {
        return this.options.markup;
    }

    override init(): void {
        const { worldMap, townInfoToggle } = this.options;
        const { record } = this.frame;
        record.zoom = Math.floor(clampTo(record.zoom, ZOOM_LEVELS));
        this.context = this.query<HTMLCanvasElement>('canvas').getContext('2d');
        this.symbols = new MapSymbols();
        this.onPress('.plus', () => this.updateZoom(1));
        this.onPress('.minus', () => this.updateZoom(-1));
        if (worldMap) this.onPress('.viewon', () => worldMap.toggle(), 'click');
        if (townInfoToggle) this.onPress('.object', () => this.toggleServices());
        for (const { places } of [party, guild]) places.onChange(() => this.drawn.expire());
        this.onShown(() => {
            Renderer.render(this.renderCanvas);
            this.whileShown.add(() => Renderer.stop(this.renderCanvas));
        });
        spans.map.onEnd(() => {
            this.marks.npcs.clear();
            this.updateCoordinates(0, 0);
            this.drawn.expire();
        });
    }

    override onAppend(): void {
        this.applyOpacity();
    }

    override onRemove(): void {
        this.drawn.expire();
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        if (event.keyCode !== KeyState.TAB || !event.ctrlKey) return true;
        this.toggleOpacity();
        return consumeKey(event);
    }

    setMap(mapName: string): void {
        this.services = getTownInfo(toBaseName(mapName)) ?? [];
        this.picture.loadMap(mapName);
    }

    /** Adds a mark. The colour is 0xRRGGBB, and with the duration `Infinity` the mark stays. */
    addNpcMark(key: number | string, x: number, y: number, color: number, durationMs: number): void {
        this.marks.npcs.set(key, { key, x, y, color: toCssColor(color), expiryTick: Renderer.tick + durationMs });
        this.drawn.expire();
    }

    removeNpcMark(key: number | string): void {
        this.marks.npcs.delete(key);
        this.drawn.expire();
    }

    /** A party member's colour in CSS. It is chosen at random at the first request, and then stays the same. */
    getMemberColor(AID: number): string {
        const draw = () => Math.floor(Math.random() * COLOR_STEPS);
        const color = this.memberColors.get(AID) ?? `rgb(${draw()},${draw()},${draw()})`;
        this.memberColors.set(AID, color);
        return color;
    }

    updateZoom(delta: number): void {
        const { record } = this.frame;
        record.zoom = clampTo(record.zoom + delta, ZOOM_LEVELS);
        this.frame.save();
    }

    /** Goes to the next opacity after `level`: from full to half, to hidden, and to full again. */
    toggleOpacity(level = this.frame.record.opacity): void {
        this.frame.record.opacity = (level + 2) % 3;
        this.frame.save();
        this.applyOpacity();
    }

    updateCoordinates(x: number, y: number): void {
        const { shownCell } = this;
        if (!this.options.coordinates || (shownCell.x === Math.floor(x) && shownCell.y === Math.floor(y))) return;
        shownCell.x = Math.floor(x);
        shownCell.y = Math.floor(y);
        this.query('.coord.x').textContent = String(shownCell.x);
        this.query('.coord.y').textContent = String(shownCell.y);
    }

    readonly renderCanvas = (tick: number): void => {
        const player = getPlayer();
        const { context, symbols, view } = this;
        const { zoom, opacity, townInfoShow = true } = this.frame.record;
        if (!player || !context || !symbols || opacity === HIDDEN) return;
        const x = player.position[0];
        const y = player.position[1];
        this.updateCoordinates(x, y);
        view.update(WalkGrid.width, WalkGrid.height, zoom, x, y);
        if (!this.isOutdated(player, tick)) return;

        context.clearRect(0, 0, MINI_MAP_SIDE, MINI_MAP_SIDE);
        context.globalAlpha = opacity === HALF ? 0.5 : 1;
        if (this.picture.image) context.drawImage(this.picture.image, view.left, view.top, view.side, view.side);
        if (townInfoShow) symbols.drawServices(context, view, this.services);
        const shadowBlur = this.options.arrowShadow ? ARROW_SHADOW_BLUR : 0;
        symbols.drawArrow(context, view.toX(x), view.toY(y), player.direction, shadowBlur);
        this.marks.draw(context, view, tick);
    };

    private isOutdated({ direction, position }: Entity, tick: number): boolean {
        const { drawn, marks, view, services } = this;
        const { opacity, townInfoShow } = this.frame.record;
        drawn.note(view.left);
        drawn.note(view.top);
        drawn.note(view.side);
        drawn.note(view.toX(position[0]));
        drawn.note(view.toY(position[1]));
        drawn.note(direction);
        drawn.note(opacity);
        drawn.note(townInfoShow);
        drawn.note(services);
        drawn.note(CanvasPicture.changes);
        drawn.note(marks.isBlinkOn(tick));
        return drawn.isOutdated(tick);
    }

    private applyOpacity(): void {
        if (this.frame.record.opacity === HIDDEN) this.hide();
        else this.show();
    }

    private toggleServices(): void {
        const { record } = this.frame;
        record.townInfoShow = !record.townInfoShow;
        this.frame.save();
    }

    private onPress(selector: string, action: () => void, type = 'mousedown'): void {
        const button = this.query(selector);
        button.addEventListener('mousedown', (event) => event.stopPropagation());
        button.addEventListener(type, action);
    }
}

export const createMiniMapWindow = (options: MiniMapOptions) => UIManager.addComponent(new MiniMapWindow(options));
