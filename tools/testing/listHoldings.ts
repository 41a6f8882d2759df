import type { GUIComponent } from '../../src/ui/window/GUIComponent';

const TOLD_ATTRIBUTES = ['title', 'aria-checked', 'aria-selected', 'aria-busy', 'class', 'alt'];
/** How many levels of an object `listValues` searches: enough to reach the items in the player's inventory. */
const DEEPEST = 6;

/**
 * What the game holds at one moment. The key names a holder, such as a window or a module. Its list has a line for each
 * text or value in it, also for equal ones.
 */
export type Holdings = ReadonlyMap<string, readonly string[]>;

function nameOf({ localName, id, classList }: Element): string {
    return localName + (id && `#${id}`) + (classList[0] ? `.${classList[0]}` : '');
}

function placeOf(element: Element): string {
    const { parentElement } = element;
    return parentElement ? `${nameOf(parentElement)} > ${nameOf(element)}` : nameOf(element);
}

/**
 * Lists the texts, the values of fields and the styles of elements. Pictures are left out, because they load at any
 * time.
 */
export function listShown(root: ParentNode): string[] {
    return [...root.querySelectorAll<HTMLElement>('*:not(style)')].flatMap((element) => {
        const texts = [...element.childNodes].filter((child) => child instanceof Text).map(({ data }) => data.trim());
        if (element instanceof HTMLInputElement) texts.push(element.value, element.checked ? 'checked' : '');
        if (element instanceof HTMLTextAreaElement) texts.push(element.value);
        for (const name of TOLD_ATTRIBUTES) {
            const value = element.getAttribute(name)?.trim();
            if (value) texts.push(`${name}=${value}`);
        }
        const inner = element.shadowRoot ? listShown(element.shadowRoot) : [];
        return [...texts.filter(Boolean).map((text) => `${placeOf(element)}: ${text}`), ...inner];
    });
}

/** The numbers and texts that an object holds, wherever in it. */
export function listValues(value: unknown, path = '', seen = new Set<unknown>()): string[] {
    if (typeof value === 'function' || value === undefined || value === null) return [];
    if (typeof value !== 'object') return [`${path} = ${value}`];
    if (seen.has(value) || seen.size > 20_000 || path.split('.').length > DEEPEST || value instanceof Node) return [];
    seen.add(value);
    const entries = value instanceof Map || value instanceof Set ? [...value.entries()] : Object.entries(value);
    // Each window refers to the registry of all windows, which is skipped.
    return entries.flatMap(([key, inner]) =>
        key === 'manager' ? [] : listValues(inner, `${path}.${String(key)}`, seen),
    );
}

export function listWindowContents(windows: Iterable<GUIComponent>): Holdings {
    return new Map([...windows].map(({ name, _shadow }) => [name, _shadow ? listShown(_shadow) : []]));
}

/** Lists the lines that `now` has and `before` didn't have. Each begins with the name of its window or other holder. */
export function findLeftovers(before: Holdings, now: Holdings): string[] {
    return [...now].flatMap(([holder, lines]) => {
        const known = [...(before.get(holder) ?? [])];
        const isNew = (line: string) => {
            const at = known.indexOf(line);
            if (at >= 0) known.splice(at, 1);
            return at < 0;
        };
        return lines.filter(isNew).map((line) => `${holder}: ${line}`);
    });
}

/**
 * Records the repeating timers, the sounds and the listeners of `window` that begin from now on, each with the source
 * file that began it. `list` returns those that haven't ended.
 */
export function watchPage(): { list(): string[]; stop(): void } {
    const [timers, listeners] = [new Map<unknown, string>(), new Map<string, string>()];
    const sounds = new Map<AudioScheduledSourceNode, string>();
    const keys = new Map<unknown, number>();
    const keyOf = (type: string, listener: unknown, options: unknown) => {
        if (!keys.has(listener)) keys.set(listener, keys.size);
        const isCapturing = typeof options === 'object' ? (options as AddEventListenerOptions)?.capture : options;
        return `${type} ${keys.get(listener)} ${Boolean(isCapturing)}`;
    };
    const findOrigin = () => {
        const places = new Error('trace').stack?.match(/\/src\/[^?:]+/g) ?? [];
        return places.find((place) => !/\/core\/(every|listen|after)/.test(place)) ?? 'elsewhere';
    };
    const sources = AudioBufferSourceNode.prototype;
    const { start, stop } = sources;
    sources.start = function (...given) {
        sounds.set(this, `sound of ${findOrigin()}`);
        this.addEventListener('ended', () => sounds.delete(this));
        start.apply(this, given);
    };
    sources.stop = function (when) {
        sounds.delete(this);
        stop.call(this, when);
    };
    const { setInterval, clearInterval, addEventListener, removeEventListener } = window;
    Object.assign(window, {
        setInterval(...given: Parameters<typeof setInterval>) {
            const id = setInterval(...given);
            timers.set(id, `timer of ${findOrigin()}`);
            return id;
        },
        clearInterval(id: number) {
            timers.delete(id);
            clearInterval(id);
        },
        addEventListener(type: string, listener: EventListener, options?: AddEventListenerOptions) {
            const key = keyOf(type, listener, options);
            if (!options?.once) listeners.set(key, `${type} listener of ${findOrigin()}`);
            options?.signal?.addEventListener('abort', () => listeners.delete(key));
            addEventListener.call(window, type, listener, options);
        },
        removeEventListener(type: string, listener: EventListener, options?: AddEventListenerOptions) {
            listeners.delete(keyOf(type, listener, options));
            removeEventListener.call(window, type, listener, options);
        },
    });
    return {
        list: () => [...timers.values(), ...listeners.values(), ...sounds.values()],
        stop(): void {
            Object.assign(window, { setInterval, clearInterval, addEventListener, removeEventListener });
            Object.assign(sources, { start, stop });
        },
    };
}
