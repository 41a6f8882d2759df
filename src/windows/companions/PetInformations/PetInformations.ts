/*
 * Shows the state of the player's pet and turns the entries of a command list into requests. The
 * shared pet holds the data: each change of it redraws the whole window, and its loss removes the
 * window. Feeding and renaming only send requests, and the display follows the pet's record.
 * Evolutions are listed among the commands, and choosing one hands over to the PetEvolution
 * window. Code that shows, hides or moves the window also saves its frame, so that the state is
 * kept.
 */
import { Client } from '../../../core/files/Client';
import { hasFeature } from '../../../core/state/features';
import { getPetIllustPath } from '../../../db/lookups/looks/equipmentPaths';
import { getMessage } from '../../../db/lookups/messages';
import { getPetByEggID, getPetEvolutionByJob } from '../../../db/lookups/pets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { pet } from '../../../player/company/companions';
import { type PictureFile, requestFiles, toBackground, toPictureAddress } from '../../../ui/elements/interfacePictures';
import { Frame } from '../../../ui/kit/Frame';
import type { TickBox } from '../../../ui/kit/TickBox';
import { type Edges, findPlaceBeside, overlap } from '../../../ui/window/findPlaceBeside';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { getSceneSize } from '../../../ui/window/getSceneSize';
import { UIManager } from '../../../ui/window/UIManager';
import { createFeedingBox, FEEDING_ROW, NameField } from '../careControls';
import { PET_FEEDING_CONFIG, petRequests } from '../companionRequests';
import rowStyles from '../companionRows.css?raw';
import phoneStyles from '../companions.phone.css?raw';
import { describeHunger, describeIntimacy } from '../moods';
import { PetEvolution } from '../PetEvolution/PetEvolution';
import styles from './PetInformations.css?raw';
import markup from './PetInformations.html?raw';

const GAP_PX = 8;
/**
 * Marks a list entry as an evolution, with the pet's job behind it: 'evolution_1002' is read back
 * as 1002 in runCommand.
 */
const EVOLUTION = 'evolution_';
const EVOLVING_INTIMACY = 1000;
const NOT_CLOSE_ENOUGH = 2576;
const [WITH_ACCESSORY, WITHOUT_ACCESSORY] = [598, 600];

/**
 * All evolutions of one pet share the same value, since it holds only the job. The egg id in the
 * dataset tells them apart, and runCommand needs both.
 */
function createEvolutionEntry(job: number, eggId: string): HTMLOptionElement {
    const target = getPetByEggID(eggId);
    const entry = new Option(`Evolution - ${target?.PetString || target?.PetName || `Evolution ${eggId}`}`);
    entry.value = EVOLUTION + job;
    entry.dataset.egg = eggId;
    return entry;
}

class PetWindow extends GUIComponent {
    readonly frame = new Frame(this, {
        // The window comes with the pet on every map. On a phone it would cover the controls, so it waits to be opened.
        defaults: () => ({ x: 100, y: 200, show: !matchMedia('(pointer: coarse)').matches }),
        // Without a pet the unit id is falsy and nothing opens.
        open: () => pet.unitId && this.showDetails(),
        close: () => this.hideInfo(),
    });
    override captureKeyEvents = true;
    onConfigUpdate = (Config: number, Value: number) => sendRequest(PACKET.CZ.CONFIG, { Config, Value });

    private nameField!: NameField;
    /**
     * Undefined until init has run, which is why showFeeding checks for it.
     */
    private feedingBox: TickBox | undefined;
    /**
     * The path of the picture that is wanted now, whether or not its file has arrived. It is empty
     * when there is none.
     */
    private illustration = '';

    override render(): string {
        // The placeholder has to stay in the markup exactly like this. Without it the feeding row
        // is missing, and init finds no element for its tick box.
        return markup.replace('<!-- feeding -->', FEEDING_ROW);
    }

    override init(): void {
        this.nameField = new NameField(this, (name) => petRequests.rename(name));
        this.feedingBox = createFeedingBox(this, () => {
            // The press has changed the tick box. This is undone, because only the server's answer may change it.
            this.showFeeding();
            // Asks for the opposite of the known state: 0 if the pet feeds itself now, otherwise
            // 1.
            this.onConfigUpdate(PET_FEEDING_CONFIG, pet.feedsItself ? 0 : 1);
        });
        const list = this.query<HTMLSelectElement>('.commands');
        list.addEventListener('change', () => {
            // The entry has to be taken before the list is reset, because the reset changes the
            // selection. The reset itself lets the same command be chosen twice in a row, as a
            // list reports only changes.
            const [entry] = list.selectedOptions;
            list.value = 'default';
            list.blur();
            this.runCommand(entry);
        });
        pet.onChange(() => this.draw());
        pet.onGone(() => this.remove());
        // Draws what is already known, because onChange is only there for later changes.
        this.draw();
    }

    override onAppend(): void {
        this.query('.feeding').hidden = !hasFeature('petFeeding');
    }

    override onDragEnd(): void {
        this.frame.save();
    }

