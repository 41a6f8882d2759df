/*
 * Builds three models in code and returns them as files, each a path with its bytes. Every builder
 * places bones, carves blocks onto them and gives movement as short lists of angles, which animate
 * turns into packed curves. listFiles then writes the meshes, with the standing animation if there
 * is one, into one file and each further animation into its own. One painted texture is shared by
 * all three builders.
 */
import { quat } from 'gl-matrix';
import type { Triple } from '../writers/writeRsw';
import { Carving, paintMaterials } from './Carving';
import { packConstant, packIdentity, packPoints, packTurns } from './packCurves';
import { type Animation, type Bone, type Gr2Model, restOffset, type Texture, writeGr2Model } from './writeGr2Model';

/** The part of a flag's emblem texture into which the game draws the guild's emblem. */
const EMBLEM_PART = [0, 0, 0.75, 0.75] as const;

/**
 * The movement of a bone at even steps of time: its turn about the x axis in degrees and, if it leaves its place, its
 * height in units.
 */
type Move = readonly [bone: Bone, tilts: readonly number[], lifts?: readonly number[]];

interface ModelSet {
    readonly model: Gr2Model;
    readonly banks: readonly Animation[];
}

function animate(name: string, seconds: number, ...moves: Move[]): Animation {
    // Spreads the keys evenly from 0 to the full duration, so 7 controls over 2.4 seconds lie 0.4
    // apart. A list needs at least two entries, since a single one would divide 0 by 0. Tilts and
    // lifts get separate knots and may differ in length.
    const keys = (controls: number[][]) => ({
        degree: 1,
        knots: controls.map((_, i) => (seconds * i) / (controls.length - 1)),
        controls,
    });
    // The tilts used here stay within 180 degrees either way, which keeps w positive, so
    // neighbouring quaternions don't flip sign and blend the short way round.
    const tracks = moves.map(([bone, tilts, lifts]) => {
        const [x, y, z] = restOffset(bone);
        return {
            bone,
            orientation: packTurns(keys(tilts.map((tilt) => [...quat.fromEuler(quat.create(), tilt, 0, 0)])), 16),
            position: lifts ? packPoints(keys(lifts.map((lift) => [x, y, z + lift]))) : packConstant([x, y, z]),
            scaleShear: packIdentity(9),
        };
    });
    return { name, seconds, tracks };
}

export function buildTreasureBox(texture: Texture): ModelSet {
    const chest: Bone = { name: 'Chest', at: [0, 0, 0] };
    // The hinge lies at the upper back edge of the chest, so negative tilts raise the front: at
    // -28 degrees, a point 5 units before the hinge rises by about 2.3.
    const lid: Bone = { name: 'Lid', parent: chest, at: [0, 2.5, 3.6] };
    const box = new Carving()
        .addBlock(chest, 'planks', [0, 0, 0], [7, 4.6, 3.6], [1.04, 1.08])
        .addBlock(chest, 'coins', [0, 0, 3.6], [6.4, 4.2, 0.9], [0.5, 0.4])
        .addBlock(lid, 'planks', [0, 0, 3.62], [7.4, 5, 1.9], [1, 0.55])
        .addBlock(lid, 'brass', [0, -2.6, 2.7], [1.3, 0.4, 1.6]);
    // Each strap is split between the two bones so that its upper part turns with the lid. It is
    // slightly deeper than the planks (4.9 against 4.6), which keeps their faces from coinciding
    // and flickering.
    for (const x of [-2.5, 2.5])
        box.addBlock(chest, 'brass', [x, 0, 0], [0.8, 4.9, 3.58], [1, 1.08]).addBlock(
            lid,
            'brass',
            [x, 0, 3.6],
            [0.8, 5.3, 2.05],
            [1, 0.55],
        );
    const stand = animate('stand', 2.4, [lid, [0, 0, 0, -5, 0, -3, 0]]);
    // The damage movement returns to 0, where standing begins. The last one swings past its goal
    // to -118 and settles at -108, leaving the lid open.
    return {
        model: { bones: [chest, lid], meshes: [box.finish('Box', texture)], animations: [stand] },
        banks: [
            animate('damage', 0.5, [chest, [0, -14, 6, 0], [0, 1.2, 0.4, 0]], [lid, [0, -28, -8, 0]]),
            animate('dead', 0.8, [lid, [0, -40, -90, -118, -108]]),
        ],
    };
}

function buildGuildFlag(texture: Texture): Gr2Model {
    const pole: Bone = { name: 'Pole', at: [0, 0, 0] };
    const flag = new Carving()
        .addBlock(pole, 'stone', [0, 0, 0], [3.6, 3.6, 1.4], [0.7, 0.7])
        .addBlock(pole, 'planks', [0, 0, 1.4], [0.7, 0.7, 19])
        .addBlock(pole, 'brass', [0, 0, 20.4], [1.2, 1.2, 2], [0.1, 0.1])
        .addBlock(pole, 'brass', [0, -0.6, 18.6], [8.4, 0.6, 0.6])
        .addBlock(pole, 'cloth', [0, -0.6, 8], [7.2, 0.2, 10.6]);
    // Goes round the rectangle from the upper left: x is -2.5, 2.5, 2.5, -2.5. The cloth's front
    // is at y = -0.7, so -0.85 holds the emblem just before it.
    const corners = [0, 1, 2, 3].map((i): Triple => [i % 3 ? 2.5 : -2.5, -0.85, i < 2 ? 16.5 : 11]);
    const emblem = new Carving().addFace(pole, corners, EMBLEM_PART);
    return { bones: [pole], meshes: [flag.finish('Flag', texture), emblem.finish('EmblemPlane', texture)] };
}

