/** For when the installed game patches cannot be read, which no choice of archives helps. */
export const REPAIR_ADVICE = 'Restart the app, open the Patcher and choose Repair files.';
