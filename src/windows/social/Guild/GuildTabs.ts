import { UNKNOWN_ACCESS } from '../../../player/company/guild';
import type { GUIComponent } from '../../../ui/window/GUIComponent';

/** `flag` asks the server for a tab's data; `accessBit` of the server's menu flags lets the player open it. */
const TABS = [
    { name: 'info', flag: 0, accessBit: 0 },
    { name: 'members', flag: 1, accessBit: 1 },
    { name: 'positions', flag: 2, accessBit: 2 },
    { name: 'skills', flag: 3, accessBit: 4 },
    { name: 'history', flag: 4, accessBit: 16 },
    { name: 'notice', flag: 6, accessBit: 128 },
] as const;

export type GuildTab = (typeof TABS)[number];

/** The guild window's strip of tabs, and which of them the player may open. */
export class GuildTabs {
    /** The open tab; undefined until the window is first shown. */
    active: GuildTab | undefined;
    accessFlags = UNKNOWN_ACCESS;
    private readonly owner: GUIComponent;
    private readonly onSelect: (tab: GuildTab) => void;

    constructor(owner: GUIComponent, onSelect: (tab: GuildTab) => void) {
        this.owner = owner;
        this.onSelect = onSelect;
    }

    attach(): void {
        for (const tab of TABS) {
            const button = this.getButton(tab);
            button.addEventListener('click', () => this.selectTab(tab));
            // A label may be cut at the width of its button, so the tooltip shows all of it.
            button.addEventListener('pointerenter', () => button.setAttribute('title', button.textContent));
        }
    }

    selectTab(tab: GuildTab = TABS[0]): void {
        if (tab === this.active || this.isDenied(tab)) return;
        this.active = tab;
        this.draw();
        this.onSelect(tab);
    }

    setAccess(flags: number): void {
        this.accessFlags = flags;
        if (this.active && this.isDenied(this.active)) this.selectTab();
        else this.draw();
    }

    reset(): void {
        this.active = undefined;
        this.setAccess(UNKNOWN_ACCESS);
    }

    private isDenied({ accessBit }: GuildTab): boolean {
        return (this.accessFlags & accessBit) !== accessBit;
    }

    private getButton({ name }: GuildTab): HTMLElement {
        return this.owner.query(`.tabs .${name}`);
    }

    private draw(): void {
        for (const tab of TABS) {
            const button = this.getButton(tab);
            const isDenied = this.isDenied(tab);
            button.classList.toggle('active', tab === this.active);
            button.classList.toggle('denied', isDenied);
            button.ariaDisabled = String(isDenied);
            button.tabIndex = isDenied ? -1 : 0;
            this.owner.query(`.content.${tab.name}`).hidden = tab !== this.active;
        }
    }
}
