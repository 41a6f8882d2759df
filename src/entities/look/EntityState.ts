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
/** "..." */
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

/** Turns the states of an entity into colours, status pictures, sounds and its costume. */
export class EntityState {
    private readonly entity: Entity;
    private readonly _bodyStateColor = createColor();
    private readonly _healthStateColor = createColor();
    private readonly _effectStateColor = createColor();
    private readonly _virtueColor = createColor();

    constructor(entity: Entity) {
        this.entity = entity;
    }

    setBodyState(state: number): void {
        const { entity } = this;
        if (state === entity._bodyState) return;
        const old = entity._bodyState;
        this._bodyStateColor.fill(1);
        // In between it may move, to take its new pose.
        entity._bodyState = 0;
        this.leaveBodyState(old);
        this.enterBodyState(state);
        entity._bodyState = state;
        this.recalculateBlendingColor();
    }

    setHealthState(bits: number): void {
        const { entity, _healthStateColor } = this;
        if (bits === entity._healthState) return;
        const begun = bits & ~entity._healthState;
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

        const ended = entity._healthState & ~bits;
        if (entity === getPlayer()) {
            if (ended & HealthState.POISON) WeatherEffects.cleanStatusEffect(EFST_IDs.HEALTHSTATE_POISON);
            if (ended & HealthState.BLIND) WeatherEffects.cleanStatusEffect(EFST_IDs.HEALTHSTATE_BLIND);
        }

        entity._healthState = bits;
        this.recalculateBlendingColor();
    }

    /** To be run again when another status or the player's sight changes what the bits look like. */
    setEffectState(bits: number): void {
        const { entity } = this;
        this.updateVisibility(bits);
        const isOrcish = (bits & EffectState.ORCISH) !== 0;
        if (isOrcish !== entity.isOrcish) {
            entity.isOrcish = isOrcish;
            // Loads the head anew.
            entity.head = entity._head;
        }
        this.setCostume(findCostume(entity, bits, entity._allRidingState));
        entity._effectState = bits;
        this.recalculateBlendingColor();
    }

    setAllRidingState(isRiding: boolean): void {
        const { entity } = this;
        const { _effectState } = entity;
        entity._allRidingState = isRiding;
        this.setCostume(findCostume(entity, _effectState, isRiding && !(_effectState & MOUNTED_STATES)));
        this.recalculateBlendingColor();
    }

    setVirtue(bits: number): void {
        writeVirtueColor(bits, this._virtueColor);
        this.entity._virtue = bits;
        this.recalculateBlendingColor();
    }

    isVisible(): boolean {
        const { _effectState, Shadowform, Camouflage, Stealthfield } = this.entity;
        return !(_effectState & (EffectState.INVISIBLE | HIDDEN_STATES) || Shadowform || Camouflage || Stealthfield);
    }

    toggleOpt3(statusId: number, isOn: boolean): void {
        const bit = findOpt3Bit(statusId);
        if (!bit) return;
        const { _virtue } = this.entity;
        this.setVirtue(isOn ? _virtue | bit : _virtue & ~bit);
    }

    getOpt3(statusId: number): boolean {
        return (this.entity._virtue & findOpt3Bit(statusId)) !== 0;
    }

    recalculateBlendingColor(): void {
        const { effectColor, _flashColor } = this.entity;
        for (let i = 0; i < effectColor.length; i++) {
            effectColor[i] =
                this._bodyStateColor[i] *
                this._healthStateColor[i] *
                this._effectStateColor[i] *
                this._virtueColor[i] *
                _flashColor[i];
        }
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
                entity.settle(entity.ACTION.READYFIGHT);
                break;
            case BodyState.STONE:
                this.play('_stone_explosion.wav');
                // A pose that was held before is still held.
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
                entity.halt();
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

    /** The player's own character may see those who hide, as black figures. */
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

    /** The job is set again to draw its new body. */
    private setCostume(costume: number): void {
        const { entity } = this;
        if (costume === entity.costume) return;
        entity.costume = costume;
        entity.job = entity._job;
    }
}
