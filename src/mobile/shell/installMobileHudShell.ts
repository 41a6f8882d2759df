import { listen } from '../../core/listen';
import { createElement } from '../../ui/kit/createElement';
import { MiniMapV2 } from '../../windows/navigation/MiniMap/MiniMap';
import { BasicInfo, BasicInfoV4, BasicInfoV5 } from '../../windows/status/BasicInfo/BasicInfo';
import { StatusIcons } from '../../windows/status/StatusIcons/StatusIcons';
import statusIconStyles from '../../windows/status/StatusIcons/StatusIcons.phone.css?raw';
import { installSocialButtons, type SocialOptions } from '../chat/installSocialButtons';
import { installSheet } from '../kit/installSheet';
import { setAttribute, setHidden, setStyle, setText } from '../kit/writeChanges';
import { createBottomExperienceBar, type ExperienceBar } from './createBottomExperienceBar';
import { installStatusCard, type StatusWindow } from './installStatusCard';
import pageStyles from './page.css?raw';

const BUFF_GAP_PX = 6;
const BUFF_INDENT_PX = 16;

/** The layouts of the status window that become the card. */
export const listCardLayouts = (): readonly StatusWindow[] => [BasicInfoV4, BasicInfoV5];

/** Place and size of the status card, or of a status window that isn't made a card. Undefined while there is none. */
export function statusCardRect(): DOMRect | undefined {
    const status = BasicInfo.getUI();
    return (status?.getRoot()?.querySelector('.wo-status') ?? status?._host)?.getBoundingClientRect();
}

function placeBuffBarUnderStatus(): void {
    const buffs = StatusIcons._host;
    const card = statusCardRect();
    const parts = BasicInfo.getUI()?.queryAll('.wo-status-main, .wo-portrait, #btn_open') ?? [];
    if (!buffs || !card?.width) return;
    const bottom = Math.max(card.top, ...parts.map((part) => part.getBoundingClientRect().bottom));
    setStyle(buffs, '--buff-top', `${Math.ceil(bottom + BUFF_GAP_PX)}px`);
    setStyle(buffs, '--buff-left', `${Math.round(card.left + BUFF_INDENT_PX)}px`);
    setStyle(buffs, '--buff-width', `${Math.round(Math.max(0, card.width - BUFF_INDENT_PX))}px`);
}

function installStatusCards(): void {
    let bar: ExperienceBar | undefined;
    // The observer also notices when a status window is hidden or leaves the page, since it then has no size.
    const watch = new ResizeObserver(() => {
        const isShown = listCardLayouts().some(({ _host }) => _host?.offsetWidth);
        placeBuffBarUnderStatus();
        if (bar) setHidden(bar.element, !isShown);
    });
    for (const status of listCardLayouts()) {
        status.onBuilt(() => {
            bar ??= createBottomExperienceBar();
            installStatusCard(status, bar);
            if (status._host) watch.observe(status._host);
        });
    }
}

function installBuffBar(): void {
    StatusIcons.onBuilt(() => {
        const root = StatusIcons.getRoot();
        if (root) installSheet(root, 'mobile-status-icons', statusIconStyles);
    });
    StatusIcons.onShown(() => {
        placeBuffBarUnderStatus();
        StatusIcons.whileShown.add(listen(window, 'resize', placeBuffBarUnderStatus));
    });
}

function installMiniMapTitle(getMapName: () => string): void {
    const title = createElement('div', { className: 'wo-map-title' });
    MiniMapV2.onBuilt(() => MiniMapV2.query('#MiniMapV2').prepend(title));
    // The mini map is shown again on every map, so its title is updated here.
    MiniMapV2.onShown(() => {
        const name = getMapName() || 'Map';
        setText(title, name);
        setAttribute(title, 'title', name);
    });
}

/** Changes the status window, the status icons, the mini map and the chat for the phone, each when it is built. */
export function installMobileHudShell(getMapName: () => string, options: SocialOptions): void {
    if (!installSheet(document, 'hvl-shell-style', pageStyles)) return;
    installSocialButtons(options);
    installStatusCards();
    installMiniMapTitle(getMapName);
    installBuffBar();
}
