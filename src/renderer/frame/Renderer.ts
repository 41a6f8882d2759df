import { clock } from '../../core/clock';
import { Emitter } from '../../core/Emitter';
import { Client } from '../../core/files/Client';
import { MemoryManager } from '../../core/files/MemoryManager';
import { GraphicsDevice } from '../../core/gl/GraphicsDevice';
import { WebGL } from '../../core/gl/WebGL';
import { MouseState } from '../../core/input/MouseState';
import { listen } from '../../core/listen';
import { ConfigStore } from '../../core/state/ConfigStore';
import { Session } from '../../core/state/Session';
import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';
import { Camera } from '../camera/Camera';
import { perspective } from '../camera/sceneMath';
import { Cursor } from '../cursor/Cursor';
import { addTextures } from '../files/addTextures';
import { PostProcess } from '../postprocess/PostProcess';
import { LatencyProbe } from '../probes/LatencyProbe';
import { PerfProbe } from '../probes/PerfProbe';
import { LoadingScreen } from '../screens/LoadingScreen';
import { SpriteBatch } from '../sprites/SpriteBatch';
import { createContextLostNotice } from './createContextLostNotice';
import { capFrameRate } from './devicePower';
import { type FrameCallback, FrameCallbacks } from './FrameCallbacks';
import { QualityGovernor } from './QualityGovernor';
import { RefreshPacer } from './RefreshPacer';
import { TickTimers } from './TickTimers';

const RESIZE_DELAY_MS = 500;
/** The frame limit while no character plays. */
const IDLE_FRAME_LIMIT = 60;
const NEAR_PLANE = 1;
const FAR_PLANE = 1000;
/**
 * Cached files with textures. They are dropped when the context is lost. Pictures are kept, because they have no
 * textures and the page may be showing them.
 */
const TEXTURE_FILES = /\.(spr|pal|str)$/i;

/** The canvas of the scene, and the only frame loop of the page. */
class SceneDriver {
    rendering = false;
    gl: WebGL2RenderingContext | undefined;
    isWebGL2 = false;
    contextLost = false;
    errorOverlay: HTMLElement | undefined;
    /** The window's width and height in CSS pixels. */
    width = 0;
    height = 0;
    resizeTimeOut = 0;
    updateId = 0;
    /** The most frames per second; 0 or less means no limit. */
    frameLimit = GraphicsPreferences.fpslimit;
    /** The game tick of the last drawn frame: the system's time in milliseconds since 1970. */
    tick = 0;
    /** The vertical field of view in degrees. */
    vFov = 15;
    readonly renderCallbacks = new FrameCallbacks();
    private readonly stopped = new Emitter();
    /** Tells when all frame callbacks were removed, for example at a change of map. */
    readonly onStopped = this.stopped.on;
    /** The time of the last frame as `RefreshPacer` returns it; 0 before the first one. */
    _lastFrameTime = 0;
    readonly _renderBound = (frameTime: number): void => this._render(frameTime);
    private sceneCanvas: HTMLCanvasElement | undefined;
    private readonly resized = new Emitter<[width: number, height: number]>();
    private readonly lost = new Emitter();
    private readonly restored = new Emitter();
    /** Tells the new size of the window in CSS pixels. */
    readonly onResize = this.resized.on;
    /** Tells when the graphics context and all its objects are lost. */
    readonly afterContextLost = this.lost.on;
    /** Tells when graphics objects can be created again. No frame has been drawn yet. */
    readonly afterContextRestored = this.restored.on;

    get canvas(): HTMLCanvasElement {
        this.sceneCanvas ??= document.createElement('canvas');
        return this.sceneCanvas;
    }

    /** Creates the context in advance, because that takes the browser long. `init` then finds it. */
    preload(): void {
        this.fitCanvas();
        WebGL.getContext(this.canvas);
    }

    /** Creates the context and starts the loop. Later calls only reset the GL state. */
    init(attributes?: WebGLContextAttributes): void {
        if (this.gl) {
            this.resetState(this.gl);
            return;
        }
        const gl = this.findContext(attributes);
        this.gl = gl;
        GraphicsDevice.gl = gl;
        Client.addTextures = addTextures;
        this.placeCanvas();
        this.resetState(gl);
        PerfProbe.attach(gl);
        console.info(`Renderer using WebGL ${this.isWebGL2 ? 2 : 1} context`);
        this.listenToPage();
        this.render();
        this.resize();
    }

    show(): void {
        if (!this.canvas.parentNode) document.body.append(this.canvas);
    }

