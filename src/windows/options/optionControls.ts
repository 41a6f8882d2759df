import { saveRecord } from '../../ui/kit/placement';

type OptionValue = boolean | number | string;

export type OptionControl =
    | { readonly kind: 'checkbox' }
    /** The field stores the chosen entry of `values`, or the choice's index if there are no `values`. */
    | { readonly kind: 'select'; readonly choices: readonly string[]; readonly values?: readonly (number | string)[] }
    | { readonly kind: 'slider'; readonly min: number; readonly max: number; readonly step: number };

/** A row of a table of options. */
export interface Option<Fields> {
    readonly label: string;
    readonly field: keyof Fields & string;
    readonly control: OptionControl;
    /** Called when the field has been changed and saved. */
    readonly action?: () => void;
}

/** An option that is not simply a field of a record. */
interface Setting {
    readonly name: string;
    readonly label: string;
    readonly control: OptionControl;
    read(): unknown;
    write(value: OptionValue): void;
}

export interface BoundControl {
    readonly element: HTMLElement;
    /** Shows the stored value. */
    refresh(): void;
}

function createControl(control: OptionControl): HTMLInputElement | HTMLSelectElement {
    if (control.kind === 'select') {
        const select = document.createElement('select');
        const { choices, values } = control;
        select.append(...choices.map((choice, index) => new Option(choice, String(values?.[index] ?? index))));
        return select;
    }
    const { kind, ...range } = control;
    return Object.assign(document.createElement('input'), { type: kind === 'slider' ? 'range' : kind }, range);
}

export function bindSetting({ name, label, control, read, write }: Setting): BoundControl {
    const element = Object.assign(createControl(control), { name, ariaLabel: label });
    const box = element instanceof HTMLInputElement && control.kind === 'checkbox' ? element : undefined;
    const values = control.kind === 'select' ? control.values : undefined;
    element.addEventListener('change', () => {
        write(box?.checked ?? values?.find((value) => String(value) === element.value) ?? Number(element.value));
    });
    const refresh = () => {
        if (box) box.checked = Boolean(read());
        else element.value = String(read());
    };
    return { element, refresh };
}

/** A control that stores every change in a field of a preference record. */
export function bindOption<Fields extends Parameters<typeof saveRecord>[0]>(
    record: Fields,
    { label, field, control, action }: Option<Fields>,
): BoundControl {
    return bindSetting({
        name: field,
        label,
        control,
        read: () => record[field],
        write(value) {
            Object.assign(record, { [field]: value });
            saveRecord(record);
            action?.();
        },
    });
}
