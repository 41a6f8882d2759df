import { readFileSync, writeFileSync } from 'node:fs';
import { printPacketLengths } from './printPacketLengths';

// Replaces the packet lengths of a year by those of a server; `printPacketLengths.ts` describes the data:
//     npx tsx tools/writePacketLengths.ts 2018 lengths.txt

const [year, dataFile] = process.argv.slice(2);
if (!/^20\d\d$/.test(year) || !dataFile) throw new Error('Usage: writePacketLengths.ts <year> <data file>');
const lengths = printPacketLengths(readFileSync(dataFile, 'utf8'), Number(year));
writeFileSync(new URL(`../src/Packets/packets${year}_len_main.ts`, import.meta.url), lengths);
