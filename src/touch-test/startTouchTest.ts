import { drawWorld, type FieldSprites, project } from './drawWorld';
import { followPointers } from './followPointers';
import { loadSprite } from './loadSprite';
import { type ActionType, PracticeField } from './PracticeField';
import { Renderer } from './Renderer';

const TOAST_MS = 1600;
const FPS_WINDOW_MS = 1000;
const BUTTONS: readonly (readonly [id: string, action: ActionType])[] = [
    ['attack', 'attack'],
    ['fire', 'fire'],
    ['potion', 'recover'],
];

const byId = <E extends HTMLElement = HTMLElement>(id: string) => document.getElementById(id) as E;

const field = new PracticeField();
const { state } = field;
const guide = byId<HTMLDialogElement>('guide');
const resetInput = followPointers(field, byId('joystick'), byId('stick'));
const fpsWindow = { startMs: 0, frames: 0 };
let renderer: Renderer | undefined;
let previousFrameMs = 0;
let toastUntil = 0;

function snapshot() {
    return {
        ...structuredClone(state),
        joystick: { x: field.stickX, y: field.stickY },
        viewport: { width: window.innerWidth, height: window.innerHeight, dpr: window.devicePixelRatio },
        ...(renderer && { webgl: renderer.description, drawCalls: renderer.drawCalls }),
    };
}

export type TouchTestSnapshot = ReturnType<typeof snapshot>;

function toast(message: string): void {
    byId('toast').textContent = message;
    byId('toast').classList.add('show');
    toastUntil = performance.now() + TOAST_MS;
}

function showBars(): void {
    byId('hp-bar').style.width = `${state.energy}%`;
    byId('hp-text').textContent = `${state.energy} / 100`;
    byId('target-health').style.width = `${state.target.hp}%`;
}

function openGuide(): void {
    // After a fatal error the guide stays closed: it would cover the message, and lead back to a field that is not
    // drawn.
    if (!byId('fatal').hidden) return;
    resetInput();
    state.active = false;
    if (!guide.open) guide.showModal();
}

function enterField(event: Event): void {
    event.preventDefault();
    if (!state.ready) return;
    guide.close();
    state.active = true;
    previousFrameMs = performance.now();
}

function showFatal(message: string): void {
    state.active = false;
    resetInput();
    guide.close();
    byId('fatal-text').textContent = message;
    byId('fatal').hidden = false;
}

function countFrame(timeMs: number): void {
    state.frames++;
    fpsWindow.frames++;
    const elapsedMs = timeMs - fpsWindow.startMs;
    if (elapsedMs < FPS_WINDOW_MS) return;
    state.fps = Math.round((fpsWindow.frames * 1000) / elapsedMs);
    Object.assign(fpsWindow, { startMs: timeMs, frames: 0 });
    byId('fps').textContent = `${state.fps} FPS`;
}

function runFrames(drawer: Renderer, sprites: FieldSprites): void {
    const frame = (timeMs: number) => {
        requestAnimationFrame(frame);
        if (document.hidden || state.graphicsErrors > 0) return;
        const healthBefore = state.target.hp;
        field.update((timeMs - previousFrameMs) / 1000);
        previousFrameMs = timeMs;
        if (state.target.hp !== healthBefore) showBars();
        drawWorld(drawer, field, sprites);
        const { x, y, s } = project(state.target.x, state.target.y);
        Object.assign(byId('target-label').style, { left: `${x - 50}px`, top: `${y - 64 * s}px` });
        countFrame(timeMs);
        for (const [id, type] of BUTTONS) byId(id).classList.toggle('cooling', field.isCooling(type));
        if (timeMs > toastUntil) byId('toast').classList.remove('show');
    };
    previousFrameMs = fpsWindow.startMs = performance.now();
    requestAnimationFrame(frame);
}

function listenToPage(): void {
    for (const [id, type] of BUTTONS) {
        byId(id).addEventListener('pointerdown', (event) => {
            event.preventDefault();
            const message = field.action(type);
            if (message) toast(message);
            showBars();
        });
    }
    byId('info').addEventListener('click', openGuide);
    byId('start').addEventListener('click', enterField);
    guide.addEventListener('cancel', enterField);
    byId('reload').addEventListener('click', () => location.reload());
    byId('world').addEventListener('webglcontextlost', (event) => {
        event.preventDefault();
        state.graphicsErrors++;
        showFatal('The graphics context was interrupted. Tap Try again to restart this test.');
    });
    document.addEventListener('visibilitychange', () => {
        resetInput();
        state.background = document.hidden;
        state[document.hidden ? 'pauseCount' : 'resumeCount']++;
        document.body.classList.toggle('paused', document.hidden);
        previousFrameMs = performance.now();
    });
    window.addEventListener('blur', resetInput);
    window.addEventListener('resize', () => {
        resetInput();
        renderer?.resize();
    });
}

async function start(): Promise<void> {
    renderer = new Renderer(byId('world'));
    renderer.resize();
    const [hero, target] = await Promise.all(['assets/radere.spr', 'assets/drops.spr'].map(loadSprite));
    const sprites = { hero: renderer.texture(hero), target: renderer.texture(target) };
    state.ready = true;
    byId('graphics-info').textContent = 'Graphics ready · touch test';
    openGuide();
    runFrames(renderer, sprites);
    console.info('HEARTHVALE_TEST_READY', JSON.stringify(snapshot()));
}

Object.assign(window, { mobileTest: { version: '0.1.0', snapshot }, openMobileGuide: openGuide });
listenToPage();
start().catch((error: unknown) => {
    console.error(error);
    showFatal(error instanceof Error ? error.message : String(error));
});
