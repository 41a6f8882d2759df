/*
 * Keeps one entry for each active status that has an icon, and shows the entries on the HUD. A
 * change in `statuses` creates or updates an entry and requests its picture, and the element
 * enters the panel only when that picture has arrived. While the window is shown, the renderer's
 * frames redraw the slices and times, with a pause of more than half a second between two redraws.
 * When a status ends, its entry is dropped and the other icons close the gap.
 */
import { clock } from '../../../core/clock';
import { Client } from '../../../core/files/Client';
import { ImageLoader, type ImageSource } from '../../../core/images/ImageLoader';
import { isTaeKwon } from '../../../db/lookups/looks/jobFamilies';
import { StatusInfo } from '../../../db/tables/skills/StatusInfo';
import { getPlayer } from '../../../entities/getPlayer';
import { type Lasting, statuses } from '../../../player/status/statuses';
import { Renderer } from '../../../renderer/frame/Renderer';
import { WeatherEffects } from '../../../renderer/map/weather/WeatherEffects';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { getSceneSize } from '../../../ui/window/getSceneSize';
import { UIManager } from '../../../ui/window/UIManager';
import { MouseMode } from '../../../ui/window/windowTypes';
import { createStatusEntry, drawStatusEntry, ICON_SIZE, type StatusEntry } from './StatusEntry';
import styles from './StatusIcons.css?raw';
import markup from './StatusIcons.html?raw';
import { TaekwonPropertyIcons } from './TaekwonPropertyIcons';

const ICON_FOLDER = 'data/texture/effect/';
const REDRAW_MS = 500;
/** The height above the icons that stays free, in pixels. */
const TOP_RESERVE = 166;
/**
 * An icon of 32 pixels and a gap of 4.
 */
const ROW_PITCH = 36;
const COLUMN_PITCH = 45;

/** Shrinks a picture that is too large for an icon. Such pictures are stored upside down. */
function fitStatusIcon(picture: HTMLCanvasElement): HTMLCanvasElement {
    const { width, height } = picture;
    if (width <= ICON_SIZE && height <= ICON_SIZE) return picture;
    const canvas = document.createElement('canvas');
    canvas.width = canvas.height = ICON_SIZE;
    // The smaller ratio keeps the proportions, and the shorter side is centred.
    const scale = Math.min(ICON_SIZE / width, ICON_SIZE / height);
    const context = canvas.getContext('2d');
    // The negative vertical scale turns the picture over, so the offset has to point at its lower
    // edge. A picture of 64 x 32 gets the scale 0.5 and the vertical offset (32 + 16) / 2 = 24,
    // and fills the rows from 24 up to 8.
    context?.setTransform(scale, 0, 0, -scale, (ICON_SIZE - width * scale) / 2, (ICON_SIZE + height * scale) / 2);
    context?.drawImage(picture, 0, 0);
    return canvas;
}

/** Puts an icon into its place. The columns are filled from the right edge to the left. */
function moveToPlace(icon: HTMLElement, index: number): void {
    // At least one row remains in a very low scene, because the remainder and the division below
    // need a positive number. With a height of 400 there are six rows, so index 7 lands at top 36
    // and right 45.
    const rows = Math.max(1, Math.floor((getSceneSize().height - TOP_RESERVE) / ROW_PITCH));
    icon.style.top = `${(index % rows) * ROW_PITCH}px`;
    icon.style.right = `${Math.floor(index / rows) * COLUMN_PITCH}px`;
}

/**
 * The job is read on each call, so a new job takes effect when the status is next reported.
 */
function findVariant(statusId: number): string | undefined {
    const variant = TaekwonPropertyIcons[statusId];
    return variant && isTaeKwon(Number(getPlayer()?._job)) ? variant : undefined;
}

class StatusIconsWindow extends GUIComponent {
    override mouseMode = MouseMode.CROSS;
    override needFocus = false;
    /**
     * Also holds entries whose picture is still on its way, so it can be larger than the number of
     * icons in the panel.
     */
    private readonly entries = new Map<number, StatusEntry>();
    private lastRedraw = clock.frameTime();

