import { Emitter } from '../../../core/Emitter';
import { KeyState } from '../../../core/input/KeyState';
import type { CharacterInfo } from '../../../core/state/CharacterInfo';
import { hasFeature } from '../../../core/state/features';
import { PreferenceStore, type Preferences } from '../../../core/state/PreferenceStore';
import { getMapName } from '../../../db/lookups/maps';
import { getMessage } from '../../../db/lookups/messages';
import { JobNameTable } from '../../../db/tables/jobs/JobNameTable';
import { StateConsts } from '../../../entities/look/StateConsts';
import { AwaitedAnswer } from '../../../network/AwaitedAnswer';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { Renderer } from '../../../renderer/frame/Renderer';
import { consumeKey } from '../../../ui/kit/keys';
import { onSinglePress } from '../../../ui/kit/onSinglePress';
import { saveRecord } from '../../../ui/kit/placement';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { Figure } from '../../kit/Figure';
import { type CharacterList, CharacterRoster, nowInSeconds } from './CharacterRoster';
import { GridSlots } from './GridSlots';
import { PagedSlots } from './PagedSlots';
import { type SlotLayout, type SlotWindow, setShown } from './SlotLayout';

interface CharSelectOptions {
    readonly name: string;
    readonly htmlText: string;
    readonly cssText: string;
    readonly gridLayout?: boolean;
    readonly hostHeight?: number;
    /** The number of slots before the first list has arrived. */
    readonly defaultMaxSlots?: number;
    /** Whether a deletion is reserved first. It can be cancelled until the player makes it final. */
    readonly deleteReservation?: boolean;
    /** Whether the layout also serves client dates at which deletions can't be reserved yet. */
    readonly packetverGatedDelete?: boolean;
    readonly pageBalls?: boolean;
}

interface ReservationAnswer {
    readonly GID?: number;
    readonly Result?: number;
    readonly DeleteReservedDate?: number;
}

const { CH } = PACKET;
const GRANTED = 1;
/**
 * Stands for an answer without a result code. It means success for a deletion that needs no reservation, and is
 * otherwise ignored.
 */
const NO_RESULT = -1;
const CANCELLED = -2;

const MSG_CONFIRM_EXIT = 17;
const MSG_DELETION_REFUSED = 301;
const MSG_DELETION_FAILED = 1821;
const RESERVATION_REFUSALS: Readonly<Partial<Record<number, number>>> = { 4: 1818, 5: 1819 };
const FINAL_DELETION_REFUSALS: Readonly<Partial<Record<number, number>>> = {
    3: 1817,
    4: 1820,
    5: 1822,
    7: MSG_DELETION_REFUSED,
};

/** The fields of the info panel, by their classes. */
const INFO_FIELDS: Readonly<Record<string, (character: CharacterInfo) => string | number | undefined>> = {
    name: ({ name }) => name,
    job: ({ job }) => JobNameTable[job],
    lvl: ({ level }) => level,
    exp: ({ exp }) => exp,
    hp: ({ hp }) => hp,
    sp: ({ sp }) => sp,
    map: ({ lastMap }) => getMapName(lastMap, ''),
    str: ({ Str }) => Str,
    agi: ({ Agi }) => Agi,
    vit: ({ Vit }) => Vit,
    int: ({ Int }) => Int,
    dex: ({ Dex }) => Dex,
    luk: ({ Luk }) => Luk,
};

const showMessage = (id: number) => UIManager.showMessageBox(getMessage(id), 'ok', undefined, true, 'screen');

const aboutCharacter =
    (request: typeof CH.DELETE_CHAR3_RESERVED) =>
    (GID: number): void => {
        if (GID) sendRequest(request, { GID });
    };

export class CharSelectWindow extends GUIComponent implements SlotWindow {
    override ignoresBack = true;
    onConnectRequest: (character: CharacterInfo) => void = () => {};
    onCreateRequest: (slot: number) => void = () => {};
    onDeleteRequest: (GID: number) => void = () => {};
    onExitRequest: () => void = () => {};
    onDeleteReqDelay = aboutCharacter(CH.DELETE_CHAR3_RESERVED);
    onCancelDeleteRequest = aboutCharacter(CH.DELETE_CHAR3_CANCEL);
    /** Gets every key before the window does. Returns true when it has used the key. */
    keyFilter: ((event: KeyboardEvent) => boolean) | undefined;

    readonly roster: CharacterRoster;
    readonly figures = new Map<number, Figure>();
    selectedSlot = 0;
    /** Whether the window accepts actions. It doesn't while the player has to enter the PIN. */
    isEnabled = true;
    /** Whether the characters are still to come. Until then, a slot that looks empty may be taken. */
    isLoading = false;

