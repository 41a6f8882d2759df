// The app's own pictures of what flies, falls and rises, for effects whose files nobody has. Added light would take on
// the colour of the ground, so they cover it: a dark rim stands out from sand and snow, a light core from the night.
import { EFFECT_TEXTURES } from './textureStyles';

const SIDE_PX = 128;

const DEFINITIONS = `<defs>
    <filter id="soft" x="-50%" y="-50%" width="200%" height="200%"><feGaussianBlur stdDeviation="1.5"/></filter>
    <radialGradient id="light"><stop offset="0" stop-color="#fff"/><stop offset=".3" stop-color="#fff" stop-opacity=".6"/>
        <stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient>
    <linearGradient id="rise" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="#fff" stop-opacity="0"/>
        <stop offset=".5" stop-color="#fff" stop-opacity=".65"/><stop offset="1" stop-color="#fff"/></linearGradient>
    <linearGradient id="body" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="LIGHT"/>
        <stop offset="1" stop-color="DARK"/></linearGradient></defs>`;

/** Creates an SVG picture from shapes in a square of 64 units. */
const draw = (content: string, light = '#fff', dark = '#fff') =>
    `<svg xmlns="http://www.w3.org/2000/svg" width="${SIDE_PX}" height="${SIDE_PX}" viewBox="0 0 64 64">${DEFINITIONS.replace(
        'LIGHT',
        light,
    ).replace('DARK', dark)}${content}</svg>`;

/** A picture with colours of its own. */
const thing = (outline: string, [light, dark, rim]: readonly [light: string, dark: string, rim: string], more = '') =>
    draw(
        `<path d="${outline}" fill="${rim}" stroke="${rim}" stroke-width="5" stroke-linejoin="round" opacity=".7" filter="url(#soft)"/>
        <path d="${outline}" fill="url(#body)" fill-rule="evenodd"/>${more}`,
        light,
        dark,
    );

/** A picture for tinting: grey at the edge and white in the middle. A tint above 1 gives it a bright core. */
const blaze = (outline: string, core = outline) =>
    draw(`<path d="${outline}" stroke="#000" stroke-width="4" stroke-linejoin="round" opacity=".45" filter="url(#soft)"/>
        <path d="${outline}" fill="#707070" stroke="#707070" stroke-width="2" stroke-linejoin="round"/>
        <path d="${core}" fill="#fff" filter="url(#soft)"/>`);

/** Creates a picture of lines for tinting, in the same way. */
const strokes = (path: string, width: number) =>
    draw(`<g fill="none" stroke-linecap="round" stroke-linejoin="round">
        <path d="${path}" stroke="#000" stroke-width="${width + 4}" opacity=".45" filter="url(#soft)"/>
        <path d="${path}" stroke="#707070" stroke-width="${width}"/>
        <path d="${path}" stroke="#fff" stroke-width="${width / 2}"/></g>`);

const DROP = 'M32 5C40 20 49 30 49 42A17 17 0 0 1 15 42C15 30 24 20 32 5Z';
const STAR = 'M32 2C34 24 40 30 62 32C40 34 34 40 32 62C30 40 24 34 2 32C24 30 30 24 32 2Z';
const SHIELD = 'M32 5L55 12V31C55 46 45 55 32 60C19 55 9 46 9 31V12Z';
const NOTE = 'M22 12L55 4V42A9 8 0 1 1 46 35V20L31 24V50A9 8 0 1 1 22 43Z';
const shine = (x: number, y: number) => `<ellipse cx="${x}" cy="${y}" rx="4" ry="7" fill="#fff" opacity=".8"/>`;

