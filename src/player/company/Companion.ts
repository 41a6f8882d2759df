import { Emitter } from '../../core/Emitter';
import { spans } from '../../core/state/spans';

/** A creature that follows the player: which unit it is, and what the server has told of it. */
export class Companion<Known extends object> {
    /** The id of the companion's unit; 0 while none is in view. */
    id = 0;
    record: Partial<Known> = {};
    /**
     * The id of the companion's unit while that is out of view. When a unit comes back, the server doesn't say again
     * whose it is.
     */
    private awayId = 0;
    private isFollowing = false;
    private isDismissed = false;
    private readonly changed = new Emitter();
    /** Tells when the companion has arrived or left, and when something new is known about it. */
    readonly onChange = this.changed.on;
    private readonly gone = new Emitter();
    /** Tells when the companion no longer follows the player. One that is only out of view still does. */
    readonly onGone = this.gone.on;

    constructor() {
        spans.stay.onEnd(() => this.clear());
    }

    /** The id of the companion's unit, in view or out of it; 0 while nobody follows the player. */
    get unitId(): number {
        return this.id || (this.isFollowing ? this.awayId : 0);
    }

    /** Notes that this unit is the player's companion. */
    arrive(id: number): void {
        this.id = id;
        this.awayId = 0;
        this.isFollowing = true;
        this.isDismissed = false;
        this.changed.emit();
    }

    /** Notes that the owner has sent the companion away, so that leaving view counts as leaving the player. */
    dismiss(): void {
        this.isDismissed = true;
    }

    /** Updates what is known of the companion. Fields that are missing stay as they are. */
    learn(news: Partial<Known>): void {
        const known = Object.entries(news).filter(([, value]) => value !== undefined);
        Object.assign(this.record, Object.fromEntries(known));
        this.changed.emit();
    }

    leave(isOutOfSight: boolean): void {
        this.awayId = this.id;
        this.isFollowing = isOutOfSight && !this.isDismissed;
        this.id = 0;
        this.changed.emit();
        if (!this.isFollowing) this.gone.emit();
    }

    /** Takes the companion back when its unit comes into view again, unless the player has another one by now. */
    meet(id: number): void {
        if (!this.awayId || this.awayId !== id) return;
        this.awayId = 0;
        if (!this.id) this.arrive(id);
    }

    /** Forgets the companion, because the map server is about to send everything again. */
    clear(): void {
        this.awayId = this.id = 0;
        this.isFollowing = this.isDismissed = false;
        this.record = {};
        this.gone.emit();
        this.changed.emit();
    }
}
