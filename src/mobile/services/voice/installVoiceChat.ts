/*
 * Connects one voice chat object to the HUD, the window's messages and the end of a stay. The
 * quick button toggles the call but doesn't redraw itself: the chat fires a window event whenever
 * its state is set, and the button is redrawn from that.
 */
import { listen } from '../../../core/listen';
import { spans } from '../../../core/state/spans';
import { Hud } from '../../hud/Hud';
import { HudServices } from '../../hud/HudServices';
import { setIconButton } from '../../kit/HudLineIcons';
import { installSheet } from '../../kit/installSheet';
import { setAttribute } from '../../kit/writeChanges';
import { createVoiceApprover } from './createVoiceApprover';
import { VoiceChat } from './VoiceChat';
import styles from './voice.css?raw';

function showState(button: HTMLElement, isOn: boolean): void {
    setIconButton(button, 'mic', isOn ? 'Voice on — turn off' : 'Voice off — open voice chat', !isOn);
    setAttribute(button, 'aria-pressed', isOn);
}

/** Adds the Voice button and the party's voice chat. Called once, before the HUD is built. */
export function installVoiceChat(): void {
    const voice = new VoiceChat(createVoiceApprover());
    const onButton = (button: HTMLElement) => {
        installSheet(Hud.root, 'hvl-voice-style', styles);
        listen(window, 'hvl-voice-local-state', () => showState(button, voice.isOn()));
        // Fires the state event once, which gives the button its first icon and label. The
        // listener above must already be there to hear it.
        voice.setOn(false);
    };
    HudServices.voice = voice;
    HudServices.quickButtons.push({
        id: 'hvl-voice',
        label: 'Voice',
        icon: 'mic',
        action: () => voice.toggle(),
        onButton,
    });
    listen<MessageEvent>(window, 'message', (event) => voice.hear(event));
    // A hidden page ends the call. Nothing starts it again when the page returns.
    listen(document, 'visibilitychange', () => document.hidden && voice.stop());
    spans.stay.onEnd(() => voice.stop());
}
