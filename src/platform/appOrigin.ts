/** Where the phone's web view and `npm start` serve the app. Installed game patches are reachable only there. */
export const APP_ORIGIN = 'http://localhost:4180';
