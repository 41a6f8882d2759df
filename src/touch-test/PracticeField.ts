export type ActionType = 'attack' | 'fire' | 'recover';

export interface FieldEffect {
    readonly type: 'heal' | 'fire' | 'attack';
    /** When the effect began, in seconds of play. */
    readonly t: number;
    readonly x: number;
    readonly y: number;
}

export const EFFECT_SECONDS = 1.2;
const BOUNDS = { low: 1.5, high: 15.5 };
const SPEED = 2.5;
const LONGEST_STEP_SECONDS = 0.04;
const COOLDOWN_SECONDS = { attack: 0.35, fire: 0.8, recover: 1.5 };
const DAMAGE = { attack: 10, fire: 25 };
const ATTACK_RANGE = 4;
const FIRE_COST = 15;
const RETURN_SECONDS = 1.5;
const FULL = 100;
/** A push shorter than this is ignored: the hero neither turns nor moves. */
const NOTABLE_PUSH = 0.1;

const keepInBounds = (value: number) => Math.min(Math.max(value, BOUNDS.low), BOUNDS.high);

/** The rules of the game on the touch test page. This module doesn't use the page itself. */
export class PracticeField {
    /** The state of the game. A `TouchTestSnapshot` begins with these fields, in this order. */
    readonly state = {
        ready: false,
        /** Whether the game runs: the clock advances and input counts. */
        active: false,
        background: false,
        frames: 0,
        fps: 0,
        peakTouches: 0,
        player: { x: 8, y: 9 },
        target: { x: 11, y: 8, hp: FULL },
        energy: FULL,
        actions: { attack: 0, fire: 0, recover: 0 },
        hits: 0,
        movementDistance: 0,
        pointerCount: 0,
        pauseCount: 0,
        resumeCount: 0,
        graphicsErrors: 0,
    };
    /** The effects, oldest first. */
    readonly effects: FieldEffect[] = [];
    /** Push of the stick from -1 to 1; right and down are positive. */
    stickX = 0;
    stickY = 0;
    /** Seconds of play. */
    now = 0;
    /** Whether the hero is drawn mirrored. */
    flip = false;
    private readonly cooldowns = { attack: 0, fire: 0, recover: 0 };
    private respawnAt = 0;

    get isHeroMoving(): boolean {
        return this.state.active && Math.hypot(this.stickX, this.stickY) > NOTABLE_PUSH;
    }

    isCooling(type: ActionType): boolean {
        return this.now < this.cooldowns[type];
    }

    /** Runs an action. Returns a message for the player, if there is one. */
    action(type: ActionType): string | undefined {
        const { state } = this;
        if (!state.active || state.background || this.isCooling(type)) return undefined;
        if (type === 'fire' && state.energy < FIRE_COST) return 'Tap Recover to restore energy';
        state.actions[type]++;
        this.cooldowns[type] = this.now + COOLDOWN_SECONDS[type];
        const message = this.perform(type);
        if (state.target.hp > 0 || this.respawnAt !== 0) return message;
        this.respawnAt = this.now + RETURN_SECONDS;
        return 'Target cleared · returning shortly';
    }

    update(elapsedSeconds: number): void {
        const { state, stickX, stickY } = this;
        if (!state.active) return;
        // The frame's time can be earlier than the start of the game, but the clock must not run back.
        const step = Math.min(Math.max(elapsedSeconds, 0), LONGEST_STEP_SECONDS);
        this.now += step;
        const { player } = state;
        const x = keepInBounds(player.x + (stickX + 2 * stickY) * step * SPEED);
        const y = keepInBounds(player.y + (-stickX + 2 * stickY) * step * SPEED);
        state.movementDistance += Math.hypot(x - player.x, y - player.y);
        player.x = x;
        player.y = y;
        if (Math.abs(stickX) > NOTABLE_PUSH) this.flip = stickX < 0;
        if (this.respawnAt !== 0 && this.now >= this.respawnAt) {
            state.target.hp = FULL;
            this.respawnAt = 0;
        }
        while (this.effects.length > 0 && this.now - this.effects[0].t > EFFECT_SECONDS) this.effects.shift();
    }

    private perform(type: ActionType): string {
        const { state } = this;
        const { player, target } = state;
        if (type === 'recover') {
            state.energy = FULL;
            this.effects.push({ type: 'heal', t: this.now, ...player });
            return 'Energy restored';
        }
        if (type === 'attack' && Math.hypot(player.x - target.x, player.y - target.y) > ATTACK_RANGE) {
            return 'Move closer to the practice target';
        }
        if (type === 'fire') state.energy -= FIRE_COST;
        this.effects.push({ type, t: this.now, x: target.x, y: target.y });
        if (target.hp > 0) state.hits++;
        target.hp = Math.max(target.hp - DAMAGE[type], 0);
        return type === 'fire' ? 'Fire Bolt!' : 'Hit!';
    }
}