    private readonly changed = new Emitter();
    /** Fires when the characters, the selection, the buttons, `isEnabled` or `isLoading` have changed. */
    readonly onChange = this.changed.on;
    private readonly options: CharSelectOptions;
    private readonly layout: SlotLayout;
    /**
     * The character in the last request for a deletion or reservation. When the answer comes, another one may be
     * selected.
     */
    private askedId: number | undefined;
    /**
     * The request for a reservation. It must not be sent twice, because the server would refuse what it has just
     * granted.
     */
    private readonly reservation = new AwaitedAnswer(
        () => this.queryAll('.delete'),
        () => this.isShown && this.deleteAnswer(CANCELLED),
    );
    private exitPrompt: GUIComponent | undefined;

    constructor(options: CharSelectOptions) {
        super(options.name, options.cssText, { form: 'own' });
        const { gridLayout, hostHeight = 342, defaultMaxSlots = 27, pageBalls = false } = options;
        this.options = options;
        this.roster = new CharacterRoster(defaultMaxSlots);
        this.layout = gridLayout ? new GridSlots(this) : new PagedSlots(this, hostHeight, pageBalls);
    }

    /** The characters by their slots. */
    get characters(): ReadonlyMap<number, Readonly<CharacterInfo>> {
        return this.roster.bySlot;
    }

    get slotCount(): number {
        return this.roster.slotCount;
    }

    get isReservationMode(): boolean {
        const { deleteReservation = false, packetverGatedDelete } = this.options;
        return deleteReservation && (!packetverGatedDelete || hasFeature('deletionReservation'));
    }

    private get selected(): CharacterInfo | undefined {
        return this.roster.bySlot.get(this.selectedSlot);
    }

    override render(): string {
        return this.options.htmlText;
    }

    override init(): void {
        const deleteNow = () => this.askToDelete(this.onDeleteRequest);
        const reserve = () => this.askToDelete((GID) => void this.reservation.ask(() => this.onDeleteReqDelay(GID)));
        const clicks: Readonly<Record<string, () => void>> = {
            ok: () => this.enter(),
            cancel: () => this.exit(),
            delete: this.options.deleteReservation ? reserve : deleteNow,
            canceldelete: () => this.cancelDeleteReservation(),
            finaldelete: deleteNow,
        };
        for (const [name, action] of Object.entries(clicks)) {
            // One press counts only once: after it, another button may stand in the same place and undo the request.
            for (const button of this.queryAll(`.${name}`)) onSinglePress(button, action);
        }
        for (const canvas of this.queryAll('canvas')) canvas.addEventListener('dblclick', () => this.activate());
        this.layout.init();
    }

    override onAppend(): void {
        this.layout.onAppend();
        this.selectSlot(this.options.gridLayout ? this.selectedSlot : this.readPreferences().index);
        const draw = () => this.layout.drawPreviews();
        Renderer.render(draw);
        this.whileShown.add(() => Renderer.stop(draw));
    }

    override onRemove(): void {
        this.exitPrompt?.hide();
        this.saveSelection();
        Renderer.stop();
    }

    override onKeyDown(event: KeyboardEvent): boolean {
        if (!this.isShown || this.exitPrompt?.isShown) return true;
        if (this.keyFilter?.(event)) return false;
        if (event.keyCode === KeyState.ESCAPE) this.exit();
        else if (event.keyCode === KeyState.LEFT) this.selectSlot(this.layout.step(-1));
        else if (event.keyCode === KeyState.RIGHT) this.selectSlot(this.layout.step(1));
        else if (event.keyCode === KeyState.SUPR) this.askToDelete(this.onDeleteRequest);
        else if (event.keyCode === KeyState.ENTER) this.activate();
        else return true;
        return consumeKey(event);
    }

    /** Replaces the number of slots and all characters. */
    setInfo(list: CharacterList): void {
        this.roster.reset(list, this.layout.usualSlotCount);
        this.figures.clear();
        for (const record of list.charInfo ?? []) this.store(record);
        this.refresh();
    }

    /** Adds a character, in place of the one that had its slot. */
    addCharacter(record: CharacterInfo): void {
        this.store(record);
        this.refresh();
    }

    clearAllSlots(): void {
        this.roster.bySlot.clear();
        this.figures.clear();
        this.refresh();
    }

    setUIEnabled(isEnabled: boolean): void {
        this.isEnabled = isEnabled;
        this.changed.emit();
    }

    setLoading(isLoading: boolean): void {
        this.isLoading = isLoading;
        this.changed.emit();
    }

    /** Handles the answer to `onDeleteReqDelay`. */
    reqdeleteAnswer({ GID, Result = NO_RESULT, DeleteReservedDate = 0 }: ReservationAnswer): void {
        this.reservation.settle();
        const character = this.takeAnswer(GID);
        const refusal = RESERVATION_REFUSALS[Result];
        if (refusal) showMessage(refusal);
        if (Result === GRANTED && character) this.roster.reserveDeletion(character, DeleteReservedDate);
        this.refresh();
    }