const PICTURES = {
    glow: draw('<circle cx="32" cy="32" r="31" fill="url(#light)"/>'),
    puff: draw(
        [
            [32, 36, 25],
            [20, 28, 18],
            [44, 26, 19],
        ]
            .map(([x, y, radius]) => `<circle cx="${x}" cy="${y}" r="${radius}" fill="url(#light)"/>`)
            .join(''),
    ),

    // Elements, such as flames and drops.
    flame: thing(
        'M33 2C36 17 53 24 51 43A19 19 0 0 1 13 43C13 32 21 30 21 18C27 22 30 27 30 32C35 25 36 13 33 2Z',
        ['#ff4a0a', '#ff9a1e', '#5a0c00'],
        `<path d="M33 22C35 33 45 37 43 47A11 11 0 0 1 21 47C21 39 31 36 33 22Z" fill="#ffd23c"/>
        <path d="M32 39C34 44 37 46 36 50A5 5 0 0 1 27 50C27 46 31 45 32 39Z" fill="#fffbe0"/>`,
    ),
    shard: thing(
        'M32 2L45 24L32 62L19 24Z',
        ['#ffffff', '#6cc0ff', '#0a3a7a'],
        '<path d="M32 2V62L19 24Z" fill="#a8e0ff"/><path d="M19 24L32 30L45 24" fill="none" stroke="#fff" stroke-width="2"/>',
    ),
    drop: thing(DROP, ['#9ae4ff', '#1e6eff', '#062060'], shine(25, 41)),
    gust: draw(`<g fill="none" stroke-linecap="round">
        <path d="M6 26H38A9 9 0 1 0 30 14M10 38H50A8 8 0 1 1 43 50M4 50H26" stroke="#0a5a46" stroke-width="10" opacity=".55" filter="url(#soft)"/>
        <path d="M6 26H38A9 9 0 1 0 30 14M10 38H50A8 8 0 1 1 43 50M4 50H26" stroke="#d8ffe8" stroke-width="5"/></g>`),
    spark: thing('M39 2L13 36H29L21 62L53 26H36Z', ['#fffcd8', '#ffd000', '#6a3c00']),
    rock: thing(
        'M14 20L32 7L52 17L57 40L41 57L18 53L7 38Z',
        ['#d0a878', '#7c5634', '#2c1808'],
        '<path d="M14 20L32 7L35 26L19 35Z" fill="#f0d8b0"/><path d="M35 26L57 40L41 57Z" fill="#5c3c20" opacity=".6"/>',
    ),
    bubble: thing(
        'M32 10A22 22 0 1 1 32 54A22 22 0 1 1 32 10Z',
        ['#d07aff', '#6a1ec8', '#24003c'],
        `<circle cx="25" cy="24" r="6" fill="#fff" opacity=".85"/><circle cx="50" cy="12" r="6" fill="#b45aff" stroke="#f0d0ff" stroke-width="2"/>`,
    ),
    cross: thing('M26 3H38V19H54V31H38V61H26V31H10V19H26Z', ['#fffdf0', '#ffd24a', '#7a5000']),
    skull: thing(
        'M32 5C47 5 55 16 55 28C55 36 51 40 47 43V55H17V43C13 40 9 36 9 28C9 16 17 5 32 5ZM22 23A7 7 0 1 0 22 37A7 7 0 1 0 22 23ZM42 23A7 7 0 1 0 42 37A7 7 0 1 0 42 23ZM32 39L28 46H36Z',
        ['#f0e0ff', '#9a6ae0', '#1a0030'],
    ),
    wisp: thing(
        'M32 6C47 6 54 19 49 32C46 45 34 46 37 62C23 53 12 40 14 25C16 13 23 6 32 6Z',
        ['#ffffff', '#a07aff', '#280a6a'],
        '<circle cx="26" cy="25" r="4" fill="#280a6a"/><circle cx="39" cy="25" r="4" fill="#280a6a"/>',
    ),
    leaf: thing(
        'M9 55C6 26 24 9 56 8C56 40 38 58 13 51Z',
        ['#d0ff7a', '#34a824', '#08380a'],
        '<path d="M11 54L43 21M22 43L22 30M31 34L42 36" stroke="#187010" stroke-width="3" fill="none"/>',
    ),
    blood: thing(DROP, ['#ff6a6a', '#b80818', '#380006'], shine(25, 41)),
    heart: thing('M32 59C5 40 3 22 12 13C20 5 30 12 32 20C34 12 44 5 52 13C61 22 59 40 32 59Z', [
        '#ffc0e4',
        '#ff4a98',
        '#60062e',
    ]),
    star: thing(STAR, ['#ffffff', '#ffe48a', '#5a3c00']),
    tune: thing(NOTE, ['#f4d8ff', '#b45aff', '#2a0050']),
    coin: thing(
        'M32 8A24 24 0 1 1 32 56A24 24 0 1 1 32 8Z',
        ['#fff0a0', '#f0a818', '#5a3000'],
        '<circle cx="32" cy="32" r="17" fill="none" stroke="#b87010" stroke-width="3"/><path d="M32 22V42" stroke="#b87010" stroke-width="6"/>',
    ),
    bottle: thing(
        'M25 4H39V16L52 42Q56 60 42 60H22Q8 60 12 42L25 16Z',
        ['#e8f4ff', '#a8c8e0', '#102840'],
        '<path d="M18 38H46L49 46Q50 56 41 56H23Q14 56 15 46Z" fill="#ff4a5a"/><path d="M24 8H40" stroke="#a86a30" stroke-width="7"/>',
    ),
    bomb: thing(
        'M30 20A20 20 0 1 1 29.9 20Z',
        ['#8a94a4', '#181c26', '#000000'],
        `${shine(21, 33)}<path d="M32 20Q34 9 44 10" stroke="#c89050" stroke-width="4" fill="none"/>
        <path d="M48 1L51 8L59 10L51 13L48 20L45 13L38 10L45 8Z" fill="#ffb020" stroke="#ff4a0a" stroke-width="2"/>`,
    ),
    card: thing(
        'M16 5H48V59H16Z',
        ['#fffdf0', '#e8d8a8', '#3c2a00'],
        '<path d="M32 15L43 32L32 49L21 32Z" fill="#c82a4a"/>',
    ),
    gear: thing(
        'M27 3H37L39 12L46 15L54 10L60 18L54 25L55 32L62 37L58 47L49 46L44 51L45 60L35 62L31 54L24 53L17 59L9 53L13 44L10 38L2 35L4 25L13 24L17 18L14 9L23 5ZM32 23A9 9 0 1 0 32 41A9 9 0 1 0 32 23Z',
        ['#e8ecf0', '#8a98a8', '#1a2430'],
    ),

    // Blows and missiles.
    slash: blaze('M2 58C4 22 30 1 63 5C40 13 20 30 2 58Z', 'M8 45C13 22 32 8 54 7C36 14 20 27 8 45Z'),
    claws: blaze(
        'M10 58C6 38 12 16 24 4C20 22 18 40 10 58ZM28 62C24 40 30 16 42 3C38 24 36 44 28 62ZM46 60C42 42 48 22 59 10C56 28 54 44 46 60Z',
    ),
    streak: blaze('M32 1L39 24L32 63L25 24Z', 'M32 5L35 24L32 50L29 24Z'),
    ray: blaze('M24 6Q32 0 40 6V58Q32 64 24 58Z', 'M29 5H35V59H29Z'),
    arrow: thing(
        'M32 1L44 20H35V46L43 52V63L32 55L21 63V52L29 46V20H20Z',
        ['#ffffff', '#c8b08a', '#201000'],
        '<path d="M32 1L44 20H20Z" fill="#eef4fa"/><path d="M29 46L21 52V63L32 55L43 63V52L35 46Z" fill="#e8443a"/>',
    ),
    axe: thing(
        'M29 4H35V12C48 4 58 10 60 24C50 36 42 32 35 27V62H29V27C22 32 14 36 4 24C6 10 16 4 29 12Z',
        ['#ffffff', '#8a9cb0', '#101820'],
        '<path d="M29 4H35V62H29Z" fill="#a06a38"/>',
    ),
    blade: thing(
        'M32 1L39 12V40H47V46H36V61H28V46H17V40H25V12Z',
        ['#ffffff', '#9ab0c8', '#101828'],
        '<path d="M17 40H47V46H17Z" fill="#d8a030"/><path d="M28 46H36V61H28Z" fill="#7a4620"/>',
    ),
    shuriken: thing('M32 2L38 25L62 32L38 38L32 62L26 38L2 32L26 25ZM32 27A5 5 0 1 0 32 37A5 5 0 1 0 32 27Z', [
        '#f4f8ff',
        '#7888a0',
        '#080c14',
    ]),
    buckler: thing(
        'M32 4A28 28 0 1 1 32 60A28 28 0 1 1 32 4Z',
        ['#e8f0ff', '#6a8ac8', '#0c1a3a'],
        '<circle cx="32" cy="32" r="20" fill="none" stroke="#ffe48a" stroke-width="4"/><circle cx="32" cy="32" r="7" fill="#ffe48a"/>',
    ),
    impact: blaze(
        'M32 2L37 21L53 8L44 26L62 32L44 38L53 56L37 43L32 62L27 43L11 56L20 38L2 32L20 26L11 8L27 21Z',
        'M32 13L36 26L45 19L39 29L51 32L39 35L45 45L36 38L32 51L28 38L19 45L25 35L13 32L25 29L19 19L28 26Z',
    ),
    shock: strokes('M32 4A28 28 0 1 1 31.9 4', 3),
    lightning: strokes('M36 0L27 14L37 20L24 37L34 43L30 63M37 20L48 29M24 37L12 47', 2),

    // Pictures for bands: their left and right edges fit together.
    veil: draw('<rect width="64" height="64" fill="url(#rise)"/>'),
    wave: draw(
        `<path d="M0 64V30Q8 6 16 30T32 30T48 30T64 30V64Z" fill="url(#rise)"/><rect y="52" width="64" height="12" fill="#fff" opacity=".8"/>`,
    ),

    // Signs that tell what a skill does.
    chevron: blaze('M5 43L32 15L59 43L50 52L32 34L14 52Z', 'M12 43L32 22L52 43L49 46L32 29L15 46Z'),
    plus: blaze('M23 7H41V23H57V41H41V57H23V41H7V23H23Z', 'M28 13H36V28H51V36H36V51H28V36H13V28H28Z'),
    shield: draw(`<path d="${SHIELD}" fill="#fff" fill-opacity=".35" stroke="#000" stroke-opacity=".45" stroke-width="8"/>
        <path d="${SHIELD}" fill="none" stroke="#b0b0b0" stroke-width="5"/>
        <path d="M32 14V50M18 27H46" stroke="#fff" stroke-width="5"/>`),
    halo: strokes('M32 14A26 18 0 1 1 31.9 14', 6),
    note: blaze(
        NOTE,
        'M26 15L51 9V15L26 21ZM15 50A5 4 0 1 0 25 50A5 4 0 1 0 15 50ZM40 42A5 4 0 1 0 50 42A5 4 0 1 0 40 42Z',
    ),
    wings: thing(
        'M32 42C28 17 14 8 1 7C3 16 8 20 8 20C6 25 10 30 14 32C14 39 24 48 32 48C40 48 50 39 50 32C54 30 58 25 56 20C56 20 61 16 63 7C50 8 36 17 32 42Z',
        ['#ffffff', '#d8e8ff', '#3a5080'],
    ),
    crown: thing(
        'M6 16L19 31L32 8L45 31L58 16L53 54H11Z',
        ['#fff4b0', '#f0a010', '#5a2c00'],
        '<path d="M11 46H53" stroke="#b86a00" stroke-width="4"/><circle cx="32" cy="38" r="5" fill="#e8304a"/>',
    ),
    doze: thing('M8 30H32V36L18 52H32V60H8V53L22 38H8ZM36 6H58V12L46 26H58V33H36V27L48 13H36Z', [
        '#ffffff',
        '#8ab0ff',
        '#0a1a5a',
    ]),
    cage: strokes('M12 14L52 50M52 14L12 50M32 5V59M6 32H58M32 12L46 18L52 32L46 46L32 52L18 46L12 32L18 18Z', 3),
    meal: thing(
        'M8 34H56Q54 56 32 56Q10 56 8 34Z',
        ['#ffe0b0', '#e07a2a', '#4a1a00'],
        '<path d="M22 28Q16 20 22 12M33 28Q27 18 33 8M44 28Q38 20 44 12" stroke="#fff" stroke-width="4" fill="none" stroke-linecap="round"/>',
    ),
    hammer: thing(
        'M10 8H48L58 18V30H36V61H27V30H10Z',
        ['#f0f4f8', '#8090a0', '#141c24'],
        '<path d="M27 30H36V61H27Z" fill="#a06a38"/>',
    ),

    // Pictures that lie on the ground.
    snare: thing(
        'M32 4A28 28 0 1 1 31.9 4ZM32 14A18 18 0 1 0 32.1 14Z',
        ['#f4f6f8', '#8894a0', '#101418'],
        '<path d="M14 20L26 26M10 36L23 36M18 50L27 41M50 20L38 26M54 36L41 36M46 50L37 41M32 10V22M32 54V43" stroke="#fff" stroke-width="5" stroke-linecap="round"/>',
    ),
    tile: draw(`<rect x="2" y="2" width="60" height="60" rx="7" fill="#fff" fill-opacity=".42" stroke="#000" stroke-opacity=".4" stroke-width="4"/>
        <rect x="5" y="5" width="54" height="54" rx="5" fill="none" stroke="#fff" stroke-width="3.5"/>`),
    circle: draw(`<g fill="none" stroke="#fff"><circle cx="32" cy="32" r="29" stroke-width="2.5"/>
        <circle cx="32" cy="32" r="24" stroke-width="1.2"/><path d="M32 8L53 44H11ZM32 56L11 20H53Z" stroke-width="1.8"/>
        <circle cx="32" cy="32" r="9" stroke-width="1.6"/></g>`),
    cracks: strokes(
        'M32 32L14 18L4 20M32 32L40 12L36 3M32 32L54 26L62 32M32 32L46 50L44 61M32 32L18 46L16 60M32 32L10 36',
        2,
    ),
} as const;

export type OwnPicture = keyof typeof PICTURES;

/** The name by which a part uses one of these pictures, in place of a file in the effect folder. */
export const nameOwnPicture = (picture: OwnPicture): string => `own/${picture}`;

/** The address of each picture, by the path that the store is asked for. */
export const ownPictures: ReadonlyMap<string, string> = new Map(
    Object.entries(PICTURES).map(([name, svg]) => [
        `${EFFECT_TEXTURES}${nameOwnPicture(name as OwnPicture)}.tga`,
        `data:image/svg+xml,${encodeURIComponent(svg)}`,
    ]),
);
