// Parts that the windows of pet and homunculus share: the name that can be changed, and the box for automatic feeding.

import { KeyState } from '../../core/input/KeyState';
import { consumeKey } from '../../ui/kit/keys';
import { TickBox } from '../../ui/kit/TickBox';
import type { GUIComponent } from '../../ui/window/GUIComponent';

/** A window's name field: `input.name` with its button `.rename`. */
export class NameField {
    private readonly field: HTMLInputElement;
    private readonly button: HTMLElement;
    private readonly onRename: (name: string) => void;
    private name = '';

    constructor(owner: GUIComponent, onRename: (name: string) => void) {
        this.field = owner.query('input.name');
        this.button = owner.query('.rename');
        this.onRename = onRename;
        this.button.addEventListener('click', () => {
            if (this.rename()) return;
            this.field.focus();
            this.field.select();
        });
        owner.onHidden(() => this.putBack());
    }

    /** Shows a name, unless the player is typing one. */
    show(name: string): void {
        this.name = name;
        if (this.field.readOnly || KeyState.getDeepActiveElement() !== this.field) this.field.value = name;
    }

    allowRenaming(isAllowed: boolean): void {
        this.field.readOnly = !isAllowed;
        this.button.hidden = !isAllowed;
    }

    /** Handles a key while a field of the window has the focus. Such a key runs no shortcut. */
    onKeyDown(event: KeyboardEvent): boolean {
        const focused = KeyState.getDeepActiveElement();
        if (event.keyCode === KeyState.ESCAPE) {
            this.putBack();
            if (focused instanceof HTMLElement) focused.blur();
            return consumeKey(event);
        }
        if (event.keyCode === KeyState.ENTER && focused === this.field) {
            this.rename();
            return consumeKey(event);
        }
        event.stopImmediatePropagation();
        return true;
    }

    /** Asks for the typed name, if it is a new one: many a companion can be renamed only once. */
    private rename(): boolean {
        const { field } = this;
        field.blur();
        if (field.readOnly) return false;
        const isNew = !['', this.name.trim()].includes(field.value.trim());
        if (isNew) this.onRename(field.value);
        else this.putBack();
        return isNew;
    }

    /** Shows the known name again. A later press on the button must not ask for one that the player has given up. */
    private putBack(): void {
        this.field.value = this.name;
    }
}

export const FEEDING_ROW =
    '<div class="row feeding"><span class="box"></span><ui-text msg="2577">Auto Feeding</ui-text></div>';

export function createFeedingBox(owner: GUIComponent, onPress: () => void): TickBox {
    return new TickBox(owner.query('.feeding .box'), { label: owner.query('.feeding'), onChange: onPress });
}
