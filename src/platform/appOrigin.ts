/** The address at which the phone's web view and `npm start` serve the app. Installed game patches exist only there. */
export const APP_ORIGIN = 'http://localhost:4180';