    remove(): void {
        this.canvas.remove();
    }

    getContext(): WebGL2RenderingContext | undefined {
        return this.gl;
    }

    resizeSoon(): void {
        TickTimers.clearTimeout(this.resizeTimeOut);
        // Timers run only while frames are drawn and the game's time goes on. At other times, the size changes at once.
        if (this.rendering && clock.pace > 0)
            this.resizeTimeOut = TickTimers.setTimeout(() => this.resize(), RESIZE_DELAY_MS);
        else this.resize();
    }

    resize(): void {
        const { gl } = this;
        // The context may be lost although the browser hasn't reported it yet. Then the restored one gets the new size.
        if (!gl || gl.isContextLost()) return;
        this.fitCanvas();
        MouseState.screen.width = this.width;
        MouseState.screen.height = this.height;
        try {
            gl.viewport(0, 0, gl.drawingBufferWidth, gl.drawingBufferHeight);
        } catch (error) {
            console.error('Viewport resize failed', error);
        }

        perspective(this.vFov, this.width / this.height, NEAR_PLANE, FAR_PLANE, Camera.projection);
        LoadingScreen.resize(this.width, this.height);
        PostProcess.recreateFbo(gl, gl.drawingBufferWidth, gl.drawingBufferHeight);
        queueMicrotask(() => this.resized.emit(this.width, this.height));
    }

    /** Adds a frame callback, and starts the loop if it isn't running and there is a context. */
    render(callback?: FrameCallback): void {
        if (callback) this.renderCallbacks.add(callback);
        if (this.rendering || this.contextLost || !this.gl) return;
        this.rendering = true;
        this.cancelFrame();
        this._lastFrameTime = 0;
        Cursor.setSceneDriven(true);
        this.requestFrame();
    }

    /** Removes one frame callback. Without an argument, removes all of them and stops the loop. */
    stop(callback?: FrameCallback): void {
        if (callback) {
            this.renderCallbacks.remove(callback);
            return;
        }
        this.renderCallbacks.clear();
        this.stopLoop();
        this.stopped.emit();
    }

    _render(frameTime?: number): void {
        this.updateId = 0;
        // A lost context can't draw, even if the browser hasn't reported the loss yet.
        if (!this.gl || this.gl.isContextLost()) return;
        const time = frameTime ?? clock.now();
        if (frameTime !== undefined) RefreshPacer.sample(frameTime);
        if (this._lastFrameTime === 0) {
            this._lastFrameTime = time;
            this.tick ||= clock.now();
        }
        this.updateFrameLimit();
        const isLost = this.isFrameDue(time) && !this.drawFrame(time, this.gl);
        // No frame is requested if a callback has stopped the loop, or has restarted it and so requested one already.
        if (!isLost && this.rendering && this.updateId === 0) this.requestFrame();
    }

    onContextLost(event: Event): void {
        // The browser restores the context only if the event's default action is prevented.
        event.preventDefault();
        this.contextLost = true;
        console.warn('[Renderer] WebGL Context Lost! Pausing rendering.');
        MemoryManager.forceClean(undefined, TEXTURE_FILES);
        // The callbacks stay, because a phone takes the context away whenever the player uses another app for a while.
        this.stopLoop();
        this.lost.emit();
        this.errorOverlay ??= createContextLostNotice();
        document.body.append(this.errorOverlay);
    }

    onContextRestored(): void {
        const { gl } = this;
        if (!gl) return;
        console.info('[Renderer] WebGL Context Restored! Re-initializing...');
        this.contextLost = false;
        this.errorOverlay?.remove();
        // Files that arrived while the context was lost have no textures, so they are dropped too.
        MemoryManager.forceClean(undefined, TEXTURE_FILES);
        this.resetState(gl);
        PostProcess.restartModules(gl);
        SpriteBatch.contextRestored();
        this.resize();
        this.render();
        this.restored.emit();
    }

    private findContext(attributes?: WebGLContextAttributes): WebGL2RenderingContext {
        const context = WebGL.getContext(this.canvas, attributes);
        if (!context.isContextLost()) return context;
        // The context that was created in advance may be lost, because a phone can take it away while another app is in
        // use. A new canvas gets a new context.
        this.sceneCanvas = undefined;
        return WebGL.getContext(this.canvas, attributes);
    }

