// Effects that change their owner, shake the camera, write in the chat or play sounds.
import { after } from '../../../core/after';
import { Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import { TrailStyles } from '../../../entities/drawing/MotionTrail';
import type { Entity } from '../../../entities/Entity';
import { Sound } from '../../../renderer/audio/Sound';
import { Camera } from '../../../renderer/camera/Camera';
import { Renderer } from '../../../renderer/frame/Renderer';
import { TickTimers } from '../../../renderer/frame/TickTimers';
import { EffectLinks } from '../../EffectLinks';
import type { FuncPart } from '../../EffectPart';
import type { EffectHost, EffectSpawn } from '../../effectTypes';

const DIRECTIONS = 8;
const DEGREES_PER_DIRECTION = 45;
const FULL_TURN_STEP_MS = 62.5;
const SPIN_STEP_MS = 10;
const SPIN_STEPS: readonly (readonly [count: number, degrees: number])[] = [
    [16, 12],
    [15, 18],
    [10, 24],
    [9, 48],
];
const BLUR_MS = 2000;

/** A part that runs only when its owner is on the map. */
export const onOwner = (act: (owner: Entity, spawn: EffectSpawn<FuncPart>, manager: EffectHost) => void): FuncPart => ({
    type: 'FUNC',
    attachedEntity: true,
    func(spawn) {
        if (spawn.Init.ownerEntity) act(spawn.Init.ownerEntity, spawn, this);
    },
});

/** Shakes the camera. Without a duration, the camera uses its own. */
export const quake = (delayMs = 0, durationMs?: number) =>
    onOwner((_, { Inst }) => Camera.setQuake(Inst.startTick + delayMs, durationMs));

function turn(entity: Entity, eighths: number): void {
    entity.direction = (entity.direction + eighths) % DIRECTIONS;
}

export const quarterTurn = () =>
    onOwner((owner, { Inst }) => {
        const waitMs = Inst.startTick - Renderer.tick;
        owner.animations.add((elapsedMs) => {
            if (elapsedMs >= waitMs) turn(owner, 2);
            return elapsedMs >= waitMs;
        });
    });

export const fullTurn = () =>
    onOwner((owner) => {
        for (let i = 0; i < DIRECTIONS; i++) TickTimers.setTimeout(() => turn(owner, 1), FULL_TURN_STEP_MS * i);
    });

/** A sprite has only eight directions, so the steps are added up until they reach the next one. */
export const quickeningSpin = () =>
    onOwner((owner) => {
        let leftOver = 0;
        SPIN_STEPS.flatMap(([count, degrees]) => Array<number>(count).fill(degrees)).forEach((degrees, i) => {
            const eighths = Math.floor((leftOver + degrees) / DEGREES_PER_DIRECTION);
            leftOver = (leftOver + degrees) % DEGREES_PER_DIRECTION;
            if (eighths > 0) TickTimers.setTimeout(() => turn(owner, eighths), SPIN_STEP_MS * i);
        });
    });

/** Changes the size of the owner's body; 5 is normal. */
export const resize = (size: number) =>
    onOwner((owner) => {
        owner.xSize = owner.ySize = size;
    });

export const resizeOver = (size: number, durationMs: number) =>
    onOwner((owner) => {
        const { xSize, ySize } = owner;
        owner.animations.add((elapsedMs) => {
            const share = Math.min(elapsedMs / durationMs, 1);
            owner.xSize = xSize + (size - xSize) * share;
            owner.ySize = ySize + (size - ySize) * share;
            return elapsedMs > durationMs;
        });
    });

/** Lets the owner leave a trail for a time. A timer ends it, so that it also ends while no frames are drawn. */
export const motionBlur = (): FuncPart => ({
    type: 'FUNC',
    func({ Init: { ownerEntity, duration } }) {
        if (!ownerEntity) return;
        ownerEntity.drawing.trailStyle = TrailStyles.ORDINARY;
        after(duration || BLUR_MS, () => {
            ownerEntity.drawing.trailStyle = 0;
        });
    },
});

/**
 * Lets the owner say a line in the chat. All players near see the effect, but only the owner's client sends the line.
 */
export const speak = (drawLine: () => string | undefined) =>
    onOwner((_, { Init }) => {
        const line = Init.ownerAID === Session.Entity?.GID ? drawLine() : undefined;
        if (line) EffectLinks.sayAloud?.(line);
    });

export const playSounds = (...sounds: readonly (readonly [delayMs: number, file: string])[]) =>
    onOwner(() => {
        for (const [delayMs, file] of sounds) {
            const play = spans.map.bind(() => void Sound.play(file));
            TickTimers.setTimeout(play, delayMs);
        }
    });
