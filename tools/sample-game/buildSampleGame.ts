import { fileURLToPath } from 'node:url';
import { writeGameAssets } from '../writeGameAssets';
import { sampleGameFiles } from './sampleGameFiles';
import { writeTouchTestSprites } from './writeTouchTestSprites';

const publicFolder = fileURLToPath(new URL('../../public', import.meta.url));
writeGameAssets(sampleGameFiles(), publicFolder);
writeTouchTestSprites(publicFolder);
