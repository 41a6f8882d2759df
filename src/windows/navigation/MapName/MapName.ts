import { spans } from '../../../core/state/spans';
import { getMapInfo } from '../../../db/lookups/maps';
import type { MapInfoRecord } from '../../../db/tables/world/MapInfo';
import { TickTimers } from '../../../renderer/frame/TickTimers';
import { showPicture } from '../../../ui/kit/showPicture';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { MouseMode } from '../../../ui/window/windowTypes';
import styles from './MapName.css?raw';
import phoneStyles from './MapName.phone.css?raw';

const FADE_OUT_AFTER_MS = 5000;
const REMOVE_AFTER_MS = 6000;

class MapNameWindow extends GUIComponent {
    override mouseMode = MouseMode.CROSS;
    override needFocus = false;
    private currentMap = '';
    private isDue = false;

    override render(): string {
        return '<div id="MapName"><div class="subtitle"></div><div class="maintitle"></div></div>';
    }

    override init(): void {
        // `onAppend` would be too early to hide the window, because a window can only be removed once it has been fully
        // added.
        this.onShown(() => (this.isDue ? this.fadeInAndOut() : this.hide()));
        spans.stay.onEnd(() => {
            this.hide();
            this.resetState();
        });
    }

    override onRemove(): void {
        this.fill(null);
        this.ui?.css({ opacity: '0' });
    }

    /** Prepares the banner. The next `append` shows it if the map is not the same as the last one. */
    setMap(mapName: string): void {
        const info = getMapInfo(mapName.replace('.gat', '.rsw'));
        this.isDue = mapName !== this.currentMap && Boolean(info?.notifyEnter);
        this.currentMap = mapName;
        this.fill(info);
    }

    resetState(): void {
        this.currentMap = '';
        this.isDue = false;
    }

    private fill(info: MapInfoRecord | null): void {
        const picture = info?.backgroundBmp ? `display_mapname/${info.backgroundBmp}.png` : undefined;
        showPicture(this.query('#MapName'), picture);
        this.query('.subtitle').textContent = info?.signName?.subTitle ?? '';
        this.query('.maintitle').textContent = info?.signName?.mainTitle ?? '';
    }

    private fadeInAndOut(): void {
        // A fade starts only if the browser has already laid out the first state.
        this._host?.getBoundingClientRect();
        this.ui?.css({ opacity: '1' });
        const timers = [
            TickTimers.setTimeout(() => this.ui?.css({ opacity: '0' }), FADE_OUT_AFTER_MS),
            TickTimers.setTimeout(() => this.hide(), REMOVE_AFTER_MS),
        ];
        for (const timer of timers) this.whileShown.add(() => TickTimers.clearTimeout(timer));
    }
}

/** The banner with a map's name that greets the player on it. */
export const MapName = UIManager.addComponent(
    new MapNameWindow('MapName', styles, { form: 'hud', sheet: phoneStyles }),
);
