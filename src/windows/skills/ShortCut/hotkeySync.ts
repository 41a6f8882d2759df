import { PACKETVER } from '../../../core/state/PACKETVER';
import { Session } from '../../../core/state/Session';
import { type FormAnswer, listAccountFields, postForm } from '../../../network/postForm';
import {
    type Binding,
    getEffectiveBinding,
    ShortCutControls,
    type ShortCutEntry,
} from '../../../preferences/ShortCutControls';
import { getSlotEntryName, SLOT_COUNT } from './Hotkey';

const FIRST_DATE = 20170315;
const MACRO_COUNT = 10;
const LAST_KEY_CODE = 255;

/** Nothing in it is taken on trust. */
type ReceivedPayload = {
    data?: { EmotionHotkey?: unknown; UserHotkey_V2?: { SkillBar_1Tab?: unknown } | null } | null;
} | null;

/** What the service held at this login, as JSON. */
let loadedText: string | undefined;

const hasService = () => PACKETVER.value >= FIRST_DATE && Boolean(Session.WebToken);
const toList = (value: unknown) => (Array.isArray(value) ? value : []);
const isWithin = (value: number, min: number, max: number) => Number.isInteger(value) && value >= min && value <= max;

function getEntry(name: string): ShortCutEntry {
    const entry = ShortCutControls.ShortCuts[name];
    if (!entry) throw new Error(`The key table has no entry "${name}"`);
    return entry;
}

function buildHotkeyPayload() {
    const { ShortCuts } = ShortCutControls;
    const EmotionHotkey: number[] = [];
    for (let position = 0; position < MACRO_COUNT; position++) {
        const { emotion }: Binding = ShortCuts[`Macro${position + 1}`]?.cust || {};
        if (emotion) EmotionHotkey[position] = emotion;
    }
    const entries = Array.from({ length: SLOT_COUNT }, (_, index) => ShortCuts[getSlotEntryName(index)]);
    const SkillBar_1Tab = entries.flatMap((entry, index) =>
        entry ? [{ desc: `Skill ${index + 1}`, index, key1: getEffectiveBinding(entry)?.key ?? 0, key2: 0 }] : [],
    );
    return { Type: 1, data: { EmotionHotkey, UserHotkey_V2: { SkillBar_1Tab } } };
}

function applyHotkeyPayload(payload: ReceivedPayload): void {
    for (const [position, emotion] of toList(payload?.data?.EmotionHotkey).slice(0, MACRO_COUNT).entries()) {
        if (!emotion) continue;
        const entry = getEntry(`Macro${position + 1}`);
        entry.cust = { ...(entry.cust || entry.init), emotion };
    }
    for (const slot of toList(payload?.data?.UserHotkey_V2?.SkillBar_1Tab)) {
        if (!isWithin(slot?.index, 0, SLOT_COUNT - 1) || !isWithin(slot.key1, 1, LAST_KEY_CODE)) continue;
        const entry = getEntry(getSlotEntryName(slot.index));
        entry.cust = { ...(entry.cust || {}), key: slot.key1 };
    }
}

function warnOfFailure(action: 'save' | 'load', answer: FormAnswer): void {
    if (answer.kind === 'refused') console.warn(`Hotkey ${action} returned non-200 status:`, answer.status);
    else if (answer.kind === 'timedOut') console.warn(`Hotkey ${action} timed out`);
    else console.warn(`Hotkey ${action} failed: web-server unreachable`);
}

/** Sends the bar's keys to the web service, unless it has them. */
export async function saveHotkeys(): Promise<void> {
    if (!hasService()) return;
    const data = JSON.stringify(buildHotkeyPayload());
    if (data === loadedText) return;
    const answer = await postForm('/userconfig/save', { ...listAccountFields(), data });
    if (answer.kind === 'answered') console.log('Hotkeys saved to server successfully');
    else warnOfFailure('save', answer);
}

/** Writes the keys that the web service holds into the key table; undefined where there is no such service. */
export function loadHotkeys(): Promise<void> | undefined {
    // What another account or world held says nothing of this one.
    loadedText = undefined;
    return hasService() ? postForm('/userconfig/load', listAccountFields()).then(takeAnswer) : undefined;
}

async function takeAnswer(answer: FormAnswer): Promise<void> {
    if (answer.kind !== 'answered') return warnOfFailure('load', answer);
    try {
        const payload: ReceivedPayload = JSON.parse(await answer.body.text());
        loadedText = JSON.stringify(payload);
        applyHotkeyPayload(payload);
    } catch (error) {
        console.error('Error parsing server hotkeys:', error);
    }
}