    override render(): string {
        return markup;
    }

    override init(): void {
        // The listener below hears only of later changes, so statuses that are already active are
        // added first.
        for (const [statusId, lasting] of statuses.active) this.showStatus(statusId, lasting);
        statuses.onChange((statusId, lasting) => {
            if (lasting) this.showStatus(statusId, lasting);
            else this.removeStatusEntry(statusId);
        });
        this.onShown(() => {
            Renderer.render(this.renderStatusIcons);
            this.whileShown.add(() => Renderer.stop(this.renderStatusIcons));
        });
    }

    override onResize(): void {
        this.relayoutStatusIcons();
    }

    /**
     * Called for a new status and for one whose time has changed. The entry is reused, so an icon
     * keeps its element.
     */
    private showStatus(statusId: number, lasting: Lasting): void {
        const info = StatusInfo[statusId];
        if (!info?.icon) return;
        const entry = this.entries.get(statusId) ?? createStatusEntry(info, lasting);
        this.entries.set(statusId, entry);
        entry.lasting = lasting;
        const variant = findVariant(statusId);
        // The right picture is already there, so only the time has changed, and the next redraw
        // uses it.
        if (entry.img && variant === entry.tkmVariant) return;
        // Without a picture the entry isn't redrawn, and `loadStatusIcon` accepts the one that
        // arrives next.
        entry.img = undefined;
        entry.tkmVariant = variant;
        this.loadStatusIcon(statusId, entry, variant ?? info.icon);
        WeatherEffects.parseStatus(statusId);
    }

    private loadStatusIcon(statusId: number, entry: StatusEntry, file: string): void {
        const { tkmVariant } = entry;
        const place = (picture: HTMLCanvasElement) => {
            // While the file was loading, the status may have ended, may have begun anew with
            // another entry, or may have been given another variant. If the same picture was
            // requested twice, the first arrival wins.
            const isOutdated = this.entries.get(statusId) !== entry || entry.tkmVariant !== tkmVariant;
            if (isOutdated || entry.img) return;
            entry.img = fitStatusIcon(picture);
            this.placeStatusIcon(entry.element);
        };
        Client.loadFile<ImageSource>(ICON_FOLDER + file, (content) => {
            // This can't be an arrow function, because the loader passes the picture as `this`.
            ImageLoader.load(content, function (isLoaded) {
                if (isLoaded) place(this);
            });
        });
    }

    private placeStatusIcon(icon: HTMLElement): void {
        const panel = this.query('#StatusIcons');
        moveToPlace(icon, panel.childElementCount);
        panel.append(icon);
    }

    private relayoutStatusIcons(): void {
        // `forEach` passes the element and its index, which are just the parameters of
        // `moveToPlace`.
        this.queryAll('.state').forEach(moveToPlace);
    }

    private removeStatusEntry(statusId: number): void {
        const entry = this.entries.get(statusId);
        if (!entry) return;
        entry.element.remove();
        // This also makes a picture that is still loading outdated, so it can't bring the icon
        // back.
        this.entries.delete(statusId);
        WeatherEffects.cleanStatusEffect(statusId);
        this.relayoutStatusIcons();
    }

    /**
     * An arrow function in a field keeps `this`, and gives `Renderer.stop` the same function that
     * `Renderer.render` received.
     */
    private readonly renderStatusIcons = (tick: number): void => {
        const now = clock.frameTime();
        if (now - this.lastRedraw <= REDRAW_MS) return;
        this.lastRedraw = now;
        for (const entry of this.entries.values()) drawStatusEntry(entry, tick);
    };
}

/** The status effects of the player's character, with the time that is left of each. */
export const StatusIcons = UIManager.addComponent(new StatusIconsWindow('StatusIcons', styles, { form: 'hud' }));
