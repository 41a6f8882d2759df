import type { IncomingMessage, ServerResponse } from 'node:http';
import { buffer } from 'node:stream/consumers';
import type { WebAnswer } from './Subject';

/** Connects an answer that takes a `Request` and returns a `Response` to a request of Node's web server. */
export async function serveWebPath(answer: WebAnswer, incoming: IncomingMessage, out: ServerResponse): Promise<void> {
    const body = await buffer(incoming);
    const request = new Request(`http://${incoming.headers.host}${incoming.url}`, {
        method: incoming.method,
        headers: { 'content-type': incoming.headers['content-type'] ?? '' },
        body: body.length > 0 ? new Uint8Array(body) : undefined,
    });
    const response = await answer(request);
    const content = Buffer.from(await response.arrayBuffer());
    out.writeHead(response.status, Object.fromEntries(response.headers)).end(content);
}
