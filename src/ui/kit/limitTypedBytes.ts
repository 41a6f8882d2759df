import { listen } from '../../core/listen';
import { countBytes, cutToBytes } from '../../core/text/formatText';

type TextField = HTMLInputElement | HTMLTextAreaElement;

/** Whether the text was too long before the current change. A text from the server can be. */
let wasTooLong = false;

function findField(event: Event): TextField | undefined {
    const [field] = event.composedPath();
    return field instanceof HTMLElement && field.dataset.maxBytes ? (field as TextField) : undefined;
}

/** While a word is being composed on a keyboard, a change to the text would break it off. */
const isComposing = (event: Event) => event instanceof InputEvent && event.isComposing;

const isTooLong = ({ value, dataset }: TextField) => countBytes(value) > Number(dataset.maxBytes);

/** Takes back what was typed beyond the limit. If the text was too long before, its end is cut instead. */
function cut(field: TextField): void {
    const { value, dataset } = field;
    const caret = field.selectionEnd ?? value.length;
    const rest = wasTooLong ? '' : value.slice(caret);
    const kept = cutToBytes(value.slice(0, value.length - rest.length), Number(dataset.maxBytes) - countBytes(rest));
    field.value = kept + rest;
    const newCaret = Math.min(caret, kept.length);
    field.setSelectionRange(newCaret, newCaret);
}

/**
 * Lets fields with `data-max-bytes` take no more than their packet holds, on the whole page. Must be called before any
 * window reads what was typed.
 */
export function limitTypedBytes(): void {
    const onBegin = (event: Event) => {
        const field = findField(event);
        if (field && !isComposing(event)) wasTooLong = isTooLong(field);
    };
    const onChange = (event: Event) => {
        const field = findField(event);
        if (field && !isComposing(event) && isTooLong(field)) cut(field);
    };
    for (const type of ['beforeinput', 'compositionstart']) listen(window, type, onBegin, { capture: true });
    for (const type of ['input', 'compositionend']) listen(window, type, onChange, { capture: true });
}
