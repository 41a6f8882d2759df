// Adapts the game to the phone: careful first settings, and a frame rate that depends on battery and heat.
import { every } from '../../core/every';
import { listen } from '../../core/listen';
import { safeStorage, storedFlag } from '../../core/state/StoredValue';
import { findPhonePlugins, type WoFilesPlugin } from '../../platform/PhonePlugins';
import {
    applyPerformancePreset,
    buildPerformancePreset,
    crowdMode,
    type PerformancePreset,
    phonePreset,
    renderScale,
} from '../../preferences/MobilePerformancePresets';
import { setDevicePowerState } from '../../renderer/frame/devicePower';
import { LatencyProbe } from '../../renderer/probes/LatencyProbe';

const POWER_POLL_MS = 15_000;
/** Whether the careful first settings were applied on this device. */
const hasBaseline = storedFlag('hvl-4gb-baseline-v1');
const RECOVERED_AT_KEY = 'hvl-renderer-recovered-at';
/** The render scale after the phone had to restart a crashed page. */
const RECOVERY_QUALITY = 60;

interface Battery extends EventTarget {
    readonly charging: boolean;
    readonly level: number;
}

let isPolling = false;

/** Ignores a failure: the game also runs without knowing the power state or an earlier crash. */
const ignore = () => {};

function watchBattery(battery: Battery): void {
    const report = () => setDevicePowerState({ charging: battery.charging, level: battery.level });
    report();
    listen(battery, 'chargingchange', report);
    listen(battery, 'levelchange', report);
}

function startPowerStatePolling(): void {
    if (isPolling) return;
    isPolling = true;
    const phone = findPhonePlugins();
    if (!phone) {
        (navigator as { getBattery?(): Promise<Battery> }).getBattery?.().then(watchBattery, ignore);
        return;
    }
    const poll = () => {
        if (!document.hidden) phone.WoFiles.getPerformanceState().then(setDevicePowerState, ignore);
    };
    poll();
    every(POWER_POLL_MS, poll);
    listen(document, 'visibilitychange', poll);
}

function usePreset(name: 'custom' | 'older', preset: PerformancePreset): void {
    applyPerformancePreset(preset);
    phonePreset.set(name);
    renderScale.set(preset.quality);
    crowdMode.set(preset.mode);
}

/**
 * Sets careful graphics for the first run on a device, as for an older phone. Later runs keep the player's settings.
 */
export function applyPerformanceBaseline(): void {
    startPowerStatePolling();
    LatencyProbe.enabled = true;
    listen(document, 'visibilitychange', () => LatencyProbe.reset());
    if (hasBaseline.get()) return;
    usePreset('older', buildPerformancePreset('older'));
    hasBaseline.set(true);
}

function applyRendererRecoveryPreset(): void {
    usePreset('custom', { ...buildPerformancePreset('older'), quality: RECOVERY_QUALITY });
    safeStorage.setItem(RECOVERED_AT_KEY, String(Date.now()));
}

/** Lowers the settings when the page's last run has crashed. */
export async function recoverFromRendererCrash(plugin: WoFilesPlugin): Promise<void> {
    await plugin
        .consumeRendererRecovery()
        .then(({ recovered }) => recovered && applyRendererRecoveryPreset())
        .catch(ignore);
}
