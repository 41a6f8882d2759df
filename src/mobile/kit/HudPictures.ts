import clan from 'lucide-static/icons/flag.svg?raw';
import unstuck from 'lucide-static/icons/locate-fixed.svg?raw';
import shop from 'lucide-static/icons/store.svg?raw';
import stamina from 'lucide-static/icons/zap.svg?raw';
import { HudLineIcons } from './HudLineIcons';

const INK = '#fff6dc';

const toSvgAddress = (svg: string): string => `data:image/svg+xml,${encodeURIComponent(svg)}`;

/** Turns one of the app's own SVG files into a value for a style sheet. */
export const toCssPicture = (svg: string): string => `url("${toSvgAddress(svg)}")`;

export const wrapSvg = (side: number, content: string): string =>
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${side} ${side}">${content}</svg>`;

/** Draws a line drawing on a coloured disc, 36 units wide. */
export const drawMedallion = (drawing: string, color: string): string =>
    `<circle cx="18" cy="18" r="17" fill="${color}" stroke="#e3c475" stroke-width="1.6"/>
    <path d="M3 15A15.3 15.3 0 0 1 33 15Q18 21 3 15" fill="#fff" opacity=".18"/>
    <g transform="translate(7.8 7.8) scale(.85)" color="${INK}">${drawing}</g>`;

/** The coloured pictures of the HUD's buttons: a drawing and the colour of its disc. */
const HudPictures: Readonly<Record<string, readonly [drawing: string, color: string]>> = {
    shop: [shop, '#b5485f'],
    guild: [HudLineIcons.guild, '#4a5fb0'],
    clan: [clan, '#5f6f8a'],
    gift: [HudLineIcons.gift, '#c2453a'],
    skill: [HudLineIcons.skill, '#7a4fc0'],
    bag: [HudLineIcons.bag, '#9a642e'],
    semi: [HudLineIcons.sword, '#a8402f'],
    power: [HudLineIcons.power, '#c27a1c'],
    stamina: [stamina, '#2e8f5a'],
    vip: [HudLineIcons.star, '#b88a1e'],
    pass: [HudLineIcons.pass, '#a9791d'],
    eye: [HudLineIcons.eye, '#4d6a86'],
    potion: [HudLineIcons.potion, '#c0476d'],
    support: [HudLineIcons.support, '#238a86'],
    mount: [HudLineIcons.mount, '#6f7f34'],
    connect: [HudLineIcons.mic, '#2f7fb5'],
    unstuck: [unstuck, '#33598f'],
};

/** The address of a picture by its name. Undefined when there is none. */
export function findHudPicture(key: string): string | undefined {
    if (!Object.hasOwn(HudPictures, key)) return undefined;
    return toSvgAddress(wrapSvg(36, drawMedallion(...HudPictures[key])));
}
