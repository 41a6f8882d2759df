import backpack from 'lucide-static/icons/backpack.svg?raw';
import chart from 'lucide-static/icons/chart-column.svg?raw';
import more from 'lucide-static/icons/ellipsis.svg?raw';
import shield from 'lucide-static/icons/shield.svg?raw';
import sparkles from 'lucide-static/icons/sparkles.svg?raw';
import { listen } from '../../core/listen';
import equipmentStyles from '../../windows/items/Equipment/Equipment.phone.css?raw';
import navigationStyles from '../../windows/navigation/Navigation/Navigation.phone.css?raw';
import titleStyles from '../../windows/quests/TitleBrowser/TitleBrowser.phone.css?raw';
import skillStyles from '../../windows/skills/SkillList/SkillListV2.phone.css?raw';
import companionStyles from '../../windows/social/GuildCompanion/GuildCompanion.phone.css?raw';
import partyStyles from '../../windows/social/PartyFriends/PartyFriends.phone.css?raw';
import statusStyles from '../../windows/status/WinStats/WinStats.phone.css?raw';
import { addTouchStatus } from './addTouchStatus';
import { installReferenceLayer } from './installReferenceLayer';
import panelStyles from './panel.css?raw';
import { addElement, addStyle, whenRendered } from './windowRoots';

const GOLD = '#f0cd7a';

/** By the window's name. */
const PANELS = [
    { name: /^EquipmentV/, badge: backpack, isNavy: true, styles: equipmentStyles + titleStyles },
    { name: /^WinStats/, badge: chart, isNavy: true, styles: statusStyles },
    { name: /^PartyFriends/, badge: more, isNavy: true, styles: partyStyles },
    { name: /^Navigation$/, badge: more, isNavy: true, styles: navigationStyles },
    { name: /^GuildCompanion$/, badge: shield, isNavy: false, styles: companionStyles },
    { name: /^SkillListV2$/, badge: sparkles, isNavy: false, styles: skillStyles },
] as const;

/** By class; on the desktop these are pictures. */
const CONTROL_LABELS = {
    remove_equip: 'Unequip All',
    switch_equip: 'Switch equipment',
    show_equip: 'Show equipment',
    show_costume: 'Show costume',
    btn_create: 'Create Guild',
    btn_close: 'OK',
    btn_ok: 'OK',
    btn_cancel: 'Cancel',
};

const SLOT_LABELS = {
    head_top: 'Upper headgear',
    head_mid: 'Middle headgear',
    head_bottom: 'Lower headgear',
    armor: 'Armor',
    weapon: 'Weapon',
    shield: 'Shield',
    garment: 'Garment',
    shoes: 'Footgear',
    accessory1: 'Accessory',
    accessory2: 'Accessory',
    ammo: 'Ammo',
};

function addBadge(titleBar: Element, picture: string): void {
    const badge = Object.assign(document.createElement('span'), { className: 'hvl-reference-badge' });
    const src = `data:image/svg+xml,${encodeURIComponent(picture.replace('currentColor', GOLD))}`;
    Object.assign(addElement(badge, 'img'), { src, alt: '', draggable: false });
    titleBar.prepend(badge);
}

function addLabels(root: ShadowRoot): void {
    for (const [name, label] of Object.entries(CONTROL_LABELS)) {
        for (const control of root.querySelectorAll<HTMLElement>(`.${name}`)) {
            control.ariaLabel = control.title = label;
            if (!control.textContent.trim()) control.textContent = label;
        }
    }
    for (const [name, label] of Object.entries(SLOT_LABELS)) {
        const slots = `.content :is(.${name}, .costume_${name}, .shadow_${name})`;
        for (const slot of root.querySelectorAll<HTMLElement>(slots)) slot.dataset.slotLabel = label;
    }
}

/** The skill list has one small button that flips between tree and list; here each has its own. */
function addSkillModes(root: ShadowRoot): void {
    for (const [name, label] of Object.entries({ apply: 'Apply', reset: 'Reset allocation' })) {
        const button = root.querySelector(`.footer .${name}`);
        if (button) button.textContent = button.ariaLabel = label;
    }
    const toggle = root.querySelector<HTMLElement>('.titlebar .mini');
    if (!toggle) return;
    const modes = Object.assign(document.createElement('div'), { className: 'hvl-skill-modes' });
    modes.dataset.noDrag = '';
    for (const mode of ['Tree', 'List']) {
        listen(addElement(modes, 'button', mode), 'click', () => {
            const isTreeShown = Boolean(root.querySelector('.contentbig')?.getClientRects().length);
            if (isTreeShown !== (mode === 'Tree')) toggle.click();
        });
    }
    toggle.before(modes);
}

/** A panel has no fold button, so a window that remembers being folded could never be opened again. */
function keepUnfolded(host: Element): void {
    new MutationObserver(() => host.removeAttribute('data-folded')).observe(host, { attributeFilter: ['data-folded'] });
}

/** Makes a sheet that nearly fills the screen of the windows that a player works in; others stay as they are. */
export function restyleReferencePanel(root: ShadowRoot): void {
    const { host } = root;
    const panel = PANELS.find(({ name }) => name.test(host.id));
    if (!panel) return;
    host.toggleAttribute('data-hvl-reference-panel', true);
    host.toggleAttribute('data-hvl-navy-panel', panel.isNavy);
    installReferenceLayer();
    keepUnfolded(host);
    whenRendered(root, '.ui-component-root > *', () => {
        if (root.querySelector('[data-hvl-reference-style]')) return;
        addStyle(root, panelStyles + panel.styles).dataset.hvlReferenceStyle = '';
        const titleBar = root.querySelector('.titlebar');
        if (titleBar) addBadge(titleBar, panel.badge);
        addLabels(root);
        if (host.id === 'SkillListV2') addSkillModes(root);
        const stats = root.querySelector<HTMLElement>('.common_stats');
        if (stats && host.id.startsWith('WinStats')) addTouchStatus(stats);
    });
}
