/** The advice for a player whose installed patches can't be read. Choosing other archives doesn't help then. */
export const REPAIR_ADVICE = 'Restart the app, open the Patcher and choose Repair files.';

export const DAMAGED_UPDATE = `A game update is damaged. ${REPAIR_ADVICE}`;