    /**
     * While the player edits a field, keys go to the name field, so that typing a name doesn't
     * work the window.
     */
    override onKeyDown(event: KeyboardEvent): boolean {
        return this.isEditableFocused() ? this.nameField.onKeyDown(event) : this.frame.onKeyDown(event);
    }

    showDetails(): void {
        this.show();
        this.frame.save();
        petRequests.details();
    }

    hideInfo(): void {
        // The record has to be changed before the save below, or the window would be stored as
        // still shown.
        this.frame.record.show = false;
        this.hide();
        this.frame.save();
    }

    /** Moves the window away from a rectangle of the screen. */
    arrangeBeside(obstacle: Edges | undefined): void {
        const box = this._host?.getBoundingClientRect();
        // A hidden window or one that is clear of the obstacle stays where the player put it.
        if (!obstacle || !box || !this.isShown || !overlap(box, obstacle)) return;
        const { width, height } = getSceneSize();
        const screen = { left: 0, top: 0, right: width, bottom: height };
        const place = findPlaceBeside(box, obstacle, screen, { gap: GAP_PX });
        if (!place) return;
        this.ui?.css({ ...place });
        this.frame.save();
    }

    /** Shows the pet's possible evolutions, if its intimacy is high enough. */
    reqEvolution(job: number, eggId?: number): void {
        // An unknown intimacy counts as 0. A pet with 999 is refused with a message, and one with
        // 1000 goes on.
        if ((pet.record.friendly ?? 0) < EVOLVING_INTIMACY) {
            addChatMessage(NOT_CLOSE_ENOUGH);
            return;
        }
        PetEvolution.SetInfo(job, eggId);
        PetEvolution.show();
        this.frame.putAway();
    }

    private draw(): void {
        const { name = '', bModified, clevel, hungry, friendly, accessory, job = 0 } = pet.record;
        // The level stands for the whole record: while it is missing, accessory and picture stay
        // blank. Otherwise a pet that isn't known yet would be described as wearing no accessory.
        const isKnown = clevel !== undefined;
        const write = (field: string, text: string) => {
            this.query(`.${field}`).textContent = text;
        };
        // Only an explicit 0 allows renaming, so an unknown state locks the field. This comes
        // before show, which looks at the lock: a locked field takes the new name even while it
        // has the focus.
        this.nameField.allowRenaming(bModified === 0);
        this.nameField.show(name);
        write('level', String(clevel ?? ''));
        write('hunger', hungry === undefined ? '' : describeHunger(hungry));
        write('intimacy', friendly === undefined ? '' : describeIntimacy(friendly));
        write('accessory', isKnown ? getMessage(accessory ? WITH_ACCESSORY : WITHOUT_ACCESSORY) : '');
        this.showIllustration(isKnown ? getPetIllustPath(job) : '');
        this.listEvolutions(job);
        this.showFeeding();
    }

    private showFeeding(): void {
        if (this.feedingBox) this.feedingBox.checked = pet.feedsItself;
    }

    private showIllustration(path: string): void {
        // Each change of the pet leads here, so an unchanged path must not clear and load the
        // picture again.
        if (path === this.illustration) return;
        const { style } = this.query('.panel');
        // Cleared at once, so that the former pet's picture isn't seen while the new one loads or
        // when there is none.
        style.backgroundImage = '';
        this.illustration = path;
        const show = (file: PictureFile) => {
            // Files may arrive late or out of order. One whose path is no longer wanted is
            // dropped.
            if (path === this.illustration) style.backgroundImage = toBackground(toPictureAddress(file));
        };
        if (path) requestFiles(() => Client.loadFile(path, show));
    }

    private listEvolutions(job: number): void {
        const eggs = Object.keys(getPetEvolutionByJob(job) ?? {});
        const entries = eggs.map((eggId) => createEvolutionEntry(job, eggId));
        const listed = this.queryAll('option[data-egg]');
        // Replacing the entries would close the list while the player has it open, so equal ones stay.
        if (entries.length === listed.length && entries.every((entry, i) => entry.isEqualNode(listed[i]))) return;
        // Only entries with an egg id are removed. The fixed commands stay, and the new evolutions
        // follow them.
        for (const entry of listed) entry.remove();
        this.query('.commands').append(...entries);
    }

    private runCommand({ value, dataset }: HTMLOptionElement): void {
        const commands: Readonly<Record<string, (() => void) | undefined>> = {
            details: petRequests.details,
            feed: petRequests.feed,
            action: petRequests.perform,
            release: petRequests.sendBack,
            unequip: petRequests.unequip,
        };
        // An entry 'evolution_1002' with egg '9005' calls reqEvolution(1002, 9005). A value that
        // is in neither group does nothing.
        if (value.startsWith(EVOLUTION)) this.reqEvolution(Number(value.slice(EVOLUTION.length)), Number(dataset.egg));
        else commands[value]?.();
    }
}

/** The window with the state of the player's pet, and the commands for it. */
export const PetInformations = UIManager.addComponent(
    new PetWindow('PetInformations', rowStyles + styles, { sheet: phoneStyles }),
);
