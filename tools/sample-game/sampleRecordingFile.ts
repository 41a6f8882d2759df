import { fileURLToPath } from 'node:url';

/** Path of the sample recording, which can be opened in the login window. */
export const SAMPLE_RECORDING_FILE = fileURLToPath(new URL('../../public/sample-recording.wrf', import.meta.url));
