import background from './background.svg?url';

const FRAME_MS = 1000 / 60;
const MAX_RADIUS = 10;
const MAX_DX = 5;
const MAX_DY = 2;
const LONGEST_LIFE = 200;

/** A small light that drifts, fades and comes back. */
function createParticle({ width, height }: HTMLCanvasElement) {
    const { random } = Math;
    const r = 1 + (MAX_RADIUS - 1) * random();
    const life = (LONGEST_LIFE * r) / MAX_RADIUS;
    return {
        x: random() * width,
        y: random() * height,
        r,
        /** The red part of its colour, which changes by `dc`. */
        c: Math.floor(255 * random()),
        dc: random() < 0.5 ? 1 : -1,
        dx: (random() * 2 - 1) * MAX_DX,
        dy: (random() * 2 - 1) * MAX_DY,
        life,
        /** The light's age, which moves between 0 and `life` in steps of `t`. */
        ratio: random() * life,
        t: 1 + random(),
        stop: 0.4 + 0.2 * random(),
    };
}

type Particle = ReturnType<typeof createParticle>;

function update(p: Particle, elapsedMs: number, canvas: HTMLCanvasElement): void {
    const step = (elapsedMs / 60) * 2;
    p.x += Math.cos((p.ratio / p.life) * p.dx * 2) * step;
    p.y += Math.sin((p.ratio / p.life) * p.dy * 2) * step;
    p.c += p.dc * step;
    p.ratio += p.t * step;
    // After a long frame, the age stays out of range for several steps. Reversing `t` in each of them would keep it
    // there.
    if (p.ratio <= 0) p.t = Math.abs(p.t);
    if (p.ratio >= p.life) p.t = -Math.abs(p.t);
    const isOutside = p.x - p.r > canvas.width || p.x + p.r < 0 || p.y - p.r > canvas.height || p.y + p.r < 0;
    if (isOutside) Object.assign(p, createParticle(canvas));
    if (p.c >= 255) p.dc = -1;
    if (p.c <= 0) p.dc = 1;
}

function draw({ x, y, r, c, ratio, life, stop }: Particle, context: CanvasRenderingContext2D): void {
    const alpha = Math.floor((1 - ratio / life) * 100) * 0.01;
    const gradient = context.createRadialGradient(x, y, 0, x, y, Math.max(r * alpha, 0.5));
    gradient.addColorStop(0, `rgba(255, 255, 255, ${alpha})`);
    gradient.addColorStop(stop, `rgba(${c}, 100, 255, ${alpha * 0.6})`);
    gradient.addColorStop(1, `rgba(${c}, 100, 255, 0)`);
    context.fillStyle = gradient;
    context.beginPath();
    context.arc(x, y, r, 0, Math.PI * 2);
    context.fill();
}

let frameRequest = 0;

/** The intro screen's background: a picture with small moving lights. */
export const IntroParticles = {
    /** Starts the background. Calls `onReady` when the picture has loaded or failed. */
    init(count: number, canvas: HTMLCanvasElement, onReady: () => void): void {
        IntroParticles.stop();
        const context = canvas.getContext('2d')!;
        const picture = Object.assign(new Image(), { onload: onReady, onerror: onReady, src: background });
        const particles = Array.from({ length: count }, () => createParticle(canvas));
        let lastTime = performance.now() - FRAME_MS;
        const frame = () => {
            frameRequest = requestAnimationFrame(frame);
            const elapsedMs = performance.now() - lastTime;
            if (elapsedMs < FRAME_MS) return;
            lastTime += elapsedMs;
            context.clearRect(0, 0, canvas.width, canvas.height);
            context.globalCompositeOperation = 'source-over';
            if (picture.naturalWidth > 0) context.drawImage(picture, 0, 0);
            context.globalCompositeOperation = 'lighter';
            for (const particle of particles) {
                update(particle, elapsedMs, canvas);
                draw(particle, context);
            }
        };
        frame();
    },

    stop(): void {
        cancelAnimationFrame(frameRequest);
    },
};
