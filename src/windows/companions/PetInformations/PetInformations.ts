import { Client } from '../../../core/files/Client';
import { hasFeature } from '../../../core/state/features';
import { spans } from '../../../core/state/spans';
import { getPetIllustPath } from '../../../db/lookups/looks/equipmentPaths';
import { getMessage } from '../../../db/lookups/messages';
import { getPetByEggID, getPetEvolutionByJob } from '../../../db/lookups/pets';
import { type PictureFile, requestFiles, toBackground, toPictureAddress } from '../../../ui/elements/interfacePictures';
import { Frame } from '../../../ui/kit/Frame';
import type { TickBox } from '../../../ui/kit/TickBox';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { getSceneSize } from '../../../ui/window/getSceneSize';
import { UIManager } from '../../../ui/window/UIManager';
import type { ShortCutCommand } from '../../../ui/window/windowTypes';
import { createFeedingBox, FEEDING_ROW, NameField } from '../careControls';
import rowStyles from '../companionRows.css?raw';
import { describeHunger, describeIntimacy } from '../moods';
import { type Edges, findPlaceBeside } from './findPlaceBeside';
import styles from './PetInformations.css?raw';
import markup from './PetInformations.html?raw';

export const PET_FEEDING_CONFIG = 2;
const EVOLUTION = 'evolution_';
const [WITH_ACCESSORY, WITHOUT_ACCESSORY] = [598, 600];

interface PetProperties {
    readonly szName: string;
    readonly bModified: number;
    readonly nLevel: number;
    readonly nFullness: number;
    readonly nRelationship: number;
    /** The accessory. */
    readonly ITID: number;
    readonly job?: number;
}

function createEvolutionEntry(job: number, eggId: string): HTMLOptionElement {
    const target = getPetByEggID(eggId);
    const entry = new Option(`Evolution - ${target?.PetString || target?.PetName || `Evolution ${eggId}`}`);
    entry.value = EVOLUTION + job;
    entry.dataset.egg = eggId;
    return entry;
}

class PetWindow extends GUIComponent {
    readonly frame = new Frame(this, { defaults: { x: 100, y: 200, show: true }, close: () => this.hideInfo() });
    override captureKeyEvents = true;

    reqPetDetails: () => void = () => {};
    reqPetFeed: () => void = () => {};
    reqPetAction: () => void = () => {};
    reqBackToEgg: () => void = () => {};
    reqUnEquipPet: () => void = () => {};
    reqNameEdit: (name: string) => void = () => {};
    reqEvolution: (job: number, eggId?: number) => void = () => {};
    onConfigUpdate: (config: number, value: number) => void = () => {};

    private nameField!: NameField;
    private feedingBox: TickBox | undefined;
    private feedsItself = false;
    private illustration = '';

    override render(): string {
        return markup.replace('<!-- feeding -->', FEEDING_ROW);
    }

    override init(): void {
        this.nameField = new NameField(this, (name) => this.reqNameEdit(name));
        this.feedingBox = createFeedingBox(this, () => {
            // Only the server's answer changes the box.
            this.showFeeding();
            this.onConfigUpdate(PET_FEEDING_CONFIG, this.feedsItself ? 0 : 1);
        });
        const list = this.query<HTMLSelectElement>('.commands');
        list.addEventListener('change', () => {
            const [entry] = list.selectedOptions;
            list.value = 'default';
            list.blur();
            this.runCommand(entry);
        });
        spans.stay.onEnd(() => this.forget());
    }

    override onAppend(): void {
        this.showFeeding();
        this.query('.feeding').hidden = !hasFeature('petFeeding');
    }

    override onDragEnd(): void {
        this.frame.save();
    }

    override onShortCut({ cmd }: ShortCutCommand): void {
        if (cmd !== 'TOGGLE') return;
        if (this.frame.isShown) this.hideInfo();
        else this.showDetails();
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        return this.isEditableFocused() ? this.nameField.onKeyDown(event) : true;
    }

    showDetails(): void {
        this.frame.show();
        this.frame.save();
        this.reqPetDetails();
    }

    hideInfo(): void {
        this.frame.record.show = false;
        this.frame.hide();
        this.frame.save();
    }

    /** Makes way for a rectangle of the screen. */
    arrangeBeside(obstacle: Edges | undefined): void {
        if (!obstacle || !this._host || !this.frame.isShown) return;
        const place = findPlaceBeside(this._host.getBoundingClientRect(), obstacle, getSceneSize());
        if (!place) return;
        this.ui?.css({ left: place[0], top: place[1] });
        this.frame.save();
    }

    setInformations(pet: PetProperties | undefined): void {
        if (!pet) return;
        if (!this.__loaded) this.append();
        this.nameField.allowRenaming(pet.bModified === 0);
        this.nameField.show(pet.szName);
        this.query('.level').textContent = String(pet.nLevel);
        this.setHunger(pet.nFullness);
        this.setIntimacy(pet.nRelationship);
        this.query('.accessory').textContent = getMessage(pet.ITID ? WITH_ACCESSORY : WITHOUT_ACCESSORY);
        this.showIllustration(pet.job ?? 0);
        this.listEvolutions(pet.job ?? 0);
    }

    setHunger(fullness: number): void {
        this.query('.hunger').textContent = describeHunger(fullness);
    }

    setIntimacy(intimacy: number): void {
        this.query('.intimacy').textContent = describeIntimacy(intimacy);
    }

    setFeedConfig(value: number): void {
        this.feedsItself = value !== 0;
        this.showFeeding();
    }

    private forget(): void {
        this.remove();
        this.nameField.show('');
        for (const text of this.queryAll('.value')) text.textContent = '';
        this.query('.panel').style.backgroundImage = this.illustration = '';
        this.listEvolutions(0);
        this.setFeedConfig(0);
    }

    private showFeeding(): void {
        if (this.feedingBox) this.feedingBox.checked = this.feedsItself;
    }

    private showIllustration(job: number): void {
        const path = getPetIllustPath(job);
        const { style } = this.query('.panel');
        if (path !== this.illustration) style.backgroundImage = '';
        this.illustration = path;
        const show = (file: PictureFile) => {
            if (path === this.illustration) style.backgroundImage = toBackground(toPictureAddress(file));
        };
        requestFiles(() => Client.loadFile(path, show));
    }

    private listEvolutions(job: number): void {
        const eggs = Object.keys(getPetEvolutionByJob(job) ?? {});
        const entries = eggs.map((eggId) => createEvolutionEntry(job, eggId));
        const listed = this.queryAll('option[data-egg]');
        // Listed anew, a list that is open would close.
        if (entries.length === listed.length && entries.every((entry, i) => entry.isEqualNode(listed[i]))) return;
        for (const entry of listed) entry.remove();
        this.query('.commands').append(...entries);
    }

    private runCommand({ value, dataset }: HTMLOptionElement): void {
        const commands: Readonly<Record<string, (() => void) | undefined>> = {
            details: this.reqPetDetails,
            feed: this.reqPetFeed,
            action: this.reqPetAction,
            release: this.reqBackToEgg,
            unequip: this.reqUnEquipPet,
        };
        if (value.startsWith(EVOLUTION)) this.reqEvolution(Number(value.slice(EVOLUTION.length)), Number(dataset.egg));
        else commands[value]?.();
    }
}

/** How the player's pet is, and what it can be told. */
export const PetInformations = UIManager.addComponent(new PetWindow('PetInformations', rowStyles + styles));
