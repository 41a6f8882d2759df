/*
 * Shows the guild's positions as rows, which the master can edit. Every edit goes through
 * markEdited, which sets isEdited and has the window refresh its commit button; while the flag is
 * set, draw leaves the master's rows alone. takeChanges reads the rows back and hands them to the
 * roster, which works out the changes, and discardEdits draws the roster's state again. Both clear
 * the flag.
 */
import {
    type GuildPosition,
    hasStorageRight,
    type KnownPosition,
    POSITION_RIGHTS,
    type PositionEntry,
} from '../../../player/company/GuildRoster';
import { guild } from '../../../player/company/guild';
import { createElement } from '../../../ui/kit/createElement';
import { TickBox } from '../../../ui/kit/TickBox';
import type { GuildWindow } from './Guild';
import { createCell, createValue } from './guildCells';

const TAX_DIGITS = 2;
const TITLE_BYTES = 23;

interface PositionRow {
    readonly element: HTMLElement;
    read(): PositionEntry;
}

/** The guild window's list of positions, in which the master edits titles, rights and taxes. */
export class PositionPane {
    /** Whether the rows have changes that are not sent yet. */
    isEdited = false;
    private readonly owner: GuildWindow;
    private rows: readonly PositionRow[] = [];
    /**
     * An index into the rows, not a positionID. It outlasts a redraw, so the same line is selected
     * again.
     */
    private selectedRow = 0;

    constructor(owner: GuildWindow) {
        this.owner = owner;
    }

    /** Draws the positions. The master's unsent changes stay, whatever the server sends meanwhile. */
    draw(): void {
        if (this.isEdited && guild.isLed) return;
        // Reached with the flag set only if the player does not lead the guild; such edits are
        // dropped.
        this.isEdited = false;
        this.owner.query('.content.positions table').classList.toggle('with-storage', hasStorageRight());
        this.rows = guild.roster.positions.map((position, index) => this.createRow(position, index));
        this.owner.query('.content.positions tbody').replaceChildren(...this.rows.map(({ element }) => element));
        this.select(this.selectedRow);
    }

    takeChanges(): GuildPosition[] {
        this.isEdited = false;
        return guild.roster.takePositionChanges(this.rows.map((row) => row.read()));
    }

    discardEdits(): void {
        // The flag has to be cleared before draw, which would otherwise return early and keep the
        // edits.
        this.isEdited = false;
        this.selectedRow = 0;
        this.draw();
    }

    private select(selected: number): void {
        this.selectedRow = selected;
        for (const [index, { element }] of this.rows.entries()) element.classList.toggle('active', index === selected);
    }

    private markEdited(): void {
        this.isEdited = true;
        this.owner.refreshCommitButton();
    }

    private createField(value: string): HTMLInputElement {
        const field = Object.assign(document.createElement('input'), { type: 'text', autocomplete: 'off', value });
        // Focus alone counts as an edit. From then on draw does not replace the row, so the field
        // is not taken away while the master is about to type.
        field.addEventListener('focus', () => {
            this.markEdited();
            field.select();
        });
        // The field keeps the keyboard when changes are sent, so typing has to mark the next ones.
        field.addEventListener('input', () => this.markEdited());
        return field;
    }

    private createRow(position: KnownPosition, index: number): PositionRow {
        const { positionID, posName = '', right = 0, payRate = 0 } = position;
        // At first only the position's name is known. A change at that time would remove all of its rights.
        const isEditable = guild.isLed && position.right !== undefined;
        // Both fields are created even if the row shows plain text instead. read takes their
        // values, so a row that is not editable gives back what it was drawn with.
        const title = this.createField(posName);
        title.dataset.maxBytes = String(TITLE_BYTES);
        const tax = Object.assign(this.createField(String(payRate)), { maxLength: TAX_DIGITS, inputMode: 'numeric' });
        let tickedRights = right;
        const boxes = Object.entries(POSITION_RIGHTS).map(([column, bit]) => {
            const box = createElement('div', '');
            box.inert = !isEditable;
            const onChange = () => {
                // Flips one bit and leaves the others, including bits that have no column. If the
                // rights are 5 and the bit is 4, the first click gives 1 and the second gives 5
                // again.
                tickedRights ^= bit;
                this.markEdited();
            };
            new TickBox(box, { checked: (right & bit) !== 0, onChange });
            return createCell(column, box);
        });
        const element = createElement('tr', 'position');
        element.append(
            createCell('id', String(positionID)),
            createCell('title', isEditable ? title : createValue(posName)),
            ...boxes,
            createCell('tax', isEditable ? tax : String(payRate), ' %'),
        );
        element.addEventListener('mousedown', () => this.select(index));
        // Title and tax are passed on as the text in the fields, without being checked or
        // converted here.
        return { element, read: () => ({ positionID, title: title.value, tax: tax.value, tickedRights }) };
    }
}
