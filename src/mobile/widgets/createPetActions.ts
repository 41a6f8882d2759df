import { keepFromMap } from '../../controls/touch/keepFromMap';
import { pet } from '../../player/company/companions';
import { createButton, createElement } from '../../ui/kit/createElement';
import { petRequests } from '../../windows/companions/companionRequests';
import { createDialogButton, createHudButton } from '../hud/createHudButton';
import { Hud } from '../hud/Hud';
import { setAttribute, setHidden, setLabel } from '../kit/writeChanges';

/**
 * Opens a dialog with actions for the active pet. A button does nothing if that pet has been replaced or has gone.
 * `inForce` is the label of the choice that already applies.
 */
function openChoice(
    title: string,
    icon: string,
    choices: Readonly<Record<string, () => void>>,
    inForce?: string,
): HTMLElement {
    const { unitId: petId } = pet;
    const text = petId ? 'Choose an option for your active pet.' : 'No pet is currently active. Hatch a pet egg first.';
    const panel = Hud.openDialog(title, text);
    for (const [label, action] of Object.entries(choices)) {
        const button = createDialogButton(label, icon, () => {
            if (pet.unitId !== petId) return;
            action();
            Hud.closeDialog();
        });
        button.disabled = !petId;
        if (inForce) setAttribute(button, 'aria-pressed', label === inForce);
        panel.append(button);
    }
    return panel;
}

function openAutoFeed(): void {
    const choices = {
        'Enable Auto Feed': () => petRequests.setFeedsItself(true),
        'Disable Auto Feed': () => petRequests.setFeedsItself(false),
    };
    openChoice('Pet Auto Feed', 'potion', choices, pet.feedsItself ? 'Enable Auto Feed' : 'Disable Auto Feed');
}

function openReturnToEgg(): void {
    const panel = openChoice('Return pet to egg?', 'pet', { 'Return to Egg': petRequests.sendBack });
    panel.append(createButton('Cancel', Hud.closeDialog));
}

/**
 * Adds a button to the strip of pet controls. It shows and hides two more buttons, "Auto Feed" and "Return to Egg".
 * Returns a function that hides these two.
 */
export function createPetActions(strip: HTMLElement): () => void {
    const panel = createElement('div', { className: 'hvl-pet-actions' });
    const toggle = createHudButton({ label: '', icon: 'left', action: () => setOpen(Boolean(panel.hidden)) });
    const close = () => setOpen(false);

    function setOpen(isOpen: boolean): void {
        strip.classList.toggle('hvl-pet-settings-open', isOpen);
        setHidden(panel, !isOpen);
        setAttribute(toggle, 'aria-expanded', isOpen);
        setLabel(toggle, isOpen ? 'Close pet settings' : 'Expand pet settings');
    }
    function createAction(label: string, icon: string, open: () => void): HTMLElement {
        const action = () => {
            close();
            open();
        };
        return createHudButton({ label, icon, action });
    }

    toggle.classList.add('hvl-pet-toggle');
    panel.append(
        createAction('Auto Feed', 'potion', openAutoFeed),
        createAction('Return to Egg', 'pet', openReturnToEgg),
    );
    strip.prepend(keepFromMap(panel), toggle);
    close();
    return close;
}
