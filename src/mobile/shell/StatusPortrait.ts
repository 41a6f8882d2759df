import { Client } from '../../core/files/Client';
import { Session } from '../../core/state/Session';
import type { Entity } from '../../entities/Entity';
import { getPlayer } from '../../entities/getPlayer';
import { mountedJobs } from '../../entities/look/mountedJobs';
import { createElement } from '../../ui/kit/createElement';
import { Figure, type FigureLook } from '../../windows/kit/Figure';

const SIDE = 100;
const SCALE = 1.5;
/**
 * Where the character's feet are drawn, before scaling. This is far below the canvas, so that head and shoulders fill
 * it.
 */
const ORIGIN = { x: 33, y: 97 };
const LAYERS = ['body', 'head', 'accessory', 'accessory2', 'accessory3'] as const;

const lookOf = (player: Entity): FigureLook => ({
    job: mountedJobs.getRider(player._job) ?? player._job,
    sex: player.sex,
    head: player.head,
    headpalette: player.headpalette,
    bodypalette: player.bodypalette,
    accessory: player.accessory,
    accessory2: player.accessory2,
    accessory3: player.accessory3,
});

/** Draws the player's head and shoulders, and again only when the look has changed or one of its files has loaded. */
export class StatusPortrait {
    readonly canvas = createElement('canvas', {
        label: 'Your character portrait',
        attributes: { width: SIDE, height: SIDE },
    });
    private readonly figure = new Figure();
    private readonly awaited = new Set<string>();
    private shownLook = '';
    private isDirty = false;

    readonly refresh = (): void => {
        const player = getPlayer();
        if (!player || !Session.Playing) return;
        const look = lookOf(player);
        const lookText = JSON.stringify(look);
        if (lookText !== this.shownLook) {
            this.shownLook = lookText;
            this.awaited.clear();
            this.figure.setLook(look);
            this.isDirty = true;
        }
        this.awaitFiles();
        if (this.isDirty) this.draw();
    };

    /**
     * Draws the portrait again when one of its files has loaded. The list of files is read each time, since the figure
     * finds some of them late.
     */
    private awaitFiles(): void {
        const markDirty = () => {
            this.isDirty = true;
        };
        for (const layer of LAYERS) {
            const { spr, act, pal, toRgba } = this.figure.entity.files[layer];
            for (const path of [spr, act, pal]) {
                if (!path || this.awaited.has(path)) continue;
                this.awaited.add(path);
                // Failures are ignored: a layer whose file is missing is left out, as on the map.
                Client.loadFile(path, markDirty, undefined, path === spr ? { to_rgba: toRgba } : undefined);
            }
        }
    }

    private draw(): void {
        const context = this.canvas.getContext('2d');
        this.isDirty = false;
        context?.save();
        try {
            context?.scale(SCALE, SCALE);
            this.figure.draw(this.canvas, ORIGIN.x, ORIGIN.y);
        } finally {
            context?.restore();
        }
    }
}
