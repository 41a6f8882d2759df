/*
 * Builds the dialog for moving, resizing and resetting the touch controls, along with sliders and
 * move buttons that the options of a single slot use too. A slider writes into the shared model
 * and has the mover redraw on every step, but saves later, when its value is settled. The reset
 * buttons change the model, save it and build the whole dialog again, because a slider reads its
 * value only when it is created.
 */
import { createButton, createElement } from '../../ui/kit/createElement';
import { Hud } from '../hud/Hud';
import { DEFAULT_ICON_SIZE, getSizeRange, HudControlLabels, ICON_SIZES } from './TouchSlotModel';
import { TouchSlots } from './TouchSlots';

/** The smallest size at which the joystick can still be used. */
const MIN_JOYSTICK_PX = 80;

function createSlider(text: string, range: Record<string, number>, set: (pixels: number) => void): HTMLElement {
    const slider = createElement('input', { attributes: { type: 'range', ...range } });
    // `input` fires again and again during a drag, so the model and the screen follow the finger.
    // Storage waits for `change`, which fires when the slider is let go.
    slider.addEventListener('input', () => {
        set(slider.valueAsNumber);
        TouchSlots.mover.apply();
    });
    slider.addEventListener('change', TouchSlots.save);
    return createElement('label', { className: 'touch-slider' }, text, slider);
}

/** Creates a slider for a control's size. Undefined when the control can't be resized. */
export function createSizeSlider(text: string, key: string): HTMLElement | undefined {
    const range = getSizeRange(key);
    if (!range) return undefined;
    // The joystick gets its own lower limit here, whereas the loader checks a stored size against
    // `getSizeRange` alone.
    const min = key === 'hud:joystick' ? MIN_JOYSTICK_PX : range.min;
    return createSlider(text, { ...range, min, value: TouchSlots.mover.getSize(key) }, (size) => {
        TouchSlots.model.sizes[key] = size;
    });
}

export function createMoveButton(text: string, key: string): HTMLElement {
    return createButton(text, () => {
        // The dialog has to go first, since the player needs to see and drag the control.
        Hud.closeDialog();
        TouchSlots.mover.start(key);
    });
}

/** Creates a button that resets something and then opens the panel again, so that the sliders show the new values. */
function createResetButton(text: string, reset: () => void): HTMLElement {
    return createButton(text, () => {
        reset();
        TouchSlots.save();
        editHud();
    });
}

/**
 * A control without a size range gets the two rows for its position. One that can be resized gets
 * four.
 */
function createControlRows(key: string, label: string): HTMLElement[] {
    const { model } = TouchSlots;
    const rows = [
        createMoveButton(`Move ${label}`, key),
        createResetButton(`Reset ${label} position`, () => delete model.positions[key]),
    ];
    const slider = createSizeSlider(`${label} size`, key);
    return slider ? [...rows, slider, createResetButton(`Reset ${label} size`, () => delete model.sizes[key])] : rows;
}

export function editHud(): void {
    const { model } = TouchSlots;
    const iconSizes = { ...ICON_SIZES, step: 2, value: model.skillIconSize };
    Hud.openDialog('Edit HUD', 'Control positions are saved separately for portrait and landscape.').append(
        createSlider('Default skill icon size', iconSizes, (size) => {
            model.skillIconSize = size;
        }),
        createResetButton('Reset this orientation', () => {
            for (const key of Object.keys(model.positions)) delete model.positions[key];
        }),
        createResetButton('Reset size and all positions', () => {
            // Replaces the layouts of both orientations, whereas the button above empties
            // `positions` and leaves the sizes alone.
            model.layouts = { landscape: {}, portrait: {} };
            model.sizes = {};
            model.skillIconSize = DEFAULT_ICON_SIZE;
        }),
        ...Object.entries(HudControlLabels).flatMap(([name, label]) =>
            createControlRows(`hud:${name}`, label.toLowerCase()),
        ),
    );
}
