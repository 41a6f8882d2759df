// The building blocks of all shapes.
import { ALPHA_BLEND } from '../../drawing/blendModes';
import { nameOwnPicture, type OwnPicture } from '../../drawing/ownPictures';
import type { CylinderPart, EffectPart, FuncPart, Part3D } from '../../EffectPart';
import { type GroundSign, GroundSignEffect } from '../../ground/GroundSignEffect';
import { addAtPlace } from '../behaviours/objects';
import { band } from '../rows/bandRows';
import type { Element } from './elements';

/** Builds the parts of an effect for an element. */
export type Shape = (element: Element) => readonly EffectPart[];

/** Missiles start this many milliseconds before their effect's start tick, which is the time of the hit. */
export const FLIGHT_MS = 280;
/** Tints are multiplied by this. Above 1, the light middle of a picture becomes brighter than its edge. */
const HEAT = 2;
/** Half the height of a body, in cells. */
export const CHEST = 1.2;

/** Shows one of the app's own pictures in its own colours. */
export const show = (picture: OwnPicture, more: Partial<Part3D>): Part3D => ({
    type: '3D',
    file: `effect/${nameOwnPicture(picture)}.tga`,
    attachedEntity: true,
    fadeOut: true,
    zIndex: 10,
    ...more,
});

/** Shows one of the app's own pictures in the element's colour. */
export const blaze = ({ tint }: Element, picture: OwnPicture, more: Partial<Part3D>): Part3D =>
    show(picture, { red: tint.red * HEAT, green: tint.green * HEAT, blue: tint.blue * HEAT, ...more });

/** Shows the element's small picture. */
export const grain = (element: Element, more: Partial<Part3D>): Part3D => show(element.grain, more);

export const glow = ({ tint }: Element, size: number, more?: Partial<Part3D>): Part3D =>
    show('glow', { ...tint, size, posz: CHEST, duration: 280, alphaMax: 0.5, zIndex: 5, ...more });

/** Light around a body, which covers the ground instead of taking on its colour. */
export const light = (
    { tint }: Element,
    picture: 'veil' | 'wave',
    shape: Parameters<typeof band>[1],
    more: Partial<CylinderPart>,
): CylinderPart => band(nameOwnPicture(picture), shape, { ...tint, blendMode: ALPHA_BLEND, ...more });

export const lay = (
    { tint }: Element,
    sign: Pick<GroundSign, 'picture' | 'side'> & Partial<GroundSign>,
    more?: Partial<FuncPart>,
): FuncPart => ({ ...addAtPlace(({ Inst }) => new GroundSignEffect({ ...tint, ...sign }, Inst)), ...more });

/** A flight from the other party to the owner, wherever the two have gone meanwhile. */
export const FLIGHT = {
    toSrc: true,
    homing: true,
    zOffset: CHEST,
    duration: FLIGHT_MS,
    delayStart: -FLIGHT_MS,
    fadeOut: false,
} as const;
/** A flight whose picture points ahead with its upper end. */
export const AIMED = { ...FLIGHT, rotateToTarget: true, rotateWithCamera: true } as const;

/** Shows parts on the other party, as an attack by the owner. A skill that is used on oneself attacks nobody. */
export const strikeOther = (parts: readonly EffectPart[]): FuncPart => ({
    type: 'FUNC',
    attachedEntity: true,
    delayStart: -FLIGHT_MS,
    func({ Init }) {
        const { ownerAID, ownerEntity, otherAID, otherEntity, position } = Init;
        if (ownerEntity === otherEntity && !position) return;
        const turned = { ownerAID: otherAID, ownerEntity: otherEntity, otherAID: ownerAID, otherEntity: ownerEntity };
        this.spamParts(parts, { ...Init, ...turned });
    },
});

/** Bits that fly apart from the chest. */
export const scatter = (element: Element, more?: Partial<Part3D>): Part3D =>
    grain(element, {
        duplicate: 6,
        reducedDuplicate: 3,
        timeBetweenDupli: 0,
        duration: 450,
        sizeStart: 34,
        sizeEnd: 14,
        poszStart: CHEST,
        posxEndRand: 1.9,
        posyEndRand: 1.9,
        poszEndRand: 1.2,
        poszEndRandMiddle: 1.6,
        posxSmooth: true,
        posySmooth: true,
        ...more,
    });

/** Bits that rise around a body. */
export const rise = (element: Element, more?: Partial<Part3D>): Part3D =>
    grain(element, {
        duplicate: 6,
        reducedDuplicate: 3,
        timeBetweenDupli: 90,
        duration: 750,
        size: 26,
        posxRand: 0.9,
        posyRand: 0.9,
        poszStart: 0.3,
        poszEndRandMiddle: 3.4,
        poszEndRand: 0.5,
        fadeIn: true,
        overlay: true,
        ...more,
    });

/** Bits that run around a body. */
export const circle = (element: Element, radius: number, more?: Partial<Part3D>): Part3D => {
    const count = more?.duplicate ?? 5;
    return grain(element, {
        duplicate: count,
        timeBetweenDupli: 0,
        duration: 1200,
        size: 30,
        rotatePosX: radius,
        rotatePosY: radius,
        nbOfRotation: 1,
        rotateLateDelta: 4 / count,
        fadeIn: true,
        ...more,
    });
};

/** The timing of signs over a character, which are drawn on top of it. */
export const SIGN = { fadeIn: true, overlay: true } as const;

/** Bits that flow between the owner and the other party, one behind the other. */
export const stream = (element: Element, count: number, way: Pick<Part3D, 'fromSrc' | 'toSrc'>): Part3D[] =>
    Array.from({ length: count }, (_, i) =>
        grain(element, {
            ...way,
            attachedEntity: false,
            zOffset: CHEST,
            duration: 420,
            delayStart: 80 * i,
            sizeStart: 46,
            sizeEnd: 24,
            arc: 0.5 + 0.5 * (i % 3),
        }),
    );
