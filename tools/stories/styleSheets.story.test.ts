import { readdirSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { chromium } from 'playwright';
import { expect, test } from 'vitest';
import { chromiumOptions } from '../chromiumOptions';
import { lowerStyles } from '../lowerWindowStyles';

/** Finishing touches: without them, everything can still be read and pressed. */
const TOUCHES = /^(animation-timeline|font-size-adjust|mask(-\w+)?|scrollbar-width|text-wrap|transition)$/;
/** What only other browsers know, and need. */
const OF_OTHERS = /^-webkit-touch-callout$|::-moz-/;
/** A rule that asks for the value of a variable makes web views 111 to 115 crash. */
const CRASHING = /^@container.*style\(/;

/** In a sheet without nested rules, these are the head of each rule and the declarations in it. */
const HEAD = /(?<=^|[{};])[^{};]+(?=\{)/g;
const DECLARATION = /(?<=[{;])([\w-]+):((?:"[^"]*"|url\([^)]*\)|[^;{}"])+)(?=[;}])/g;
const STEP = /^([\d.]+%|from|to)(,|$)/;
const VARIABLE = /var\((--[\w-]+)\)/g;
const VARIABLE_DEPTH = 4;

const folder = fileURLToPath(new URL('../../src', import.meta.url));

function readSheets() {
    const paths = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((path) => path.endsWith('.css'));
    const sheets = paths.map((path) => ({ path, text: lowerStyles(readFileSync(`${folder}/${path}`, 'utf8')) }));
    const declared = sheets.flatMap(({ path, text }) =>
        [...text.matchAll(DECLARATION)].map(([, name, value]) => ({ path, name, value })),
    );
    // A browser accepts every value that contains a variable, so each one is replaced by a value that it can have.
    const variables = new Map(declared.map(({ name, value }) => [name, value]));
    const fill = (value: string, depth = 0): string =>
        depth === VARIABLE_DEPTH
            ? value
            : value.replace(VARIABLE, (unset, name) => fill(variables.get(name) ?? unset, depth + 1));
    return {
        heads: sheets.flatMap(({ path, text }) => (text.match(HEAD) ?? []).map((head) => ({ path, head }))),
        declarations: declared.map((one) => ({ ...one, value: fill(one.value).replace('!important', '') })),
    };
}

test('the browser knows the styles with which windows are laid out', async () => {
    const { heads, declarations } = readSheets();
    const browser = await chromium.launch(chromiumOptions);
    const page = await browser.newPage();
    const unknownHeads = await page.evaluate(
        (heads) => {
            const sheet = new CSSStyleSheet();
            return heads.filter(({ head }) => {
                sheet.replaceSync(`${head}{}`);
                return sheet.cssRules.length === 0;
            });
        },
        heads.filter(({ head }) => !STEP.test(head) && !OF_OTHERS.test(head)),
    );
    const unknownDeclarations = await page.evaluate(
        (declarations) => declarations.filter(({ name, value }) => !CSS.supports(name, value)),
        declarations.filter(({ name }) => !TOUCHES.test(name) && !OF_OTHERS.test(name)),
    );
    await browser.close();
    const crashing = heads.filter(({ head }) => CRASHING.test(head));
    expect([...unknownHeads, ...unknownDeclarations, ...crashing]).toEqual([]);
});
