import { Session } from '../../core/state/Session';
import { EntityManager } from '../../entities/EntityManager';
import { createElement } from '../../ui/kit/createElement';
import { PetInformations } from '../../windows/companions/PetInformations/PetInformations';
import { createDialogButton, createHudButton } from '../hud/createHudButton';
import { Hud } from '../hud/Hud';
import { installSheet } from '../kit/installSheet';
import { storedFlag } from '../kit/StoredValue';
import { setText } from '../kit/writeChanges';
import { monsterPortrait } from '../portraits/monsterPortrait';
import { createPetActions } from './createPetActions';
import styles from './PetControls.css?raw';

const NO_PET = 'No pet is currently active. Hatch a pet egg from your inventory to bring out your companion.';
const UNKNOWN = '—';

const findPet = () => (Session.petId ? EntityManager.get(Session.petId) : undefined);

function describePet(): string {
    if (!Session.petId) return NO_PET;
    const { name, clevel, hungry = UNKNOWN, friendly = UNKNOWN } = Session.pet;
    const entity = findPet();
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
    private readonly feed = createDialogButton('Feed pet', 'potion', () => PetInformations.reqPetFeed());
    private readonly closeSettings: () => void;
    private shownJob = 0;

    constructor() {
        installSheet(Hud.root, 'hvl-pet-style', styles);
        this.portrait.classList.add('hvl-pet-portrait');
        this.element.classList.toggle('hvl-group-hidden', storedFlag('hvl-mobile-pets-hidden').get());
        this.element.append(this.portrait, ...Hud.element.querySelectorAll('#touch-mount'));
        Hud.element.append(this.element);
        this.closeSettings = createPetActions(this.element);
    }

    /** Follows the pet, in an open dialog as well. */
    update(): void {
        if (this.summary.isConnected) setText(this.summary, describePet());
        if (!Session.petId) this.feed.remove();
        this.showPortrait();
    }

    openPetDialog(): void {
        this.closeSettings();
        const panel = Hud.openDialog('Pet');
        setText(this.summary, describePet());
        panel.append(this.summary);
        if (!Session.petId) return;
        PetInformations.reqPetDetails();
        panel.append(this.feed);
    }

    private showPortrait(): void {
        const pet = findPet();
        const job = Session.petId && Number(Session.pet.job || pet?.job || 0);
        // A pet's sprite is known only some time after the pet.
        const spr = pet?.files.body.spr ?? '';
        if (job === this.shownJob || (job && !spr)) return;
        this.shownJob = job;
        this.portrait.querySelector('img')?.remove();
        if (!job) return;
        const image = createElement('img');
        this.portrait.prepend(image);
        monsterPortrait({ id: job, spr }, image);
    }
}