    /** Handles the answer to `onDeleteRequest`. `GID` is given if the answer names its character. */
    deleteAnswer(code: number, GID?: number): void {
        const character = this.takeAnswer(GID);
        const { isReservationMode } = this;
        if (code === (isReservationMode ? GRANTED : NO_RESULT)) {
            if (character) this.forget(character.CharNum);
        } else if (code !== NO_RESULT && code !== CANCELLED) {
            showMessage(
                isReservationMode ? (FINAL_DELETION_REFUSALS[code] ?? MSG_DELETION_FAILED) : MSG_DELETION_REFUSED,
            );
        }
        this.refresh();
    }

    /**
     * Handles the older answer, which names neither the character nor the kind of deletion. It means that the deletion
     * is done.
     */
    acceptDeletion(): void {
        this.deleteAnswer(this.isReservationMode ? GRANTED : NO_RESULT);
    }

    selectSlot(slot: number): void {
        this.prepare();
        this.selectedSlot = this.layout.limit(slot);
        this.layout.refresh();
        this.showInfo();
        this.showButtons();
        this.changed.emit();
    }

    /** Enters the game with the selected character, or creates one in the empty slot. */
    activate(): void {
        if (this.selected) this.enter();
        else this.createCharacter();
    }

    createCharacter(): void {
        if (this.isEnabled && !this.isLoading) this.onCreateRequest(this.selectedSlot);
    }

    isPendingDeletion(character: CharacterInfo | undefined): boolean {
        return this.isReservationMode && Boolean(character?.DeleteDate);
    }

    private refresh(): void {
        this.selectSlot(this.selectedSlot);
    }

    private store(record: CharacterInfo): void {
        const character = this.roster.add(record);
        const hideShadow = Boolean(this.options.gridLayout);
        const figure = new Figure();
        const effectState = character.effectState & ~StateConsts.EffectState.INVISIBLE;
        figure.setLook({ ...character, effectState, hideShadow });
        this.figures.set(character.CharNum, figure);
        if (!this.options.gridLayout) this.roster.widenTo(character.CharNum);
    }

    private forget(slot: number): void {
        this.roster.bySlot.delete(slot);
        this.figures.delete(slot);
    }

    private showInfo(): void {
        const { selected } = this;
        for (const [name, read] of Object.entries(INFO_FIELDS)) {
            const text = String((selected && read(selected)) ?? '');
            for (const field of this.queryAll(`.charinfo .${name}`)) field.textContent = text;
        }
    }

    private showButtons(): void {
        const { selected, isReservationMode } = this;
        const { deleteReservation, gridLayout } = this.options;
        const isPending = this.isPendingDeletion(selected);
        const isDue = isPending && (gridLayout || nowInSeconds() > (selected?.DeleteDate ?? 0));
        // On client dates without reservations, a layout that was made for them shows its button for the final
        // deletion.
        const deletesByFinalButton = deleteReservation && !isReservationMode;
        const buttons = {
            ok: true,
            delete: !isPending && !deletesByFinalButton,
            canceldelete: isPending,
            finaldelete: isDue || deletesByFinalButton,
        };
        for (const [name, applies] of Object.entries(buttons)) {
            for (const button of this.queryAll(`.${name}`)) setShown(button, Boolean(selected && applies));
        }
    }

    private enter(): void {
        const { selected } = this;
        if (!this.isEnabled || !selected || (this.options.gridLayout && selected.DeleteDate)) return;
        this.saveSelection();
        this.onConnectRequest(selected);
    }

    /**
     * Asks for a deletion or a reservation. Until the answer comes, the window ignores all keys, because they are meant
     * for the boxes that question the player.
     */
    private askToDelete(request: (GID: number) => void): void {
        const { selected } = this;
        if (!this.isEnabled || !selected) return;
        this.askedId = selected.GID;
        this.off('keydown');
        request(selected.GID);
    }

    /** Gives the keys back to the window, and returns the character that an answer is about. */
    private takeAnswer(GID: number | undefined): CharacterInfo | undefined {
        if (this.isShown) this.on('keydown');
        return this.roster.findById(GID || this.askedId);
    }

    /** Cancels a reserved deletion at once, without waiting for an answer. */
    private cancelDeleteReservation(): void {
        const { selected } = this;
        if (!selected) return;
        selected.DeleteDate = 0;
        this.refresh();
        this.onCancelDeleteRequest(selected.GID);
    }

    private exit(): void {
        if (!this.isEnabled || this.exitPrompt?.isShown) return;
        this.exitPrompt = UIManager.showPromptBox(getMessage(MSG_CONFIRM_EXIT), 'ok', 'cancel', () => {
            this.onExitRequest();
            if (this.options.gridLayout) this.clearAllSlots();
        });
    }

    private readPreferences(): Preferences<{ index: number }> {
        return PreferenceStore.get(this.name, { index: 0 }, 1);
    }

    private saveSelection(): void {
        saveRecord(Object.assign(this.readPreferences(), { index: this.selectedSlot }));
    }
}

export const createCharSelectWindow = (options: CharSelectOptions): CharSelectWindow =>
    UIManager.addComponent(new CharSelectWindow(options));
