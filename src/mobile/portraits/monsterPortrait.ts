import { errorText } from '../../core/errorText';
import { Client } from '../../core/files/Client';
import type { CompiledActions } from '../../Loaders/sprites/ACT';
import type { CompiledSprite } from '../../Loaders/sprites/SPR';
import { setAttribute } from '../kit/writeChanges';
import { composePortrait } from './composePortrait';

const PORTRAIT_CACHE_LIMIT = 48;

interface PortraitRequest {
    /** The job of a monster or a pet. */
    readonly id: number;
    /** The sprite file of the monster's body. */
    readonly spr?: string | null;
}

interface Portrait {
    /** The picture's address; empty while it loads. */
    url: string;
    readonly waiting: Set<HTMLImageElement>;
}

/** Portraits by job. The one that was shown last is at the end. */
const portraitCache = new Map<number, Portrait>();
const wanted = new WeakMap<HTMLImageElement, number>();

function show(image: HTMLImageElement, url: string): void {
    image.classList.toggle('missing', !url);
    if (url) setAttribute(image, 'src', url);
}

function loadPortrait(spr: string, onDone: (url: string) => void): void {
    const compose = (sprite: CompiledSprite, actions?: CompiledActions) => {
        let url = '';
        try {
            url = composePortrait(sprite, actions)?.toDataURL() ?? '';
        } catch (error) {
            console.warn(`[Portrait] ${spr} cannot be drawn: ${errorText(error)}`);
        }
        onDone(url);
    };
    const loadActions = (sprite: CompiledSprite) =>
        Client.loadFile<CompiledActions>(
            spr.replace(/\.spr$/i, '.act'),
            (actions) => compose(sprite, actions),
            () => compose(sprite),
        );
    Client.loadFile(spr, loadActions, () => onDone(''));
}

/**
 * Shows a monster's portrait in an image as soon as it has loaded. If there is none, the image gets the class
 * "missing".
 */
export function monsterPortrait({ id, spr }: PortraitRequest, image: HTMLImageElement): void {
    wanted.set(image, id);
    const known = portraitCache.get(id);
    if (known?.url) {
        portraitCache.delete(id);
        portraitCache.set(id, known);
        show(image, known.url);
    } else if (known) {
        known.waiting.add(image);
    } else if (spr) {
        startPortrait(id, spr, image);
    } else {
        show(image, '');
    }
}

function startPortrait(id: number, spr: string, first: HTMLImageElement): void {
    const portrait: Portrait = { url: '', waiting: new Set([first]) };
    portraitCache.set(id, portrait);
    const [oldest] = portraitCache.keys();
    if (portraitCache.size > PORTRAIT_CACHE_LIMIT) portraitCache.delete(oldest);
    loadPortrait(spr, (url) => {
        portrait.url = url;
        for (const image of portrait.waiting) {
            if (wanted.get(image) === id) show(image, url);
        }
        portrait.waiting.clear();
        if (!url && portraitCache.get(id) === portrait) portraitCache.delete(id);
    });
}