    /** Gives the canvas the size of the window. */
    private fitCanvas(): void {
        this.width = window.innerWidth || document.body.clientWidth;
        this.height = window.innerHeight || document.body.clientHeight;
        const scale = (window.devicePixelRatio || 1) * (ConfigStore.get('quality', 100) / 100);
        const [width, height] = [Math.floor(this.width * scale), Math.floor(this.height * scale)];
        // Setting the size creates a new drawing buffer, even if the size is the same.
        if (this.canvas.width !== width) this.canvas.width = width;
        if (this.canvas.height !== height) this.canvas.height = height;
        this.canvas.style.width = `${this.width}px`;
        this.canvas.style.height = `${this.height}px`;
    }

    private placeCanvas(): void {
        document.body.classList.add('wo-viewport');
        this.canvas.classList.add('wo-scene');
        Object.assign(this.canvas.style, { position: 'absolute', left: '0', top: '0', zIndex: '0' });
    }

    private listenToPage(): void {
        const onResize = () => {
            // When a phone is turned, the size changes at once. A delay would leave a black area beside the scene.
            if (this.width > this.height !== window.innerWidth > window.innerHeight) this.resize();
            this.resizeSoon();
        };
        listen(this.canvas, 'webglcontextlost', (event) => this.onContextLost(event));
        listen(this.canvas, 'webglcontextrestored', () => this.onContextRestored());
        listen(window, 'resize', onResize);
        if (window.visualViewport) listen(window.visualViewport, 'resize', onResize);
        listen(window, 'contextmenu', (event) => event.preventDefault());
    }

    private resetState(gl: WebGL2RenderingContext): void {
        this.isWebGL2 = WebGL.isWebGL2(gl);
        gl.clearDepth(1);
        gl.enable(gl.DEPTH_TEST);
        gl.depthFunc(gl.LEQUAL);
        gl.enable(gl.BLEND);
        gl.blendFunc(gl.SRC_ALPHA, gl.ONE_MINUS_SRC_ALPHA);
    }

    private stopLoop(): void {
        this.rendering = false;
        this.cancelFrame();
        Cursor.setSceneDriven(false);
        if (PerfProbe.enabled) PerfProbe.stop();
    }

    private requestFrame(): void {
        this.updateId = requestAnimationFrame(this._renderBound);
    }

    private cancelFrame(): void {
        if (this.updateId !== 0) cancelAnimationFrame(this.updateId);
        this.updateId = 0;
    }

    private updateFrameLimit(): void {
        if (Session.Playing) {
            this.frameLimit = capFrameRate(GraphicsPreferences.fpslimit);
        } else if (this.frameLimit <= 0 || this.frameLimit > IDLE_FRAME_LIMIT) {
            this.frameLimit = IDLE_FRAME_LIMIT;
        }
    }

    /** Whether the frame limit allows a frame at this refresh. */
    private isFrameDue(time: number): boolean {
        const pacedTime = this.frameLimit > 0 ? RefreshPacer.next(time, this._lastFrameTime, this.frameLimit) : time;
        if (pacedTime < 0) return false;
        this._lastFrameTime = pacedTime;
        return true;
    }

    /** Draws a frame. Returns false if a callback failed because the context is lost. */
    private drawFrame(time: number, gl: WebGL2RenderingContext): boolean {
        try {
            if (PerfProbe.enabled) PerfProbe.frameStart(time);
            const now = clock.now();
            // The server may have told its clock since the last frame, which is long ago while a map loads.
            Session.serverTick += now - Math.max(this.tick, Session.ping.toldAt);
            this.tick = now;
            TickTimers.process(now);
            if (!this.renderCallbacks.run(now, gl, this.onCallbackError)) return false;
            Cursor.render(now);
            if (Session.Playing) LatencyProbe.frame();
            QualityGovernor.step(clock.frameTime(), this, ConfigStore, GraphicsPreferences.fpslimit, Session.Playing);
            if (PerfProbe.enabled) PerfProbe.frameEnd();
        } catch (error) {
            console.error('[Renderer] frame error', error);
        }
        return true;
    }

    /** Reports a callback's error. Returns whether the other callbacks may still run. */
    private readonly onCallbackError = (error: unknown): boolean => {
        console.error('[Renderer] render callback error', error);
        if (this.gl?.isContextLost()) return false;
        if (GraphicsPreferences.bloom) {
            console.warn('[Renderer] Disabling bloom due to render error (potential resource pressure)');
            GraphicsPreferences.bloom = false;
        }
        return true;
    };
}

export const Renderer = new SceneDriver();

Camera.onFieldOfView((vFov) => {
    Renderer.vFov = vFov;
    Renderer.resize();
});
