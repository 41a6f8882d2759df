import { listen } from '../../core/listen';
import type { GUIComponent } from '../window/GUIComponent';
import { holdBack } from '../window/holdBack';
import { Layer } from '../window/layers';

/** Makes the button of a sign that has just been shown over the map work: a double click enters. */
export function startSign(sign: GUIComponent, onEnter: () => void): void {
    const button = sign.query('button');
    sign.whileShown.add(listen(button, 'dblclick', onEnter));
    // A press on the sign must not reach the map, or the character would walk.
    const hold = (event: Event) => {
        event.stopImmediatePropagation();
        event.preventDefault();
    };
    sign.whileShown.add(listen(button, 'mousedown', hold));
    if (!sign._host) return;
    sign._host.style.zIndex = String(Layer.SIGNS);
    // A sign that appears under a finger which taps on the map would be entered at once.
    sign.whileShown.add(holdBack(sign._host));
}
