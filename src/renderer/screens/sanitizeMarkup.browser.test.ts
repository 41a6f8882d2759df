/*
 * Compares cleaned markup with the exact string expected for each input, and checks that a
 * picture's error handler doesn't run during cleaning.
 */
import { expect, test } from 'vitest';
import { sanitizeMarkup } from './sanitizeMarkup';

/**
 * Fields and pictures with names such as "childNodes" or "body" would hide the DOM members that
 * the copying needs, if it read them from the nodes directly.
 */
const cases = [
    {
        name: 'kept elements at every depth',
        text: '<div>Bring <FONT color="#ff0000" onclick="x()"><span>ten <b style="top:0">herbs</b></span></FONT>!</div>',
        clean: 'Bring <font color="#ff0000">ten <b>herbs</b></font>!',
    },
    { name: 'escaped text stays text', text: 'a &lt;img src=x&gt; b', clean: 'a &lt;img src=x&gt; b' },
    { name: 'raw text is escaped', text: '<xmp><img src=x></xmp>', clean: '&lt;img src=x&gt;' },
    {
        name: 'of all classes, only that of a maker is kept',
        text: '<b class="close owner-7">a</b>',
        clean: '<b class="owner-7">a</b>',
    },
    {
        name: 'a form whose fields are named like its members',
        text: '<form>a<b>b</b><input name="childNodes"><input name="localName"><input name="ownerDocument"></form>',
        clean: 'a<b>b</b>',
    },
    {
        name: 'pictures that are named like members of their document',
        text: '<img name="body"><img name="createElement">a<b>b</b>',
        clean: 'a<b>b</b>',
    },
    { name: 'a space that parts the text from what stands before it', text: ' <b>a</b>', clean: ' <b>a</b>' },
    { name: 'no comments', text: 'a<!-- <img src=x> -->b', clean: 'ab' },
];
for (const { name, text, clean } of cases) test(name, () => expect(sanitizeMarkup(text)).toBe(clean));

test('the script of a picture in a text never runs', async () => {
    const page = globalThis as { wasRun?: boolean };
    sanitizeMarkup('<img src="data:," onerror="globalThis.wasRun = true">');
    // An error event comes after the call has returned. The test therefore waits until a second
    // picture with the same address has failed, which gives the first one's handler time to run.
    await new Promise((resolve) => {
        const picture = new Image();
        picture.onerror = resolve;
        picture.src = 'data:,';
    });
    expect(page.wasRun).toBeUndefined();
});
