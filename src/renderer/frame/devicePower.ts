const LOW_BATTERY = 0.15;
const SAVING_FRAME_RATE = 30;
const USUAL_FRAME_RATE = 60;

/** The lowest thermal level at which the device is too hot for full speed. */
export const HOT = 3;

/** The state that the phone or the browser reports. Any field may be missing. */
export interface DevicePowerState {
    readonly powerSave?: boolean;
    readonly charging?: boolean;
    /** The charge of the battery, 0 to 1. */
    readonly level?: number;
    readonly thermal?: number | string;
}

export const devicePower = { isSaving: false, thermalLevel: 0 };

export function setDevicePowerState(state: DevicePowerState = {}): void {
    const { powerSave, charging, level = Infinity, thermal } = state;
    devicePower.isSaving = powerSave === true || (charging !== true && Number.isFinite(level) && level <= LOW_BATTERY);
    devicePower.thermalLevel = Number(thermal) || 0;
}

/** Lowers a frame limit if the device's state requires it; 0 or less means no limit. */
export function capFrameRate(limit: number): number {
    if (!devicePower.isSaving && devicePower.thermalLevel < HOT) return limit;
    return Math.min(SAVING_FRAME_RATE, limit > 0 ? limit : USUAL_FRAME_RATE);
}
