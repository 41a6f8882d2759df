import { EFST_IDs } from '../../db/tables/skills/EFST_IDs';
import { Emotions } from '../../db/tables/world/Emotions';
import { Sound } from '../../renderer/audio/Sound';
import { WeatherEffects } from '../../renderer/map/weather/WeatherEffects';
import type { Entity } from '../Entity';
import { getPlayer } from '../getPlayer';
import { findCostume, MOUNTED_STATES } from './findCostume';
import { findOpt3Bit } from './findOpt3Bit';
import { StateConsts } from './StateConsts';
import { writeVirtueColor } from './writeVirtueColor';

const { BodyState, HealthState, EffectState } = StateConsts;

const HIDDEN_STATES = EffectState.HIDE | EffectState.CLOAK | EffectState.CHASEWALK;
const ICE_BLOCK = '\xBE\xF3\xC0\xBD\xB6\xAF'; // 얼음땡
const CLOAKING_SOUND = 'effect/assasin_cloaking.wav';
/** The emotion "...". */
const SILENT_EMOTION = 9;

const createColor = () => new Float32Array([1, 1, 1, 1]);

function setRgb(color: Float32Array, red: number, green: number, blue: number): void {
    color[0] = red;
    color[1] = green;
    color[2] = blue;
}

function multiplyRgb(color: Float32Array, red: number, green: number, blue: number): void {
    setRgb(color, color[0] * red, color[1] * green, color[2] * blue);
}

/** The states of an entity: their colours, status pictures and sounds, and the costume that they put on it. */
export class EntityState {
    /** Red, green, blue and alpha that every sprite is multiplied with. */
    readonly effectColor = createColor();
    /** The part of the colour that effects animate. Changes show after `recalculateBlendingColor`. */
    readonly flashColor = createColor();
    private readonly entity: Entity;
    private readonly _bodyStateColor = createColor();
    private readonly _healthStateColor = createColor();
    private readonly _effectStateColor = createColor();
    private readonly _virtueColor = createColor();
    private _bodyState = 0;
    private _healthState = 0;
    private _effectState = 0;
    private _allRidingState = false;
    private _virtue = 0;
    /** The statuses that are on, as far as the server has told of them since the entity came into view. */
    private readonly _statuses = new Set<number>();
    private readonly _guardStatuses = new Set<number>();

    constructor(entity: Entity) {
        this.entity = entity;
    }

    get bodyState(): number {
        return this._bodyState;
    }
    set bodyState(state: number) {
        if (state === this._bodyState) return;
        const old = this._bodyState;
        this._bodyStateColor.fill(1);
        // A frozen or petrified entity can't change its pose. So the state is cleared until the new pose is set.
        this._bodyState = 0;
        this.leaveBodyState(old);
        this.enterBodyState(state);
        this._bodyState = state;
        this.recalculateBlendingColor();
    }

    get healthState(): number {
        return this._healthState;
    }
    set healthState(bits: number) {
        const { entity, _healthStateColor } = this;
        if (bits === this._healthState) return;
        const begun = bits & ~this._healthState;
        _healthStateColor.fill(1);

        if (bits & HealthState.CURSE) multiplyRgb(_healthStateColor, 0.5, 0.15, 0.1);
        else entity.attachments.remove('status-curse');
        if (begun & HealthState.CURSE) {
            this.play('_curse.wav');
            entity.attachments.add({
                repeat: true,
                uid: 'status-curse',
                file: 'status-curse',
                head: true,
                opacity: 0.5,
            });
        }

        if (bits & HealthState.POISON) multiplyRgb(_healthStateColor, 0.9, 0.4, 0.8);
        if (begun & HealthState.POISON) this.play('_poison.wav');
        if (begun & HealthState.BLIND) this.play('_blind.wav');

        if (!(bits & HealthState.SILENCE)) entity.attachments.remove('status-silence');
        if (begun & HealthState.SILENCE) {
            this.play('_silence.wav');
            entity.attachments.add({
                frame: Emotions.indexes[SILENT_EMOTION],
                file: 'emotion',
                uid: 'status-silence',
                head: true,
                repeat: true,
                depth: 5,
            });
        }

        const ended = this._healthState & ~bits;
        if (entity === getPlayer()) {
            if (ended & HealthState.POISON) WeatherEffects.cleanStatusEffect(EFST_IDs.HEALTHSTATE_POISON);
            if (ended & HealthState.BLIND) WeatherEffects.cleanStatusEffect(EFST_IDs.HEALTHSTATE_BLIND);
        }

        this._healthState = bits;
        this.recalculateBlendingColor();
    }

    get effectState(): number {
        return this._effectState;
    }
    set effectState(bits: number) {
        const { entity } = this;
        this.updateVisibility(bits);
        entity.view.setOrcish((bits & EffectState.ORCISH) !== 0);
        entity.view.setCostume(findCostume(entity, bits, this._allRidingState));
        this._effectState = bits;
        this.recalculateBlendingColor();
    }

    /**
     * Applies the effect state again. Call it when another status, or the player's ability to see hidden units, changes
     * how the state looks.
     */
    refreshEffectState(): void {
        this.effectState = this._effectState;
    }

