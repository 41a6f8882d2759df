/** The most entries to read from a file's lists; the rest is ignored. */
export const GR2_LIMITS = {
    maxSkeletons: 16,
    maxBones: 4096,
    maxMeshes: 32,
    maxMaterials: 4096,
    maxModels: 64,
    maxBindings: 256,
    maxTextures: 256,
    maxImages: 8,
    maxMips: 32,
    maxTrackGroups: 64,
    maxTracksPerGroup: 512,
    maxAnimations: 64,
};

export type GR2Options = Readonly<Partial<typeof GR2_LIMITS>>;

export const limitsOf = (options: GR2Options) => ({ ...GR2_LIMITS, ...options });
