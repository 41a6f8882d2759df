// Parts that hand objects of their own to the manager, or start weather.
import type { Entity } from '../../../entities/Entity';
import { getPlayer } from '../../../entities/getPlayer';
import { WalkGrid } from '../../../renderer/map/grid/WalkGrid';
import type { WeatherKind } from '../../../renderer/map/weather/WeatherKind';
import { SummonSpheresEffect } from '../../auras/SummonSpheresEffect';
import type { FuncPart, QuadHornPart } from '../../EffectPart';
import type { EffectObject, EffectSpawn } from '../../effectTypes';
import type { GroundEffectClass } from '../../ground/GroundQuadEffect';
import { QuadHornEffect } from '../../spikes/QuadHornEffect';
import { onOwner } from './actions';

/** Cells from the middle of a field of spikes to its edge. */
const FIELD_REACH = 2;

export const addAtPlace = (create: (spawn: EffectSpawn<FuncPart>) => EffectObject): FuncPart => ({
    type: 'FUNC',
    func(spawn) {
        this.add(create(spawn), spawn);
    },
});

export const addOnOwner = (create: (owner: Entity, spawn: EffectSpawn<FuncPart>) => EffectObject) =>
    onOwner((owner, spawn, manager) => manager.add(create(owner, spawn), spawn));

/** Puts one object of each class on the cell. */
export const layOnGround = (listClasses: () => readonly GroundEffectClass[]): FuncPart => ({
    type: 'FUNC',
    func(spawn) {
        for (const Kind of listClasses()) this.add(new Kind(spawn.Inst.position), spawn);
    },
});

/** Shows a warlock's spheres. This runs at every change of their number, so the old spheres are removed first. */
export const summonSpheres = () =>
    onOwner((owner, spawn, manager) => {
        manager.remove(SummonSpheresEffect, owner.GID);
        const summons = [owner.Summon1, owner.Summon2, owner.Summon3, owner.Summon4, owner.Summon5];
        manager.add(new SummonSpheresEffect(owner, summons.filter(Boolean)), spawn);
    });

/** A spike on each cell around the place, at the height of its own ground. */
export const raiseField = (effect: QuadHornPart & { readonly duration: number }): FuncPart => ({
    type: 'FUNC',
    func(spawn) {
        const { duration } = effect;
        const { position: middle, startTick } = spawn.Inst;
        for (let dx = -FIELD_REACH; dx <= FIELD_REACH; dx++) {
            for (let dy = -FIELD_REACH; dy <= FIELD_REACH; dy++) {
                const [x, y] = [middle[0] + dx, middle[1] + dy];
                const position = [x, y, WalkGrid.getCellHeight(x, y)];
                const Inst = { ...spawn.Inst, position, duration, endTick: startTick + duration };
                this.add(new QuadHornEffect(effect, Inst), {
                    effect,
                    Inst,
                    Init: { ...spawn.Init, position, duration },
                });
            }
        }
    },
});

/** Starts weather for the whole view, whoever owns the effect. */
export const startWeather = (getKind: () => WeatherKind): FuncPart => ({
    type: 'FUNC',
    lasts: true,
    func: (spawn) => getKind().startOrRestart(spawn),
});

/** Covers the view with an overlay if the owner is the player. The ailments of others don't. */
export const showOverlay = (getOverlay: () => { setActive(isActive: boolean): void }): FuncPart =>
    onOwner((owner) => {
        if (owner === getPlayer()) getOverlay().setActive(true);
    });
