import { Mobile } from '../controls/touch/Mobile';
import { trackInput } from '../core/input/trackInput';
import { startWindows } from './startWindows';

/** Starts what every way into the game relies on, in this order, before any of them runs. */
export function prepareGame(): void {
    trackInput();
    startWindows();
    Mobile.init();
}
