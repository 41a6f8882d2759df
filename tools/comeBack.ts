// Runs on the page of `npm run dev`: logs in and goes onto the map by itself, also after every change of the sources.
// An address that ends with "?stay" stays at the start page.

const LOOK_MS = 50;
const REMEMBER_MS = 1000;
const LAST_PLAYED = 'dev-player';

interface DevPlayer {
    readonly name: string;
    readonly slot: number;
    readonly user: string;
    readonly password: string;
}

/** Waits for an element of the page or of one of its windows, and for a text in it. */
async function find<Kind extends HTMLElement>(selector: string, text = ''): Promise<Kind> {
    for (;;) {
        for (const root of [document, ...[...document.body.children].flatMap(({ shadowRoot }) => shadowRoot ?? [])]) {
            const found = [...root.querySelectorAll<Kind>(selector)].find(({ textContent }) =>
                textContent?.includes(text),
            );
            if (found) return found;
        }
        await new Promise((done) => setTimeout(done, LOOK_MS));
    }
}

async function enter({ name, slot, user, password }: DevPlayer): Promise<void> {
    (await find('#play')).click();
    (await find<HTMLInputElement>('input.user')).value = user;
    (await find<HTMLInputElement>('input.pass')).value = password;
    (await find('.login .connect')).click();
    // The slots are shown before the characters have arrived, so this waits for the character's name.
    await find('.char_canvas .name', name);
    const card = await find(`canvas#slot${slot}`);
    for (const type of ['mousedown', 'dblclick']) card.dispatchEvent(new MouseEvent(type, { bubbles: true }));
}

/** Saves the last played character, because a player may switch to another one. */
async function rememberPlayer(): Promise<void> {
    const { getPlayer } = await import('../src/entities/getPlayer');
    const name = getPlayer()?.display.name;
    if (name) sessionStorage.setItem(LAST_PLAYED, name);
}

async function comeBack(): Promise<void> {
    const name = sessionStorage.getItem(LAST_PLAYED) ?? '';
    const player = await (await fetch(`/dev-player?${new URLSearchParams({ name })}`)).json();
    if (player) await enter(player);
    setInterval(rememberPlayer, REMEMBER_MS);
}

if (location.search !== '?stay') void comeBack();

export {};