function buildGuardian(texture: Texture): ModelSet {
    const root: Bone = { name: 'Root', at: [0, 0, 0] };
    const trunk: Bone = { name: 'Trunk', parent: root, at: [0, 0, 8] };
    const [swordArm, shieldArm] = [-4.6, 4.6].map((x, i): Bone => ({ name: `Arm${i}`, parent: trunk, at: [x, 0, 14] }));
    // The legs hang from the root and not from the trunk, so they stay put when the trunk tilts.
    const legs = [-1.7, 1.7].map((x, i): Bone => ({ name: `Leg${i}`, parent: root, at: [x, 0, 8] }));
    const body = new Carving()
        .addBlock(trunk, 'cloth', [0, 0, 6], [6.6, 4, 3], [0.8, 0.85])
        .addBlock(trunk, 'steel', [0, 0, 9], [5, 3.4, 6], [1.4, 1.25])
        .addBlock(trunk, 'steel', [0, 0, 15], [3.6, 3.6, 3.8], [0.85, 0.85])
        .addBlock(trunk, 'shadow', [0, -1.6, 16.4], [2.8, 0.4, 1.1])
        .addBlock(trunk, 'brass', [0, 0, 18.8], [0.7, 3.4, 1.6], [1, 0.5])
        .addBlock(swordArm, 'brass', [-4.6, -1.4, 6.9], [0.8, 0.5, 2.8])
        .addBlock(swordArm, 'steel', [-4.6, -5.4, 7.7], [0.4, 7.6, 1.2])
        .addBlock(shieldArm, 'cloth', [4.9, -1.4, 6], [4, 0.6, 6], [1.15, 1]);
    for (const x of [-0.7, 0.7]) body.addBlock(trunk, 'glow', [x, -1.7, 16.7], [0.6, 0.4, 0.5]);
    for (const arm of [swordArm, shieldArm])
        body.addBlock(arm, 'stone', [arm.at[0], 0, 7.4], [2, 2.2, 6]).addBlock(
            arm,
            'brass',
            [arm.at[0], 0, 13],
            [3, 3.4, 2.4],
            [0.6, 0.7],
        );
    for (const leg of legs)
        body.addBlock(leg, 'stone', [leg.at[0], 0, 1.4], [2.2, 2.2, 6]).addBlock(
            leg,
            'steel',
            [leg.at[0], -0.5, 0],
            [2.7, 3.8, 1.6],
            [0.9, 0.7],
        );
    // Starts and ends at 0, so the step can repeat without a jump. Each arm gets the opposite sign
    // of the leg on its side.
    const swing = (degrees: number) => [0, degrees, 0, -degrees, 0];
    // Attack starts and ends with the sword arm at -15, as in standing. In the last movement the
    // root tips the whole body over backwards, and the lift of 2 makes up for the back half that
    // would otherwise sink into the ground.
    return {
        model: {
            bones: [root, trunk, swordArm, shieldArm, ...legs],
            meshes: [body.finish('Guardian', texture)],
            animations: [animate('stand', 3, [trunk, [0, 2, 0], [0, -0.25, 0]], [swordArm, [-15, -21, -15]])],
        },
        banks: [
            animate(
                'move',
                1,
                [legs[0], swing(25)],
                [legs[1], swing(-25)],
                [swordArm, swing(-15)],
                [shieldArm, swing(15)],
            ),
            animate('attack', 0.8, [swordArm, [-15, -80, -130, -10, -15]], [trunk, [0, -5, -8, 14, 0]]),
            animate('damage', 0.4, [trunk, [0, -16, 0]], [shieldArm, [0, -45, 0]]),
            animate('dead', 1.2, [root, [0, -8, -35, -88, -84], [0, 0, 0.6, 2, 2]]),
        ],
    };
}

/** Lists a model's files. The game finds its animations by the number at the end of the model's name. */
function listFiles(name: string, number: number, { model, banks }: ModelSet): [string, Uint8Array][] {
    // The box with number 2 gives treasurebox_2.gr2, 2_damage.gr2 and 2_dead.gr2. The animation
    // files repeat the same bone objects that their tracks point at, but hold no meshes.
    return [
        [`data\\model\\3dmob\\${name}_${number}.gr2`, writeGr2Model(model)],
        ...banks.map((bank): [string, Uint8Array] => [
            `data\\model\\3dmob_bone\\${number}_${bank.name}.gr2`,
            writeGr2Model({ bones: model.bones, animations: [bank] }),
        ]),
    ];
}

/** The monsters that are models and not sprites. */
export function gr2Files(): [name: string, bytes: Uint8Array][] {
    const texture = paintMaterials();
    return [
        ...listFiles('guildflag90', 1, { model: buildGuildFlag(texture), banks: [] }),
        ...listFiles('treasurebox', 2, buildTreasureBox(texture)),
        ...listFiles('kguardian90', 7, buildGuardian(texture)),
    ];
}
