/*
 * Puts the global build state in place before the launcher starts.
 */
import { startLauncher } from './launcher/startLauncher';

globalThis.mobileBuild = { stage: 'menu', errors: [] };
startLauncher();
