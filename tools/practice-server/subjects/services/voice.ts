import { readFile } from 'node:fs/promises';
import { subject } from '../../Subject';
import type { Player } from '../../world/Player';

async function servePage(): Promise<Response> {
    const page = await readFile(new URL('voicePage.html', import.meta.url), 'utf8');
    return new Response(page, { headers: { 'content-type': 'text/html; charset=utf-8' } });
}

/** A voice service that carries no sound: its page, and the codes that characters have approved. */
export const voice = subject(() => {
    const approved = new Map<string, Player>();
    return {
        approved,
        commands: { '@voice': (player, words) => void approved.set(words.replace(/^approve /, ''), player) },
        paths: { '/voice/': servePage },
    };
});
