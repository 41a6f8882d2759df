/*
 * Shows what a pet can evolve into and what that costs, and asks the server for the evolution.
 * SetInfo looks up both pets and remembers the egg and its materials, which a press on the button
 * then checks against the bag before anything is sent. The server's answer comes back through the
 * packet hook, which ends the wait and either hides the window or reports the failure in the chat.
 * hookResult has to be called for that answer to be heard.
 */
import { Client } from '../../../core/files/Client';
import { findEntry } from '../../../db/findEntry';
import { countOf } from '../../../db/lookups/items/ItemEntry';
import { getPetByEggID, getPetByJobID } from '../../../db/lookups/pets';
import type { PetInfoRecord } from '../../../db/state/contentRecords';
import { ItemTable } from '../../../db/tables/items/ItemTable';
import { AwaitedAnswer } from '../../../network/AwaitedAnswer';
import { handle, hookPackets } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { bag } from '../../../player/belongings/bag';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { type PictureFile, requestFiles, toBackground, toPictureAddress } from '../../../ui/elements/interfacePictures';
import { createElement } from '../../../ui/kit/createElement';
import { Frame } from '../../../ui/kit/Frame';
import { onGameLink } from '../../../ui/kit/gameText';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { toggleItemDetails } from '../../items/ItemInfo/itemDetails';
import styles from './PetEvolution.css?raw';
import markup from './PetEvolution.html?raw';

const ILLUSTRATIONS = 'data/texture/userinterface/illust/';
const LACKING_MATERIALS = 2574;
/** The message for each result that the server can send. */
const FAILURE_MESSAGES = [2571, 2572, 2573, 2575, 2575, 2576];
/**
 * The results 0 to 5 are the indexes of FAILURE_MESSAGES, and this one lies just past its end.
 */
const EVOLVED = 6;

/**
 * One material of one evolution. A pet's Evolution holds a list of these under each egg's id.
 */
type Material = NonNullable<PetInfoRecord['Evolution']>[number][number];

function createItemLink(itemId: number, name: string): HTMLElement {
    const link = createElement('span', 'item-link', name);
    link.dataset.info = String(itemId);
    return link;
}

function createMaterialRow({ MaterialID, Amount }: Material): HTMLElement {
    // An empty name counts as missing too, so an item 501 without a name is listed as 'Item 501'.
    const name = findEntry(ItemTable, MaterialID)?.identifiedDisplayName || `Item ${MaterialID}`;
    const row = createElement('div', 'material');
    row.append(createItemLink(MaterialID, name), ` - ${Amount} ea`);
    return row;
}

class PetEvolutionWindow extends GUIComponent {
    readonly frame = new Frame(this, {
        defaults: { x: 200, y: 200, show: true },
        // Forgetting the evolution means that nothing can be requested until SetInfo has run
        // again.
        close: () => {
            this.hide();
            this.evolution = undefined;
        },
    });
    /**
     * The buttons are looked up by a function, because the markup doesn't exist yet when this
     * field is set.
     */
    private readonly request = new AwaitedAnswer(() => this.queryAll('.evolve'));
    /**
     * What the button would ask for. SetInfo replaces it as a whole, so egg and materials belong
     * together.
     */
    private evolution: { readonly eggId: number; readonly materials: readonly Material[] } | undefined;

    override render(): string {
        return markup;
    }

    override init(): void {
        this.query('.evolve').addEventListener('click', () => this.requestEvolution());
        onGameLink(this.query('.panel'), {
            item: (ITID) => toggleItemDetails({ ITID, IsIdentified: true }, { from: this }),
        });
    }

    override onRemove(): void {
        this.evolution = undefined;
    }

    /** Listens for the server's result. Called when the map engine starts. */
    hookResult(): void {
        hookPackets([handle(PACKET.ZC.PET_EVOLUTION_RESULT, (packet) => this.onEvolutionResult(packet))]);
    }

    /**
     * Shows what a pet needs to evolve into the pet of an egg. Without an egg, its first possible evolution is shown.
     */
    SetInfo(job: number, eggId?: number): void {
        const pet = getPetByJobID(job);
        if (!pet) {
            console.warn('Pet Base Data data not found');
            return;
        }
        // Whole-number keys are listed in ascending order, so the first is the lowest egg id: of
        // 9002 and 9001 it is 9001. A pet without evolutions gives NaN here, which finds no
        // materials and ends in the warning below.
        const targetEgg = eggId ?? Number(Object.keys(pet.Evolution ?? {})[0]);
        const [target, materials] = [getPetByEggID(targetEgg), pet.Evolution?.[targetEgg]];
        if (!target || !materials) {
            console.warn('Evo Data data not found');
            return;
        }
        // Set only after both lookups have succeeded. A failed call therefore leaves the earlier
        // evolution and its display as they were.
        this.evolution = { eggId: target.PetEggID, materials };
        this.showPet('.pet', pet);
        this.showPet('.target', target);
        this.query('.materials').replaceChildren(...materials.map(createMaterialRow));
    }

    /** Whether the player has enough materials. Only the first stack of each material counts. */
    hasEnoughMaterials(): boolean {
        // Without an evolution the list is empty and the answer is true, so requestEvolution
        // checks for one first. If 10 are needed, a stack of 10 is enough and one of 9 isn't.
        return (this.evolution?.materials ?? []).every(({ MaterialID, Amount }) => {
            const stack = bag.carried.findById(MaterialID);
            return (stack ? countOf(stack) : 0) >= Amount;
        });
    }

    onEvolutionResult({ result }: { readonly result: number }): void {
        // The wait ends whatever the result is, so that the player can try again after a failure.
        this.request.settle();
        // Result 0 reports message 2571. A number outside the table other than 6 ends the wait
        // without a message.
        if (result === EVOLVED) this.hide();
        else if (FAILURE_MESSAGES[result]) addChatMessage(FAILURE_MESSAGES[result]);
    }

    private showPet(side: string, { PetEggID, PetString, PetIllust }: PetInfoRecord): void {
        // Each picture gets a new element, so that one that loads late can't replace a newer one.
        const picture = createElement('div', 'illustration');
        // The empty picture and the link appear at once, and the background is filled in when the
        // file arrives. A pet without an illustration keeps the empty element.
        this.query(side).replaceChildren(picture, createItemLink(PetEggID, PetString ?? ''));
        const show = (file: PictureFile) => {
            picture.style.backgroundImage = toBackground(toPictureAddress(file));
        };
        if (PetIllust) requestFiles(() => Client.loadFile(ILLUSTRATIONS + PetIllust, show));
    }

    private requestEvolution(): void {
        if (!this.evolution) return;
        const { eggId: evolutionPetEggITID } = this.evolution;
        // The bag is checked before ask, so a lack of materials sends nothing and starts no wait.
        if (!this.hasEnoughMaterials()) addChatMessage(LACKING_MATERIALS);
        else this.request.ask(() => sendRequest(PACKET.CZ.PET_EVOLUTION, { evolutionPetEggITID }));
    }
}

/** The window with the evolutions of the player's pet, and what they cost. */
export const PetEvolution = UIManager.addComponent(new PetEvolutionWindow('PetEvolution', styles));
