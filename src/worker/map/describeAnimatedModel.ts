/*
 * Turns a placed model and its nodes into plain objects and arrays that can be sent in a message.
 * Vector and matrix fields are copied into ordinary arrays, while vertices, faces and keyframes
 * are passed on as they are and stay shared with the model. The page thus gets one description for
 * each model, with a matrix for each place where it stands.
 */
import type { AnimatedModelData, AnimatedModelNode } from '../../core/files/ThreadMessages';
import type { RsmNode } from '../../Loaders/models/RsmNode';
import type { PlacedModel } from './mergeStaticModels';

/**
 * Also used for a rate of 0, because the fallback is chosen with `||`.
 */
const DEFAULT_FRAME_RATE = 30;

/**
 * Missing keyframes become empty lists, but a missing `baseMatrix` stays missing.
 */
const describeNode = (node: RsmNode): AnimatedModelNode => ({
    name: node.name,
    parentname: node.parentname,
    is_only: node.is_only,
    textures: [...node.textures],
    vertices: node.vertices,
    tvertices: Array.from(node.tvertices),
    faces: node.faces,
    pos: Array.from(node.pos),
    rotangle: node.rotangle,
    rotaxis: Array.from(node.rotaxis),
    scale: Array.from(node.scale),
    offset: Array.from(node.offset),
    mat3: Array.from(node.mat3),
    baseMatrix: node.baseMatrix && Array.from(node.baseMatrix),
    rotKeyframes: node.rotKeyframes ?? [],
    posKeyframes: node.posKeyframes ?? [],
    scaleKeyFrames: node.scaleKeyFrames ?? [],
});

/** The model as plain data, so that the page can animate it. */
export const describeAnimatedModel = (model: PlacedModel): AnimatedModelData => ({
    filename: model.filename,
    animLen: model.animLen,
    frameRatePerSecond: model.frameRatePerSecond || DEFAULT_FRAME_RATE,
    shadeType: model.shadeType,
    alpha: model.alpha,
    textures: [...model.textures],
    instances: model.instances.map((matrix) => Array.from(matrix)),
    nodes: model.nodes.map(describeNode),
    box: {
        center: Array.from(model.box.center),
        max: Array.from(model.box.max),
        min: Array.from(model.box.min),
        offset: Array.from(model.box.offset),
        range: Array.from(model.box.range),
    },
});
