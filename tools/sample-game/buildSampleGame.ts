import { fileURLToPath } from 'node:url';
import { writeGameAssets } from '../writeGameAssets';
import { sampleGameFiles } from './sampleGameFiles';

writeGameAssets(sampleGameFiles(), fileURLToPath(new URL('../../public', import.meta.url)));
