import { isEscape, takeEscape } from '../../../ui/kit/keys';
import { UIManager } from '../../../ui/window/UIManager';
import { ChoiceWindow, describeItemId } from './ChoiceWindow';

class MakeArrowSelectionWindow extends ChoiceWindow {
    override onKeyDown(event: KeyboardEvent): boolean {
        if (!isEscape(event)) return true;
        this.hide();
        return takeEscape(event);
    }

    /** Fills the list. Each `index` is an item id. */
    setList(entries: readonly { readonly index: number }[]): void {
        const choices = entries.map(({ index }) => describeItemId(index));
        this.showChoices(choices, choices[0]?.key);
    }
}

/** Asks what arrows are to be made from. */
export const MakeArrowSelection = UIManager.addComponent(new MakeArrowSelectionWindow('MakeArrowSelection'));
