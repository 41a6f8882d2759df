import { storedValue } from '../../core/state/StoredValue';

const DEFAULT_SENSITIVITY = 100;
const MIN_SENSITIVITY = 60;
const MAX_SENSITIVITY = 140;

/** An event on the window that tells of changed settings. */
export const JOYSTICK_SETTINGS_EVENT = 'hvl-joystick-settings';

export interface JoystickSettings {
    /** Whether the joystick's base moves with a finger that leaves it. */
    readonly mode: 'follow' | 'fixed';
    /**
     * How far the thumb moves for a direction, in percent from 60 to 140. The higher it is, the less far the thumb has
     * to move.
     */
    readonly sensitivity: number;
}

/** Makes valid settings from any stored or given values. */
export function toJoystickSettings({ mode, sensitivity }: { mode?: unknown; sensitivity?: unknown }): JoystickSettings {
    const wanted = Number(sensitivity) || DEFAULT_SENSITIVITY;
    return {
        mode: mode === 'fixed' ? 'fixed' : 'follow',
        sensitivity: Math.max(MIN_SENSITIVITY, Math.min(wanted, MAX_SENSITIVITY)),
    };
}

/** Defaults replace what is missing or damaged. */
function readSettings(text: string | null): JoystickSettings {
    try {
        return toJoystickSettings(JSON.parse(text ?? '{}'));
    } catch {
        return toJoystickSettings({});
    }
}

const stored = storedValue('hvl-touch-joystick-v1', readSettings, JSON.stringify);

export const loadJoystickSettings = (): JoystickSettings => stored.get();

/**
 * Changes some settings and stores them. If a joystick is in use, it is released, and the next press uses the new
 * settings.
 */
export function saveJoystickSettings(changes: Partial<JoystickSettings>): JoystickSettings {
    const settings = toJoystickSettings({ ...stored.get(), ...changes });
    stored.set(settings);
    window.dispatchEvent(new Event(JOYSTICK_SETTINGS_EVENT));
    return settings;
}
