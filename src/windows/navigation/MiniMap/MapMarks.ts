import { guild } from '../../../player/company/guild';
import { party } from '../../../player/company/party';
import type { MapView } from '../mapPictures';

const BLINK_MS = 1000;
const GUILD_COLOR = 'rgb(245,175,200)';

interface NpcMark {
    readonly key: number | string;
    readonly x: number;
    readonly y: number;
    readonly color: string;
    readonly expiryTick: number;
}

/** The places that the servers point out on the current map, and those of the player's party and guild. */
export class MapMarks {
    readonly npcs = new Map<NpcMark['key'], NpcMark>();
    private readonly getMemberColor: (AID: number) => string;

    constructor(getMemberColor: (AID: number) => string) {
        this.getMemberColor = getMemberColor;
    }

    /** Whether the blinking marks are visible now. */
    isBlinkOn(tick: number): boolean {
        return this.npcs.size > 0 && tick % BLINK_MS > BLINK_MS / 2;
    }

    draw(context: CanvasRenderingContext2D, view: MapView, tick: number): void {
        if (this.isBlinkOn(tick)) this.drawNpcs(context, view, tick);
        for (const [AID, place] of party.places.entries) {
            const x = view.toX(place.x);
            const y = view.toY(place.y);
            context.fillStyle = 'white';
            context.fillRect(x - 3, y - 3, 6, 6);
            context.fillStyle = this.getMemberColor(AID);
            context.fillRect(x - 2, y - 2, 4, 4);
        }
        if (guild.places.entries.size > 0) this.drawGuild(context, view);
    }

    private drawNpcs(context: CanvasRenderingContext2D, view: MapView, tick: number): void {
        for (const mark of this.npcs.values()) {
            if (mark.expiryTick < tick) {
                this.npcs.delete(mark.key);
                continue;
            }
            const x = view.toX(mark.x);
            const y = view.toY(mark.y);
            context.fillStyle = mark.color;
            context.fillRect(x - 1, y - 4, 2, 8);
            context.fillRect(x - 4, y - 1, 8, 2);
        }
    }

    private drawGuild(context: CanvasRenderingContext2D, view: MapView): void {
        context.beginPath();
        for (const mark of guild.places.entries.values()) {
            const x = view.toX(mark.x);
            const y = view.toY(mark.y);
            context.moveTo(x, y - 4);
            context.lineTo(x + 4, y + 4);
            context.lineTo(x - 4, y + 4);
            context.closePath();
        }
        context.lineWidth = 2;
        context.strokeStyle = 'white';
        context.stroke();
        context.fillStyle = GUILD_COLOR;
        context.fill();
    }
}