    get allRidingState(): boolean {
        return this._allRidingState;
    }
    set allRidingState(isRiding: boolean) {
        const { entity, _effectState } = this;
        this._allRidingState = isRiding;
        entity.view.setCostume(findCostume(entity, _effectState, isRiding && !(_effectState & MOUNTED_STATES)));
        this.recalculateBlendingColor();
    }

    get virtue(): number {
        return this._virtue;
    }
    set virtue(bits: number) {
        writeVirtueColor(bits, this._virtueColor);
        this._virtue = bits;
        this.recalculateBlendingColor();
    }

    isVisible(): boolean {
        const { Shadowform, Camouflage, Stealthfield } = this.entity;
        const isHidden = (this._effectState & (EffectState.INVISIBLE | HIDDEN_STATES)) !== 0;
        return !(isHidden || Shadowform || Camouflage || Stealthfield);
    }

    toggleOpt3(statusId: number, isOn: boolean): void {
        const bit = findOpt3Bit(statusId);
        if (bit) this.virtue = isOn ? this._virtue | bit : this._virtue & ~bit;
    }

    getOpt3(statusId: number): boolean {
        return (this._virtue & findOpt3Bit(statusId)) !== 0;
    }

    get statuses(): ReadonlySet<number> {
        return this._statuses;
    }

    noteStatus(statusId: number, isOn: boolean): void {
        if (isOn) this._statuses.add(statusId);
        else this._statuses.delete(statusId);
    }

    /** Whether the entity has a status that blocks attacks. There are several of them. */
    get isGuard(): boolean {
        return this._guardStatuses.size > 0;
    }

    noteGuardStatus(statusId: number, isOn: boolean): void {
        if (isOn) this._guardStatuses.add(statusId);
        else this._guardStatuses.delete(statusId);
    }

    recalculateBlendingColor(): void {
        const { effectColor, flashColor } = this;
        for (let i = 0; i < effectColor.length; i++) {
            effectColor[i] =
                this._bodyStateColor[i] *
                this._healthStateColor[i] *
                this._effectStateColor[i] *
                this._virtueColor[i] *
                flashColor[i];
        }
    }

    /** Ends a flash. The player's entity is kept for the next map, and would keep a flash that was cut short. */
    endFlash(): void {
        this.flashColor.fill(1);
        this.recalculateBlendingColor();
    }

    private play(file: string): void {
        Sound.playPosition(file, this.entity.position);
    }

    private leaveBodyState(state: number): void {
        const { entity } = this;
        switch (state) {
            case BodyState.SLEEP:
                entity.attachments.remove('status-sleep');
                break;
            case BodyState.FREEZE:
                this.play('_frozen_explosion.wav');
                entity.attachments.add({ frame: 1, uid: 'status-freeze', file: ICE_BLOCK });
                entity.pose.settle(entity.ACTION.READYFIGHT);
                break;
            case BodyState.STONE:
                this.play('_stone_explosion.wav');
                // An entity that holds a pose, for example while casting, stays in it.
                if (entity.animation.cause === undefined) entity.animation.play = true;
                break;
            case BodyState.STUN:
                entity.attachments.remove('status-stun');
                break;
        }
    }

    private enterBodyState(state: number): void {
        const { entity, _bodyStateColor } = this;
        switch (state) {
            case BodyState.STONE:
                setRgb(_bodyStateColor, 0.1, 0.1, 0.1);
                if (entity.isDead()) break;
                entity.walk.halt();
                entity.animation.play = false;
                break;
            case BodyState.STONEWAIT:
                setRgb(_bodyStateColor, 0.3, 0.3, 0.3);
                this.play('_stonecurse.wav');
                break;
            case BodyState.SLEEP:
                entity.attachments.add({
                    repeat: true,
                    frame: 0,
                    uid: 'status-sleep',
                    file: 'status-sleep',
                    head: true,
                });
                break;
            case BodyState.FREEZE:
                setRgb(_bodyStateColor, 0, 0.4, 0.8);
                entity.attachments.add({ animationId: 0, frame: 0, uid: 'status-freeze', file: ICE_BLOCK });
                entity.setAction({ action: entity.ACTION.FREEZE2, frame: 0, repeat: false, play: false });
                break;
            case BodyState.STUN:
                this.play('_stun.wav');
                entity.attachments.add({
                    repeat: true,
                    frame: 0,
                    uid: 'status-stun',
                    file: 'status-stun',
                    head: true,
                });
                break;
        }
    }

    /**
     * Shows or hides the entity as its state says. The player's own character may see those who hide, as black figures.
     */
    private updateVisibility(bits: number): void {
        const { _effectStateColor: color } = this;
        const { Camouflage, Stealthfield, Shadowform } = this.entity;
        color.fill(1);
        if (bits & EffectState.INVISIBLE) {
            color[3] = 0;
            return;
        }
        const isHidden = (bits & HIDDEN_STATES) !== 0;
        const isBlurred = Camouflage !== 0 || Stealthfield !== 0;
        if (!isHidden && !isBlurred && !Shadowform) return;
        if (getPlayer()?.intravision) {
            setRgb(color, 0, 0, 0);
        } else if (isHidden) {
            color[3] = 0;
        } else {
            if (isBlurred) color[3] = 0.1;
            else color.fill(0.2);
            void Sound.play(CLOAKING_SOUND);
        }
    }
}
