import { fileURLToPath } from 'node:url';
import { writeGameAssets } from '../writeGameAssets';

const files = new Map([['data\\readme.txt', new TextEncoder().encode('The sample game of Hearthvale Mobile')]]);

writeGameAssets(files, fileURLToPath(new URL('../../public', import.meta.url)));
