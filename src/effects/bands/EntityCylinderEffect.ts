/*
 * Draws a spinning ring at a caster's position, which the base class keeps by reference, and ends
 * once its time is up or the cast bar is hidden.
 */
import type { Entity } from '../../entities/Entity';
import { turnAt } from '../effectMath';
import { SpinningRing } from './SpinningRing';

const SPIN_MS_PER_DEGREE = 4;
const ALPHA = 0.7;

/** The ring around a caster, for as long as its cast bar shows. */
export class EntityCylinderEffect extends SpinningRing {
    private readonly target: Entity;
    private readonly endTick: number;

    constructor(target: Entity, topSize: number, bottomSize: number, height: number, texture: string, endTick: number) {
        super(target.position, topSize, bottomSize, height, texture);
        this.target = target;
        this.endTick = endTick;
    }

    isOver(tick: number): boolean {
        // The end tick itself still belongs to the effect: with an end of 500, it goes on at 500
        // and is over at 501.
        return this.endTick < tick || !this.target.cast.display;
    }

    render(gl: WebGL2RenderingContext, tick: number): void {
        this.drawRing(gl, turnAt(tick, SPIN_MS_PER_DEGREE), 1, ALPHA);
        this.needCleanUp = this.isOver(tick);
    }
}
