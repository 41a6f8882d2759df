import { swallow } from '../../controls/touch/keepFromMap';
import { recognizePress } from '../../controls/touch/recognizePress';
import { Session } from '../../core/state/Session';
import { Emotions } from '../../db/tables/world/Emotions';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { createElement } from '../../ui/kit/createElement';
import { Emoticons } from '../../windows/chat/Emoticons/Emoticons';
import styles from '../../windows/chat/Emoticons/Emoticons.phone.css?raw';
import { installSheet } from '../kit/installSheet';
import { createEmotionTaps, DOUBLE_TAP_MS, type EmotionTaps } from './createEmotionTaps';

const MARGIN_PX = 8;
const MAX_TYPE = 255;
const HINT = 'Double-tap an emotion to use it.';
const REFUSED_HINT = 'Close any other dialog, then try the emotion again.';

let taps: EmotionTaps | undefined;

const canEmote = () => Session.Playing && !Session.FreezeUI;

/** Asks the server to show an icon's emotion over the player. False when the request wasn't sent. */
function sendEmotion(index: number): boolean {
    const type = Emotions.commands[Emotions.names[index] ?? ''];
    if (!canEmote() || type === undefined || !Number.isInteger(type) || type < 0 || type > MAX_TYPE) return false;
    sendRequest(PACKET.CZ.REQ_EMOTION, { type });
    return true;
}

function wireIcons(root: ShadowRoot, list: HTMLElement, hint: HTMLElement): EmotionTaps {
    const taps = createEmotionTaps();
    let pressed: { readonly icon: EventTarget | null; readonly time: number } | undefined;
    let finger: number | undefined;

    const tap = (icon: HTMLElement, time: number) => {
        for (const other of list.children) other.classList.toggle('selected', other === icon);
        const index = Number(icon.dataset.index);
        if (taps.tap(index, time)) hint.textContent = sendEmotion(index) ? HINT : REFUSED_HINT;
    };
    const press = recognizePress(list, {
        onDown({ target, timeStamp, pointerId }) {
            finger = pointerId;
            // If the press before this one didn't end as a tap, this one can't complete a double tap.
            if (pressed) taps.forget();
            pressed = { icon: target, time: timeStamp };
        },
        onTap({ clientX, clientY, timeStamp }) {
            const icon = root.elementFromPoint(clientX, clientY);
            if (!(icon instanceof HTMLCanvasElement) || icon !== pressed?.icon) return;
            if (timeStamp - pressed.time > DOUBLE_TAP_MS) return;
            pressed = undefined;
            tap(icon, timeStamp);
        },
    });
    // A second finger on the list ends the tap.
    list.addEventListener('pointerdown', ({ pointerId }) => pointerId === finger || press.cancel());
    // Keeps presses from the window's own handlers, which would type the emotion into the chat.
    for (const type of ['mousedown', 'dblclick', 'dragstart']) list.addEventListener(type, swallow, { capture: true });
    return taps;
}

function decorate(root: ShadowRoot): EmotionTaps {
    installSheet(root, 'mobile-emotes-style', styles);
    const hint = createElement('div', { className: 'mobile-emotes-hint', role: 'status', text: HINT });
    const list = Emoticons.query('.content');
    list.before(hint);
    Emoticons.query('.titlebar .text').textContent = 'Emotion List';
    Emoticons.query('.titlebar .close').ariaLabel = 'Close Emotion List';
    const taps = wireIcons(root, list, hint);
    for (const part of Emoticons.queryAll('.close, .navigation')) part.addEventListener('click', taps.forget);
    return taps;
}

/** Shows the emotion window at the left edge, as a list whose icons are used by a double tap. */
export function installTouchEmotionList(): void {
    if (!canEmote()) return;
    Emoticons.prepare();
    const [root, host] = [Emoticons.getRoot(), Emoticons._host];
    if (!root || !host) return;
    taps ??= decorate(root);
    taps.forget();
    Emoticons.show();
    const top = Math.max(MARGIN_PX, Math.round((window.innerHeight - host.offsetHeight) / 2));
    Emoticons.ui?.css({ left: MARGIN_PX, top });
}
