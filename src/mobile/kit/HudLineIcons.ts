import bag from 'lucide-static/icons/backpack.svg?raw';
import pass from 'lucide-static/icons/book-marked.svg?raw';
import guide from 'lucide-static/icons/book-open.svg?raw';
import camera from 'lucide-static/icons/camera.svg?raw';
import left from 'lucide-static/icons/chevron-left.svg?raw';
import support from 'lucide-static/icons/clipboard-plus.svg?raw';
import target from 'lucide-static/icons/crosshair.svg?raw';
import power from 'lucide-static/icons/crown.svg?raw';
import card from 'lucide-static/icons/diamond.svg?raw';
import drop from 'lucide-static/icons/download.svg?raw';
import eye from 'lucide-static/icons/eye.svg?raw';
import potion from 'lucide-static/icons/flask-conical.svg?raw';
import gift from 'lucide-static/icons/gift.svg?raw';
import loot from 'lucide-static/icons/hand-grab.svg?raw';
import menu from 'lucide-static/icons/menu.svg?raw';
import mic from 'lucide-static/icons/mic.svg?raw';
import pet from 'lucide-static/icons/paw-print.svg?raw';
import mount from 'lucide-static/icons/rabbit.svg?raw';
import search from 'lucide-static/icons/search.svg?raw';
import settings from 'lucide-static/icons/settings.svg?raw';
import guild from 'lucide-static/icons/shield.svg?raw';
import semi from 'lucide-static/icons/shield-half.svg?raw';
import shirt from 'lucide-static/icons/shirt.svg?raw';
import skill from 'lucide-static/icons/sparkle.svg?raw';
import star from 'lucide-static/icons/star.svg?raw';
import attack from 'lucide-static/icons/sword.svg?raw';
import sword from 'lucide-static/icons/swords.svg?raw';
import party from 'lucide-static/icons/users.svg?raw';
import { setLabel } from './writeChanges';

/** Line drawings by name, each on a grid of 24 by 24. */
export const HudLineIcons: Readonly<Record<string, string>> = {
    potion,
    menu,
    left,
    gift,
    support,
    sword,
    semi,
    bag,
    skill,
    eye,
    party,
    mic,
    power,
    mount,
    pet,
    guide,
    card,
    guild,
    shirt,
    star,
    settings,
    target,
    camera,
    loot,
    attack,
    drop,
    search,
    pass,
};

const findDrawing = (key: string) => (Object.hasOwn(HudLineIcons, key) ? HudLineIcons[key] : star);

/** Creates an element from one of the app's own SVG files. */
export function createDrawing(source: string, className = 'hvl-ico'): SVGSVGElement {
    const template = document.createElement('template');
    template.innerHTML = source;
    const drawing = template.content.querySelector('svg');
    if (!drawing) throw new Error('createDrawing() - The file holds no drawing');
    drawing.setAttribute('class', className);
    drawing.setAttribute('aria-hidden', 'true');
    return drawing;
}

/** Creates a line drawing in the current text colour. An unknown name gives the star. */
export function createLineIcon(key: string): SVGSVGElement {
    const icon = createDrawing(findDrawing(key));
    icon.setAttribute('stroke-width', '1.7');
    return icon;
}

/**
 * The address of a line drawing for an `img` or a background. These don't know the text colour, so it is given here.
 */
export const getLineIconAddress = (key: string, color = '#f5dfa3'): string =>
    `data:image/svg+xml,${encodeURIComponent(findDrawing(key).replaceAll('currentColor', color))}`;

/** Replaces a button's content by a line drawing. A slash through the drawing says "off". */
export function setIconButton(element: Element, key: string, label: string, isSlashed = false): void {
    const icon = createLineIcon(key);
    icon.setAttribute('stroke-width', '1.8');
    if (isSlashed)
        icon.appendChild(document.createElementNS(icon.namespaceURI, 'path')).setAttribute('d', 'M3 3 21 21');
    element.replaceChildren(icon);
    setLabel(element, label);
}
