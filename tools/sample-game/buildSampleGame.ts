import { fileURLToPath } from 'node:url';
import { writeGameAssets } from '../writeGameAssets';
import { sampleGameFiles } from './sampleGameFiles';
import { writeTouchTestSprites } from './writeTouchTestSprites';

const publicFolder = fileURLToPath(new URL('../../public', import.meta.url));

export function buildSampleGame(): void {
    writeGameAssets(sampleGameFiles(), publicFolder);
    writeTouchTestSprites(publicFolder);
}

if (process.argv[1] === fileURLToPath(import.meta.url)) buildSampleGame();
