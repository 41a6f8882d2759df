/** How close a pet feels to its owner. */
export const PetFriendlyState = {
    PET_ASHAMED: 0,
    PET_AWKWARD: 1,
    PET_NORMAL: 2,
    PET_FRIENDLY: 3,
    PET_FAMILIAR: 4,
};
