/*
 * Writes the sample game into the public folder, the touch test's sprites beside it, and the
 * sample recording to its own file. Importing the module writes nothing; running it as a script
 * does.
 */
import { writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { writeGameAssets } from '../writeGameAssets';
import { sampleGameFiles } from './sampleGameFiles';
import { sampleRecording } from './sampleRecording';
import { SAMPLE_RECORDING_FILE } from './sampleRecordingFile';
import { writeTouchTestSprites } from './writeTouchTestSprites';

/**
 * Resolved from this module, so the working directory does not matter.
 */
const publicFolder = fileURLToPath(new URL('../../public', import.meta.url));

export function buildSampleGame(): void {
    writeGameAssets(sampleGameFiles(), publicFolder);
    writeTouchTestSprites(publicFolder);
    writeFileSync(SAMPLE_RECORDING_FILE, sampleRecording());
}

if (process.argv[1] === fileURLToPath(import.meta.url)) buildSampleGame();
