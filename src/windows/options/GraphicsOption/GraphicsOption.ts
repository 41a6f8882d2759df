/*
 * Builds the graphics settings from two lists of options, one for each tab. `init` turns every
 * list entry into a table row whose controls are bound to `GraphicsPreferences`, and collects
 * these controls. Whenever the window is appended or the settings are reset, the collected
 * controls are refreshed, so that they show the stored values.
 */
import { GraphicsPreferences } from '../../../preferences/GraphicsPreferences';
import { Frame } from '../../../ui/kit/Frame';
import { Tabs } from '../../../ui/kit/Tabs';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { FPS } from '../FPS/FPS';
import { resetGraphics } from '../graphicsActions';
import { ADVANCED_GRAPHICS, BASIC_GRAPHICS, type GraphicsRow } from '../graphicsOptions';
import { type BoundControl, bindOption, bindSetting } from '../optionControls';
import styles from './GraphicsOption.css?raw';
import markup from './GraphicsOption.html?raw';

class GraphicsOptionWindow extends GUIComponent {
    readonly frame = new Frame(this, { defaults: { x: 300, y: 300 }, version: 1.1 });

    private readonly controls: BoundControl[] = [];

    override render(): string {
        return markup;
    }

    override init(): void {
        new Tabs(this.queryAll('.ui-tabs button'), {
            panes: this.queryAll('.tab-content'),
            // Another pane can change the window's size, so its position is corrected after each
            // switch.
            onSelect: () => this._fixPositionOverflow(),
        });
        for (const row of BASIC_GRAPHICS) this.addOption('#basic', row);
        for (const row of ADVANCED_GRAPHICS) this.addOption('#advanced', row);
        const counter = bindSetting({
            name: 'fps',
            label: 'FPS Display',
            control: { kind: 'checkbox' },
            // This setting has no entry in the option lists: the counter's window itself holds the
            // state, so the box reads and toggles that window.
            read: () => FPS.isShown,
            write: (isOn) => FPS.toggle(Boolean(isOn)),
        });
        this.addControl(this.addRow('#basic', 'FPS Display'), counter);
        this.query('.reset').addEventListener('click', () => {
            resetGraphics();
            // The reset doesn't go through the controls, so they have to read their values again.
            this.onAppend();
        });
    }

    override onAppend(): void {
        for (const control of this.controls) control.refresh();
    }

    /**
     * Adds one row for an option. Its strengths, if it has any, go into the same cell as further
     * controls, each with its label in front, while the option's own caption follows its control.
     */
    private addOption(tab: string, row: GraphicsRow): void {
        const cell = this.addRow(tab, row.label, row.tooltip);
        this.addControl(cell, bindOption(GraphicsPreferences, row)).append(row.caption ?? '');
        for (const strength of row.strengths ?? []) {
            this.addControl(cell, bindOption(GraphicsPreferences, strength)).prepend(strength.label);
        }
    }

    /** Adds a row, and returns its cell for the controls. */
    private addRow(tab: string, label: string, tooltip = ''): HTMLElement {
        const row = this.query<HTMLTableElement>(`${tab} table`).insertRow();
        Object.assign(row.insertCell(), { textContent: label, title: tooltip });
        return row.insertCell();
    }

    /**
     * Wraps the control in a label, so that text added to the returned element also belongs to the
     * control. A control that isn't put into the list here would miss the refresh.
     */
    private addControl(cell: HTMLElement, control: BoundControl): HTMLElement {
        this.controls.push(control);
        const label = cell.appendChild(document.createElement('label'));
        label.append(control.element);
        return label;
    }
}

export const GraphicsOption = UIManager.addComponent(new GraphicsOptionWindow('GraphicsOption', styles));
