/*
 * Puts an iframe in the worker's place and checks that a reply counts only if both its window and
 * its origin match.
 */
import { expect, test } from 'vitest';
import { Thread } from './Thread';

/** A page that answers each request with the request's own data, in the worker's place. */
const ANSWERING_PAGE = `<script>
    addEventListener('message', ({ data, source, origin }) => {
        source.postMessage({ uid: data.uid, arguments: [data.type, null, data.data] }, '*');
    });
</script>`;

async function addFrame(): Promise<Window> {
    const frame = document.createElement('iframe');
    frame.srcdoc = ANSWERING_PAGE;
    // A request posted before the frame's script listens would be lost.
    const loaded = new Promise((resolve) => frame.addEventListener('load', resolve));
    document.body.append(frame);
    await loaded;
    return frame.contentWindow!;
}

test('a window can replace the worker, and messages from any other window are ignored', async () => {
    const answering = await addFrame();
    // Must precede `init`, which otherwise starts the worker. A `srcdoc` frame shares the page's
    // origin.
    Thread.delegate(answering, location.origin);
    Thread.init();

    const heard: unknown[] = [];
    const uid = Thread.send('SEARCH_FILE', /a/, (...reply) => heard.push(reply));
    const forged = { uid, arguments: [['forged'], null, /a/] };
    // Right `uid`, wrong window; the next message has the right window but a foreign origin.
    postMessage(forged, '*');
    dispatchEvent(
        new MessageEvent('message', { data: forged, source: answering, origin: 'https://elsewhere.example' }),
    );
    await expect.poll(() => heard).toEqual([['SEARCH_FILE', null, /a/]]);
});
