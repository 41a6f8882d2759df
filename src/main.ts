import { startLauncher } from './launcher/startLauncher';

// Game modules read the configuration as they load, so they are only imported once it is there.
globalThis.WOConfig ??= { servers: [] };
globalThis.mobileBuild = { stage: 'menu', errors: [] };
startLauncher();
