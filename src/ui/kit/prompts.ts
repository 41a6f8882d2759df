import { InputBox, type InputType } from '../boxes/InputBox/InputBox';

interface PromptOptions {
    /** Whether the player must answer before closing the box. */
    readonly isPersistent?: boolean;
    /** The item that a box of the type "item" names. */
    readonly itemId?: number;
}

function ask(
    type: InputType,
    preset: string | number | undefined,
    onValue: (value: string | number) => void,
    { isPersistent, itemId }: PromptOptions,
): void {
    InputBox.show();
    InputBox.setType(type, isPersistent, preset, itemId);
    InputBox.onSubmitRequest = (value) => {
        InputBox.hide();
        onValue(value);
    };
}

/** Asks for a whole number and passes it on unchecked. A click beside the box closes it without an answer. */
export function askNumber(
    preset: number | undefined,
    onNumber: (value: number) => void,
    options: PromptOptions & { readonly type?: 'number' | 'price' | 'item' } = {},
): void {
    ask(options.type ?? 'number', preset, (value) => onNumber(Number(value)), options);
}

/**
 * Asks for the number of items to take from a stack. Whoever types more than there are means all of them. For a single
 * item, it calls back at once.
 */
export function askAmount(
    count: number | undefined,
    onAmount: (amount: number) => void,
    options?: Parameters<typeof askNumber>[2],
): void {
    if (count !== undefined && count > 1) askNumber(count, (typed) => onAmount(Math.min(typed, count)), options);
    else onAmount(1);
}

export function askText(
    type: Exclude<InputType, 'number' | 'price' | 'item'>,
    onText: (text: string) => void,
    options: PromptOptions & { readonly preset?: string } = {},
): void {
    ask(type, options.preset, (value) => onText(String(value)), options);
}
