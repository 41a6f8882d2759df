import { storedFlag } from '../../core/state/StoredValue';
import { getBodyPath } from '../../db/lookups/looks/bodyPaths';
import { EntityManager } from '../../entities/EntityManager';
import { pet } from '../../player/company/companions';
import { createElement } from '../../ui/kit/createElement';
import { petRequests } from '../../windows/companions/companionRequests';
import { PetInformations } from '../../windows/companions/PetInformations/PetInformations';
import { createDialogButton, createHudButton } from '../hud/createHudButton';
import { Hud } from '../hud/Hud';
import { installSheet } from '../kit/installSheet';
import { setText } from '../kit/writeChanges';
import { monsterPortrait } from '../portraits/monsterPortrait';
import { createPetActions } from './createPetActions';
import styles from './PetControls.css?raw';

const NO_PET = 'No pet is currently active. Hatch a pet egg from your inventory to bring out your companion.';
const UNKNOWN = '—';

function describePet(): string {
    if (!pet.unitId) return NO_PET;
    const { name, clevel, hungry = UNKNOWN, friendly = UNKNOWN } = pet.record;
    const entity = EntityManager.get(pet.unitId);
    return [
        name || entity?.display.name || 'Your pet',
        `Level ${clevel || entity?.clevel || UNKNOWN}`,
        `Hunger: ${hungry} / 100`,
        `Intimacy: ${friendly}`,
    ].join('\n');
}

/** The strip at the left edge with the pet's portrait and the Mount button. */
export class PetControls {
    readonly element = createElement('div', { className: 'hvl-pet-controls', role: 'group', label: 'Pet controls' });
    private readonly portrait = createHudButton({
        id: 'hvl-pet-shortcut',
        label: 'Pet',
        icon: 'pet',
        action: () => this.openPetDialog(),
    });
    private readonly summary = createElement('p', { className: 'hvl-pet-summary' });
    private readonly feed = createDialogButton('Feed pet', 'potion', petRequests.feed);
    /**
     * The button that opens the window with the pet's name, accessory and evolutions. On a phone that window doesn't
     * open by itself.
     */
    private readonly more = createDialogButton('Pet status', 'pet', () => {
        Hud.closeDialog();
        PetInformations.showDetails();
    });
    private readonly closeSettings: () => void;
    private shownJob = 0;

    constructor() {
        installSheet(Hud.root, 'hvl-pet-style', styles);
        this.portrait.classList.add('hvl-pet-portrait');
        this.element.classList.toggle('hvl-group-hidden', storedFlag('hvl-mobile-pets-hidden').get());
        this.element.append(this.portrait, ...Hud.element.querySelectorAll('#touch-mount'));
        Hud.element.append(this.element);
        this.closeSettings = createPetActions(this.element);
        pet.onChange(() => this.showPet());
        this.showPet();
    }

    openPetDialog(): void {
        this.closeSettings();
        const panel = Hud.openDialog('Pet');
        setText(this.summary, describePet());
        panel.append(this.summary);
        if (!pet.unitId) return;
        petRequests.details();
        panel.append(this.feed, this.more);
    }

    /** Updates the pet's picture and description, also in an open dialog. */
    private showPet(): void {
        setText(this.summary, describePet());
        if (!pet.unitId) for (const button of [this.feed, this.more]) button.remove();
        // If an open dialog still says that there is no pet, it gets the buttons for the new one.
        else if (!this.feed.isConnected) this.summary.closest('.touch-dialog-panel')?.append(this.feed, this.more);
        const job = pet.unitId && (pet.record.job ?? 0);
        if (job === this.shownJob) return;
        this.shownJob = job;
        this.portrait.querySelector('img')?.remove();
        if (!job) return;
        const image = createElement('img');
        this.portrait.prepend(image);
        const body = getBodyPath(job, 0);
        monsterPortrait({ id: job, spr: body && `${body}.spr` }, image);
    }
}
