/** How hungry a pet is, from starving to full. */
export const PetHungryState = {
    PET_HUNGER: 0,
    PET_HUNGRY: 1,
    PET_SATISFIED: 2,
    PET_ENOUGH: 3,
    PET_FULL: 4,
};
