import { createElement } from '../../ui/kit/createElement';

/** The value that a row shows and changes. */
interface Setting<Value> {
    readonly value: Value;
    set(value: Value): void;
}

interface SliderRange {
    readonly min: number;
    readonly max: number;
    readonly step: number;
}

/** Makes a setting from a field of a record. */
export const fieldOf = <Target, Field extends keyof Target>(
    target: Target,
    field: Field,
    onChange?: () => void,
): Setting<Target[Field]> => ({
    value: target[field],
    set(value) {
        target[field] = value;
        onChange?.();
    },
});

/** Creates a row of settings. Without a control it only shows a text. */
export function createRow(label: string, hint?: string, control?: HTMLElement): HTMLElement {
    const caption = createElement('span', { text: label }, hint && createElement('small', { text: hint }));
    return createElement(control ? 'label' : 'div', { className: 'silver-setting-row' }, caption, control);
}

export function createSwitchRow(label: string, setting: Setting<boolean>, hint?: string): HTMLElement {
    const input = createElement('input', { role: 'switch', label, attributes: { type: 'checkbox' } });
    input.checked = setting.value;
    input.addEventListener('change', () => setting.set(input.checked));
    return createRow(label, hint, input);
}

export function createSliderRow(label: string, setting: Setting<number>, range: SliderRange): HTMLElement {
    const { value } = setting;
    const input = createElement('input', { label, attributes: { type: 'range', ...range, value } });
    const output = createElement('output', { text: String(value) });
    input.addEventListener('input', () => {
        output.textContent = input.value;
        setting.set(input.valueAsNumber);
    });
    return createRow(label, undefined, createElement('div', { className: 'silver-slider' }, input, output));
}

export function createListRow<Value>(
    label: string,
    setting: Setting<Value>,
    choices: readonly (readonly [value: NoInfer<Value>, text: string])[],
    hint?: string,
): HTMLElement {
    const options = choices.map(([value, text]) => new Option(text, String(value)));
    const list = createElement('select', { label }, ...options);
    list.value = String(setting.value);
    list.addEventListener('change', () => setting.set(choices[list.selectedIndex][0]));
    return createRow(label, hint, list);
}
