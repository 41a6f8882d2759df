import { after } from '../../../core/after';
import type { ItemLocks } from '../../../player/belongings/bag';
import { TAB } from '../../../player/belongings/itemRules';
import { showPicture } from '../../../ui/kit/showPicture';
import type { GUIComponent } from '../../../ui/window/GUIComponent';

const MESSAGE_MS = 3000;

/** The inventory's stored settings that its footer shows. */
export interface LockRecord extends ItemLocks {
    tab: number;
}

/** The drop lock, the compare switch and the deal lock of a built inventory. */
export class InventoryLocks {
    private readonly owner: GUIComponent;
    private readonly record: LockRecord;
    private stopMessageTimer: (() => void) | undefined;

    constructor(owner: GUIComponent, record: LockRecord) {
        this.owner = owner;
        this.record = record;
        this.wireSwitch('itemlock', 'item_drop_lock');
        this.wireSwitch('itemcomp', 'item_compare');
        for (const button of owner.queryAll('.deal_lock')) button.addEventListener('click', () => this.flipDealLock());
        owner.query('.lockoverlayclose').addEventListener('click', () => this.showMessage(false));
        this.showButtons();
    }

    /** Updates the footer after a change of the tab. */
    refresh(): void {
        this.showButtons();
        this.owner.query('.lockoverlay').hidden = !(this.record.tab === TAB.FAV && this.record.npcsalelock);
        this.showMessage(false);
    }

    private wireSwitch(field: 'itemlock' | 'itemcomp', name: string): void {
        const button = this.owner.query(`.${name}`);
        const show = () => showPicture(button, `inventory/${name}_${this.record[field] ? 'on' : 'off'}.bmp`);
        button.addEventListener('click', () => {
            this.record[field] = !this.record[field];
            show();
        });
        show();
    }

    private showButtons(): void {
        const { tab, npcsalelock } = this.record;
        this.owner.query('.deallock_on').hidden = tab !== TAB.FAV || !npcsalelock;
        this.owner.query('.deallock_off').hidden = tab !== TAB.FAV || Boolean(npcsalelock);
        this.owner.query('.sort').hidden = tab === TAB.FAV;
    }

    private flipDealLock(): void {
        this.record.npcsalelock = !this.record.npcsalelock;
        this.refresh();
        this.showMessage(this.record.npcsalelock);
    }

    private showMessage(isShown: boolean): void {
        this.stopMessageTimer?.();
        this.owner.query('.lockoverlaymsg').hidden = !isShown;
        if (isShown) this.stopMessageTimer = after(MESSAGE_MS, () => this.showMessage(false));
    }
}
