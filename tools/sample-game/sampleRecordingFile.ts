import { fileURLToPath } from 'node:url';

/** Where the sample recording lies, to be picked in the login window. */
export const SAMPLE_RECORDING_FILE = fileURLToPath(new URL('../../public/sample-recording.wrf', import.meta.url));
