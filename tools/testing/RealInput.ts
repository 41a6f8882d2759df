interface Devtools {
    send(method: string, parameters: object): Promise<unknown>;
}

/** The mouse buttons, as `buttons` of a mouse event numbers them. */
const BUTTONS: Readonly<Record<string, number>> = { left: 1, right: 2, middle: 4 };

interface Finger {
    readonly x: number;
    readonly y: number;
    /** The finger's id; its place in the list if absent. */
    readonly id?: number;
}

/** Lets a test press, move and touch as a player does: through the browser, not with events of its own. */
export class RealInput {
    private readonly devtools: Devtools;
    private isTouching = false;
    private heldButtons = 0;

    constructor(devtools: unknown) {
        this.devtools = devtools as Devtools;
    }

    async mouse(type: 'mouseMoved' | 'mousePressed' | 'mouseReleased', x: number, y: number, button = 'left') {
        const pressed = type === 'mouseMoved' ? {} : { button, clickCount: 1 };
        if (type === 'mousePressed') this.heldButtons |= BUTTONS[button];
        if (type === 'mouseReleased') this.heldButtons &= ~BUTTONS[button];
        const event = { type, ...this.toBrowser({ x, y }), ...pressed, buttons: this.heldButtons };
        await this.devtools.send('Input.dispatchMouseEvent', event);
        await new Promise(requestAnimationFrame);
    }

    /**
     * Makes the browser act as a touch screen, or as one with a mouse. This outlasts the test file, so it has to be
     * undone.
     */
    async actAsTouchScreen(enabled: boolean) {
        await this.devtools.send('Emulation.setTouchEmulationEnabled', { enabled });
    }

    /** Types a word as a keyboard on the screen writes it: underlined first, then put in as a whole. */
    async compose(text: string) {
        const caret = { selectionStart: text.length, selectionEnd: text.length };
        await this.devtools.send('Input.imeSetComposition', { text, ...caret });
        await this.devtools.send('Input.insertText', { text });
    }

    async wheel(x: number, y: number, deltaY: number) {
        const at = this.toBrowser({ x, y });
        await this.devtools.send('Input.dispatchMouseEvent', { type: 'mouseWheel', ...at, deltaX: 0, deltaY });
    }

    /** Names the fingers that come down, move or are lifted; without any, all are lifted. */
    async touch(type: 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel', ...fingers: Finger[]) {
        const touchPoints = fingers.map((finger, id) => ({ id, ...finger, ...this.toBrowser(finger) }));
        this.isTouching = fingers.length > 0;
        await this.devtools.send('Input.dispatchTouchEvent', { type, touchPoints });
        // Movements reach the page with the next frame.
        await new Promise(requestAnimationFrame);
    }

    /**
     * Taps with a finger. Press and release are sent together, so that a slow machine doesn't turn them into a long
     * press.
     */
    async tap(finger: Finger) {
        // Commands keep their order only once the connection to the browser is open.
        await this.devtools.send('Page.getFrameTree', {});
        await Promise.all([this.touch('touchStart', finger), this.touch('touchEnd')]);
    }

    /** Swipes through these points and lifts at full speed. The times are made up, a frame apart. */
    async flick(...way: Finger[]) {
        const startedAt = Date.now() / 1000 - way.length / 60;
        for (let step = 0; step <= way.length; step++) {
            const type = step === 0 ? 'touchStart' : step < way.length ? 'touchMove' : 'touchEnd';
            const touchPoints = way.slice(step, step + 1).map((finger) => this.toBrowser(finger));
            const timestamp = startedAt + step / 60;
            await this.devtools.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp });
        }
    }

    /** Lifts all fingers that a test has left on the screen. Otherwise the browser would refuse the next touch. */
    async liftFingers() {
        if (this.isTouching) await this.touch('touchCancel');
    }

    /** The test runner shows the page in a frame, perhaps at another size. */
    private toBrowser({ x, y }: Finger): { x: number; y: number } {
        const frame = window.frameElement?.getBoundingClientRect();
        const scale = frame ? frame.width / window.innerWidth : 1;
        return { x: (frame?.left ?? 0) + x * scale, y: (frame?.top ?? 0) + y * scale };
    }
}
