/*
 * Prints its arguments to the console if the `development` setting is on; it defaults to off.
 */
import { ConfigStore } from '../core/state/ConfigStore';

export function replayDebugLog(...items: readonly unknown[]): void {
    if (ConfigStore.get('development', false)) console.log(...items);
}
