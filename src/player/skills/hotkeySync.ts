import { Emitter } from '../../core/Emitter';
import { hasFeature } from '../../core/state/features';
import { PreferenceStore } from '../../core/state/PreferenceStore';
import { Session } from '../../core/state/Session';
import { type FormAnswer, listAccountFields, postForm } from '../../network/postForm';
import {
    type Binding,
    getEffectiveBinding,
    ShortCutControls,
    type ShortCutEntry,
} from '../../preferences/ShortCutControls';
import { getSlotEntryName, SLOT_COUNT } from './Hotkey';

const MACRO_COUNT = 10;
const LAST_KEY_CODE = 255;

/** The web service's answer. It may be damaged, so every field is checked before use. */
type ReceivedPayload = {
    data?: { EmotionHotkey?: unknown; UserHotkey_V2?: { SkillBar_1Tab?: unknown } | null } | null;
} | null;

/**
 * The keys that the service has, as JSON text by account, so that the same keys aren't sent again. Until it has
 * answered, these are the keys on this device, so that only changes of them are sent.
 */
const knownTexts = new Map<string, string>();
/**
 * The keys that the service has not got yet, as JSON text by account. They are no setting: a recording that starts while
 * they are being sent must not bring them back.
 */
const unsentKeys = PreferenceStore.get('UnsentKeys', { byAccount: {} as Record<string, string | undefined> }, 1, false);
/** The accounts whose keys are being sent. */
const sending = new Set<string>();
/** The newest request for keys; answers to older ones are ignored. */
let currentLoad: object | undefined;

const loaded = new Emitter();
/** Tells when the service's keys have been written into the key table. */
export const onHotkeysLoaded = loaded.on;

const hasService = () => hasFeature('webService') && Boolean(Session.WebToken);
const toAccount = ({ AID, WorldName }: ReturnType<typeof listAccountFields>) => `${AID}@${WorldName}`;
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

/**
 * Writes the received keys and emotions into the key table. If the table belongs to another account, its slot keys and
 * emotions are removed first, or they would be saved for this account.
 */
function applyHotkeyPayload(payload: ReceivedPayload, account: string): void {
    const isOthers = ShortCutControls.account !== undefined && ShortCutControls.account !== account;
    const ownBinding = ({ cust }: ShortCutEntry): Binding | false => !isOthers && cust;
    ShortCutControls.account = account;
    for (const entry of Object.values(ShortCutControls.ShortCuts)) {
        if (isOthers && entry?.cust) delete entry.cust.emotion;
    }
    for (let index = 0; isOthers && index < SLOT_COUNT; index++) {
        const entry = ShortCutControls.ShortCuts[getSlotEntryName(index)];
        if (entry) entry.cust = false;
    }
    for (const [position, emotion] of toList(payload?.data?.EmotionHotkey).slice(0, MACRO_COUNT).entries()) {
        if (!emotion) continue;
        const entry = getEntry(`Macro${position + 1}`);
        entry.cust = { ...(ownBinding(entry) || entry.init), emotion };
    }
    for (const slot of toList(payload?.data?.UserHotkey_V2?.SkillBar_1Tab)) {
        if (!isWithin(slot?.index, 0, SLOT_COUNT - 1) || !isWithin(slot.key1, 1, LAST_KEY_CODE)) continue;
        const entry = getEntry(getSlotEntryName(slot.index));
        entry.cust = { ...(ownBinding(entry) || {}), key: slot.key1 };
    }
}

function warnOfFailure(action: 'save' | 'load', answer: FormAnswer): void {
    if (answer.kind === 'refused') console.warn(`Hotkey ${action} returned non-200 status:`, answer.status);
    else if (answer.kind === 'timedOut') console.warn(`Hotkey ${action} timed out`);
    else console.warn(`Hotkey ${action} failed: web-server unreachable`);
}

/** Sends an account's keys until the service has the newest ones, or doesn't take them. */
async function sendUnsent(account: string, fields: ReturnType<typeof listAccountFields>): Promise<void> {
    if (sending.has(account)) return;
    sending.add(account);
    const unsent = unsentKeys.byAccount;
    for (let data = unsent[account]; data !== undefined; data = unsent[account]) {
        const answer = await postForm('/userconfig/save', { ...fields, data });
        if (answer.kind !== 'answered') {
            warnOfFailure('save', answer);
            break;
        }
        console.log('Hotkeys saved to server successfully');
        knownTexts.set(account, data);
        if (unsent[account] === data) delete unsent[account];
    }
    sending.delete(account);
    unsentKeys.save();
}

/**
 * Saves the keys of the hotkey bar to the web service, unless it has them. Until it has answered, they are also noted on
 * this device, and the account's next login sends them again.
 */
export async function saveHotkeys(): Promise<void> {
    if (!hasService()) return;
    const data = JSON.stringify(buildHotkeyPayload());
    const fields = listAccountFields();
    const account = toAccount(fields);
    if (unsentKeys.byAccount[account] === undefined && data === knownTexts.get(account)) return;
    currentLoad = undefined; // the service's older keys must not replace these
    ShortCutControls.account = account;
    unsentKeys.byAccount[account] = data;
    ShortCutControls.save();
    unsentKeys.save();
    await sendUnsent(account, fields);
}

/**
 * Loads the keys from the web service into the key table. If it has not got the last changes, they are sent instead.
 * Returns undefined on servers without this service.
 */
export function loadHotkeys(): Promise<void> | undefined {
    currentLoad = undefined;
    if (!hasService()) return undefined;
    const fields = listAccountFields();
    const load = { account: toAccount(fields) };
    // Another device may have changed the service's keys.
    knownTexts.set(load.account, JSON.stringify(buildHotkeyPayload()));
    const unsent = unsentKeys.byAccount[load.account];
    if (unsent !== undefined) {
        takeHotkeys(unsent, load.account);
        return sendUnsent(load.account, fields);
    }
    currentLoad = load;
    ShortCutControls.account ??= load.account;
    return postForm('/userconfig/load', fields).then(async (answer) => {
        const text = answer.kind === 'answered' ? await answer.body.text() : undefined;
        if (answer.kind !== 'answered') warnOfFailure('load', answer);
        if (load === currentLoad && text !== undefined) takeHotkeys(text, load.account);
    });
}

function takeHotkeys(text: string, account: string): void {
    knownTexts.delete(account);
    try {
        const payload: ReceivedPayload = JSON.parse(text);
        knownTexts.set(account, JSON.stringify(payload));
        applyHotkeyPayload(payload, account);
    } catch (error) {
        console.error('Error parsing server hotkeys:', error);
    }
    loaded.emit();
}
