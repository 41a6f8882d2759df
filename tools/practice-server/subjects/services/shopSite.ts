/*
 * Serves the shop's product list as JSON and draws an SVG gem as the icon of whichever item is
 * asked for.
 */
import { subject } from '../../Subject';
import { VIP_PASS } from './memberships';

const PRODUCTS = [
    { item_id: 4001, name: 'Thistleback Card (limited)', max_per_account: 3 },
    { item_id: VIP_PASS, name: 'VIP Pass, 30 days', max_per_account: 0 },
];

function drawIcon(request: Request): Response {
    // The last part of the path sets the colour: 4001 * 47 = 188047, which leaves hue 127. Text
    // that isn't a number gives NaN, which becomes 0.
    const hue = (Number(request.url.split('/').at(-1)) * 47) % 360 || 0;
    const gem = `<path d="M7 3h10l5 7-10 12L2 10z" fill="hsl(${hue} 60% 60%)" stroke="#fff"/>`;
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24">${gem}</svg>`;
    return new Response(svg, { headers: { 'content-type': 'image/svg+xml' } });
}

/** The addresses of the operator's web site that the item shop uses. */
export const shopSite = subject(() => ({
    paths: {
        '/mobile-catalog': () => Response.json({ products: PRODUCTS }),
        '/hearthvale-market/api/icon/': drawIcon,
    },
}));
