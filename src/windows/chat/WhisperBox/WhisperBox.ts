import { spans } from '../../../core/state/spans';
import { unansweredTalk } from '../../../player/chat/unansweredTalk';
import { friends } from '../../../player/company/friends';
import { WhisperPreferences } from '../../../preferences/WhisperPreferences';
import { Sound } from '../../../renderer/audio/Sound';
import { UIManager } from '../../../ui/window/UIManager';
import { WhisperWindow } from './WhisperWindow';

const ALARM_SOUND = '\xB9\xF6\xC6\xB0\xBC\xD2\xB8\xAE.wav';
/** New windows open along a diagonal, so that none hides the one before. */
const STAGGER_PX = 20;
const STAGGER_PLACES = 10;

let openedCount = 0;

function openWindow(name: string): WhisperWindow {
    const opened = UIManager.addComponent(new WhisperWindow(name, (text) => WhisperBox.onRequestTalk(name, text)));
    WhisperBox.instances.set(name, opened);
    opened.onHidden(() => {
        WhisperBox.instances.delete(name);
        UIManager.components.delete(opened.name);
        for (const whisper of unansweredTalk.whispers) whisper.isWindowClosed ||= whisper.receiver === name;
    });
    opened.query('.title').textContent = `With ${name}${WhisperBox.isFriend(name) ? ' (Friend)' : ''}`;
    const { x, y } = WhisperBox.preferences;
    const offset = (openedCount++ % STAGGER_PLACES) * STAGGER_PX;
    opened.ui?.css({ left: x + offset, top: y + offset });
    opened.append();
    return opened;
}

/** The windows for whispers, one for each partner. */
export const WhisperBox = {
    /** The open windows, by partner. */
    instances: new Map<string, WhisperWindow>(),

    preferences: WhisperPreferences,

    /** Sends what the player has typed in a window. */
    onRequestTalk: (_name: string, _text: string): void => {},

    /** Closes what is left open. */
    init(): void {
        WhisperBox.clearAll();
    },

    clearAll(): void {
        for (const opened of WhisperBox.instances.values()) opened.remove();
    },

    isOpen: (name: string): boolean => WhisperBox.instances.has(name),

    isFriend(name: string): boolean {
        return friends.has(name);
    },

    /** Brings a partner's window to the front; with `alarm`, one that has to be opened may make a sound. */
    show(name: string, alarm = false): WhisperWindow {
        const opened = WhisperBox.instances.get(name);
        if (opened) {
            opened.ui?.show();
            opened.focus();
            return opened;
        }
        if (alarm && WhisperBox.preferences.alarm1to1) Sound.play(ALARM_SOUND);
        return openWindow(name);
    },

    addText(name: string, text: string, color = '#ffffff'): void {
        (WhisperBox.instances.get(name) ?? WhisperBox.show(name, true)).addLine(text, color);
    },
};

spans.stay.onEnd(() => WhisperBox.clearAll());
