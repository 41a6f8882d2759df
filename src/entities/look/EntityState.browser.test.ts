import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Client } from '../../core/files/Client';
import { Session } from '../../core/state/Session';
import { JOBID } from '../../db/tables/jobs/JOBID';
import { Sound } from '../../renderer/audio/Sound';
import { Entity } from '../Entity';
import { StateConsts } from './StateConsts';

const { BodyState, HealthState, EffectState, OPT3, Status } = StateConsts;

let sounds: string[] = [];

beforeEach(() => {
    sounds = [];
    vi.spyOn(Sound, 'playPosition').mockImplementation((file) => void sounds.push(file));
    vi.spyOn(Sound, 'play').mockImplementation(async (file) => void sounds.push(file));
    // All files load at once.
    vi.spyOn(Client, 'loadFile').mockImplementation((_name, onLoad) => void onLoad?.({} as never));
});

afterEach(() => {
    vi.restoreAllMocks();
    Session.Entity = undefined;
});

const createPlayer = (job: number = JOBID.NOVICE) => new Entity({ objecttype: Entity.TYPE_PC, GID: 1, sex: 1, job });

const colorOf = ({ effectColor }: Entity) => [...effectColor].map((channel) => Number(channel.toFixed(4)));

test('ice stops an entity and bursts when it goes', () => {
    const entity = createPlayer();
    entity.bodyState = BodyState.FREEZE;
    entity.bodyState = BodyState.FREEZE;
    expect(entity).toMatchObject({ action: entity.ACTION.FREEZE2, animation: { play: false } });
    expect(colorOf(entity)).toEqual([0, 0.4, 0.8, 1]);
    expect(entity.attachments.list).toMatchObject([{ uid: 'status-freeze', animationId: 0 }]);

    entity.bodyState = 0;
    expect(entity).toMatchObject({ action: entity.ACTION.READYFIGHT, animation: { play: true } });
    expect(colorOf(entity)).toEqual([1, 1, 1, 1]);
    expect(entity.attachments.list).toMatchObject([{ uid: 'status-freeze', frame: 1, direction: false }]);
    expect(entity.attachments.list[0].animationId).toBeUndefined();
    expect(sounds).toEqual(['_frozen_explosion.wav']);
});

test('an entity that died in the ice does not get up when the ice goes', () => {
    const entity = createPlayer();
    entity.bodyState = BodyState.FREEZE;
    entity.remove(Entity.VT.DEAD);
    entity.bodyState = 0;
    expect(entity.isDead()).toBe(true);
});

test('stone holds the animation, and sleep and stun show over the head while they last', () => {
    const entity = createPlayer();
    const shown = () => entity.attachments.list.map(({ uid }) => uid);
    entity.bodyState = BodyState.STONE;
    expect(entity.animation.play).toBe(false);
    entity.bodyState = BodyState.SLEEP;
    expect([entity.animation.play, shown()]).toEqual([true, ['status-sleep']]);
    entity.bodyState = BodyState.STUN;
    expect(shown()).toEqual(['status-stun']);
    entity.bodyState = 0;
    expect(shown()).toEqual([]);
    expect(sounds).toEqual(['_stone_explosion.wav', '_stun.wav']);
});

test('curse and poison mix their colours, and only a new status makes a sound', () => {
    const entity = createPlayer();
    entity.healthState = HealthState.CURSE | HealthState.POISON;
    expect(colorOf(entity)).toEqual([0.45, 0.06, 0.08, 1]);
    entity.healthState = HealthState.CURSE | HealthState.SILENCE;
    expect(colorOf(entity)).toEqual([0.5, 0.15, 0.1, 1]);
    expect(entity.attachments.get('status-silence')).toMatchObject({ frame: 10 });
    entity.healthState = 0;
    expect(entity.attachments.list).toEqual([]);
    expect(sounds).toEqual(['_curse.wav', '_poison.wav', '_silence.wav']);
});

const FIGURE = [0, 0, 0, 1];
test.each([
    { name: 'perfect hiding', state: EffectState.INVISIBLE, status: {}, others: [1, 1, 1, 0], seer: [1, 1, 1, 0] },
    { name: 'hiding', state: EffectState.HIDE, status: {}, others: [1, 1, 1, 0], seer: FIGURE },
    { name: 'camouflage', state: 0, status: { Camouflage: 1 }, others: [1, 1, 1, 0.1], seer: FIGURE },
    { name: 'shadow form', state: 0, status: { Shadowform: 1 }, others: [0.2, 0.2, 0.2, 0.2], seer: FIGURE },
])('a player in $name is hidden, except from players who can see hidden units', ({ state, status, others, seer }) => {
    const player = createPlayer();
    Session.Entity = player;
    const entity = createPlayer();
    Object.assign(entity, status);
    entity.effectState = state;
    expect([colorOf(entity), entity.isVisible()]).toEqual([others, false]);
    player.intravision = true;
    entity.effectState = state;
    expect([colorOf(entity), entity.isVisible()]).toEqual([seer, false]);
});

test('an outfit is shown instead of a mount, and the mount of the job instead of one that all jobs can ride', () => {
    const entity = createPlayer(JOBID.KNIGHT);
    const costumes = [
        () => (entity.effectState = EffectState.RIDING),
        () => (entity.effectState = EffectState.RIDING | EffectState.WEDDING),
        () => (entity.effectState = EffectState.RIDING),
        () => (entity.allRidingState = true),
        () => (entity.effectState = 0),
        () => (entity.allRidingState = false),
    ].map((change) => {
        change();
        return entity.costume;
    });
    const { KNIGHT2, MARRIED, LION_KNIGHT } = JOBID;
    expect(costumes).toEqual([KNIGHT2, MARRIED, KNIGHT2, KNIGHT2, LION_KNIGHT, 0]);
    expect([entity.job, entity._job]).toEqual([JOBID.KNIGHT, JOBID.KNIGHT]);
});

test('while the state says that a job rides its own mount, no other mount is shown, even if the job has none', () => {
    const entity = createPlayer();
    entity.effectState = EffectState.RIDING;
    entity.allRidingState = true;
    expect(entity.costume).toBe(0);
    entity.effectState = 0;
    expect(entity.costume).toBe(JOBID.RADERE_NOVICE);
});

test.each([
    { virtue: OPT3.QUICKEN | OPT3.BERSERK, color: [1, 0.4, 0.4, 1] },
    { virtue: OPT3.SOULLINK | OPT3.UNDEAD, color: [0.7, 0.35, 0.65, 0.9] },
    { virtue: OPT3.BUNSIN | OPT3.OVERTHRUST, color: [0.5, 0.75, 0.75, 1] },
])('the colour of skills $virtue is $color', ({ virtue, color }) => {
    const entity = createPlayer();
    entity.virtue = virtue;
    expect(colorOf(entity)).toEqual(color);
});

test('statuses that look the same share a bit, and unknown ones are reported', () => {
    const warn = vi.spyOn(console, 'warn').mockReturnValue();
    const entity = createPlayer();
    entity.toggleOpt3(Status.TWOHANDQUICKEN, true);
    expect(entity.getOpt3(Status.ONEHANDQUICKEN)).toBe(true);
    entity.toggleOpt3(Status.SPEARQUICKEN, false);
    expect(entity.virtue).toBe(0);
    entity.toggleOpt3(0, true);
    expect(warn).not.toHaveBeenCalled();
    entity.toggleOpt3(Status.RIDING, true);
    expect([entity.virtue, entity.getOpt3(Status.RIDING)]).toEqual([0, false]);
    expect(warn).toHaveBeenCalledWith('toggleState: unknown state', Status.RIDING);
});
