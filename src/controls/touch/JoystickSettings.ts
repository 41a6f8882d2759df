import { safeStorage } from '../../core/state/StoredValue';

const STORAGE_KEY = 'hvl-touch-joystick-v1';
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

/** Loads the player's settings. Defaults replace what is missing or damaged. */
export function loadJoystickSettings(storage: Pick<Storage, 'getItem'> = safeStorage): JoystickSettings {
    try {
        return toJoystickSettings(JSON.parse(storage.getItem(STORAGE_KEY) ?? '{}'));
    } catch {
        return toJoystickSettings({});
    }
}

/**
 * Changes some settings and stores them. If a joystick is in use, it is released, and the next press uses the new
 * settings.
 */
export function saveJoystickSettings(
    changes: Partial<JoystickSettings>,
    storage: Pick<Storage, 'getItem' | 'setItem'> = safeStorage,
    events: EventTarget = window,
): JoystickSettings {
    const settings = toJoystickSettings({ ...loadJoystickSettings(storage), ...changes });
    try {
        storage.setItem(STORAGE_KEY, JSON.stringify(settings));
    } catch (error) {
        console.warn('[TouchJoystick] The settings are not stored', error);
    }
    events.dispatchEvent(new Event(JOYSTICK_SETTINGS_EVENT));
    return settings;
}
