import { trackInput } from '../core/trackInput';
import { Mobile } from '../ui/Mobile';
import { startWindows } from '../ui/startWindows';

/** Starts what every way into the game relies on, in this order, before any of them runs. */
export function prepareGame(): void {
    trackInput();
    startWindows();
    Mobile.init();
}
