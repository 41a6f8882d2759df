import { Mobile } from '../controls/touch/Mobile';
import { trackInput } from '../core/input/trackInput';
import { startWindows } from './startWindows';

/** Starts everything that both the online and the offline game need, in this order. */
export function prepareGame(): void {
    trackInput();
    startWindows();
    Mobile.init();
}
