import bin from 'lucide-static/icons/trash-2.svg?raw';
import type { CharacterInfo } from '../../core/state/CharacterInfo';
import { getMapName } from '../../db/lookups/maps';
import { JobNameTable } from '../../db/tables/jobs/JobNameTable';
import { createButton, createElement } from '../../ui/kit/createElement';
import { holdBack } from '../../ui/window/holdBack';
import { nowInSeconds } from '../../windows/login/CharSelect/CharacterRoster';
import type { CharSelectWindow } from '../../windows/login/CharSelect/createCharSelectWindow';
import { formatRemainingTime } from '../../windows/login/CharSelect/deletionTexts';
import { createDrawing } from '../kit/HudLineIcons';
import { setHidden, setText } from '../kit/writeChanges';

const UNKNOWN = '—';

const describeGauge = (value?: number, most?: number) =>
    value === undefined ? UNKNOWN : `${value} / ${most ?? UNKNOWN}`;

const STATS: Readonly<Record<string, (character: CharacterInfo) => string | number | undefined>> = {
    HP: ({ hp, maxhp }) => describeGauge(hp, maxhp),
    SP: ({ sp, maxsp }) => describeGauge(sp, maxsp),
    EXP: ({ exp }) => exp,
    STR: ({ Str }) => Str,
    AGI: ({ Agi }) => Agi,
    VIT: ({ Vit }) => Vit,
    INT: ({ Int }) => Int,
    DEX: ({ Dex }) => Dex,
    LUK: ({ Luk }) => Luk,
};

/** The labels of the deletion buttons, by the classes of the same buttons in the game's window. */
const DELETION_STEPS = {
    delete: 'Delete Character',
    canceldelete: 'Cancel deletion',
    finaldelete: 'Complete deletion',
};

export const getJobName = ({ job }: CharacterInfo): string => JobNameTable[job] || 'Novice';

const describeLevels = (character: CharacterInfo) =>
    `Base ${character.level ?? 1} · Job ${character.joblevel ?? UNKNOWN} · ${getJobName(character)}`;

/** The lobby's card for the selected slot: the character and its buttons. */
export class LobbyDetail {
    readonly element = createElement('section', { className: 'wo-character-detail' });
    readonly preview = createElement('canvas', {
        label: 'Selected character',
        attributes: { width: 314, height: 390 },
    });

    private readonly window: CharSelectWindow;
    private readonly name = createElement('strong');
    private readonly levels = createElement('span');
    private readonly map = createElement('small');
    private readonly wait = createElement('small', { className: 'wo-deletion-wait' });
    private readonly stats = createElement('div', {
        className: 'wo-character-stats',
        label: 'Selected character stats',
    });
    private readonly values = Object.entries(STATS).map(([stat, read]) => {
        const value = createElement('b', { data: { stat } });
        this.stats.append(createElement('div', {}, createElement('span', { text: stat }), value));
        return { value, read };
    });
    private readonly primary = createButton('', () => this.window.activate(), { className: 'wo-character-primary' });
    private readonly deletions: readonly { button: HTMLButtonElement; own: HTMLElement }[];

    constructor(window: CharSelectWindow) {
        this.window = window;
        this.deletions = Object.entries(DELETION_STEPS).map(([native, text]) => {
            const own = window.query(`.charinfo .${native}`);
            return { own, button: createButton(text, () => own.click(), { data: { native } }) };
        });
        this.deletions[0].button.prepend(createDrawing(bin));
        const deletions = this.deletions.map(({ button }) => button);
        const deletionArea = createElement('div', { className: 'wo-character-delete' }, ...deletions);
        // The form's "Create Character" lies in the same place, and may be pressed again as the lobby comes back.
        window.onShown(() => window.whileShown.add(holdBack(deletionArea)));
        const emptyMark = createElement('span', { className: 'wo-empty-preview', text: '+' });
        this.element.append(
            createElement('div', { className: 'wo-character-preview' }, this.preview, emptyMark),
            createElement('div', { className: 'wo-character-summary' }, this.name, this.levels, this.map, this.wait),
            this.stats,
            deletionArea,
            this.primary,
        );
    }

    show(character: CharacterInfo | undefined): void {
        const { isEnabled, isLoading, selectedSlot } = this.window;
        const map = character?.lastMap ?? '';
        this.element.classList.toggle('is-empty', !character);
        setText(this.name, character?.name.trim() ?? (isLoading ? 'Loading characters…' : 'Empty slot'));
        setText(this.levels, character ? describeLevels(character) : isLoading ? '' : `Slot ${selectedSlot + 1}`);
        setText(this.map, map && getMapName(map, map));
        this.showWait(character);
        setText(this.primary, character ? '▶  Enter World' : '+  Create Character');
        this.primary.disabled = !isEnabled || Boolean(character?.DeleteDate);
        setHidden(this.primary, isLoading);
        setHidden(this.stats, !character);
        for (const { value, read } of this.values) setText(value, String((character && read(character)) ?? UNKNOWN));
        for (const { button, own } of this.deletions) {
            setHidden(button, !character || own.style.display === 'none');
            button.disabled = !isEnabled;
        }
    }

    /** Shows how long it takes until the character can be deleted. */
    showWait(character: CharacterInfo | undefined): void {
        const seconds = (character?.DeleteDate || 0) - nowInSeconds();
        setText(this.wait, seconds > 0 ? `Can be deleted in ${formatRemainingTime(seconds)}` : '');
    }
}
