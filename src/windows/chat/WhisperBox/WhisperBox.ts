import { Emitter } from '../../../core/Emitter';
import { spans } from '../../../core/state/spans';
import { unansweredTalk } from '../../../player/chat/unansweredTalk';
import { friends } from '../../../player/company/friends';
import { WhisperPreferences } from '../../../preferences/WhisperPreferences';
import { Sound } from '../../../renderer/audio/Sound';
import { openBeneath } from '../../../ui/window/layers';
import { UIManager } from '../../../ui/window/UIManager';
import { WhisperWindow } from './WhisperWindow';

const ALARM_SOUND = '\xB9\xF6\xC6\xB0\xBC\xD2\xB8\xAE.wav';
/** New windows open along a diagonal, so that none hides the one before. */
const STAGGER_PX = 20;
const STAGGER_PLACES = 10;

/** Unsent lines of closed windows, by partner. */
const drafts = new Map<string, string>();

const read = new Emitter<[name: string]>();

let openedCount = 0;

function createWindow(name: string): WhisperWindow {
    const opened = UIManager.addComponent(new WhisperWindow(name, (text) => WhisperBox.onRequestTalk(name, text)));
    WhisperBox.instances.set(name, opened);
    opened.draft = drafts.get(name) ?? '';
    opened.onHidden(() => {
        drafts.set(name, opened.draft);
        WhisperBox.instances.delete(name);
        UIManager.components.delete(opened.name);
        for (const whisper of unansweredTalk.whispers) whisper.opensNoWindow ||= whisper.receiver === name;
    });
    opened.query('.whisper-container').addEventListener('pointerdown', () => read.emit(name));
    opened.query('.title').textContent = `With ${name}${WhisperBox.isFriend(name) ? ' (Friend)' : ''}`;
    const { x, y } = WhisperBox.preferences;
    const offset = (openedCount++ % STAGGER_PLACES) * STAGGER_PX;
    opened.ui?.css({ left: x + offset, top: y + offset });
    return opened;
}

/** The windows for whispers, one for each partner. */
export const WhisperBox = {
    /** The open windows, by partner. */
    instances: new Map<string, WhisperWindow>(),

    preferences: WhisperPreferences,

    /** Sends what the player has typed in a window. */
    onRequestTalk: (_name: string, _text: string): void => {},

    /** Closes the whisper windows that are still open. */
    init(): void {
        WhisperBox.clearAll();
    },

    clearAll(): void {
        for (const opened of WhisperBox.instances.values()) opened.hide();
    },

    isOpen: (name: string): boolean => WhisperBox.instances.has(name),

    /**
     * Calls a function with a partner's name when the player has read the partner's lines: by opening or pressing their
     * window, or by typing in it when a line arrives.
     */
    onRead: read.on,

    isFriend(name: string): boolean {
        return friends.has(name);
    },

    /** Opens a partner's window for the player, or brings it to the front. What he types next goes to the partner. */
    show(name: string): WhisperWindow {
        const opened = WhisperBox.instances.get(name) ?? createWindow(name);
        opened.show();
        opened.focusField();
        read.emit(name);
        return opened;
    },

    /** Adds a line to a partner's window. A new window opens below the windows in use, and may make a sound. */
    addText(name: string, text: string, color = '#ffffff'): void {
        const known = WhisperBox.instances.get(name);
        const opened = known ?? createWindow(name);
        if (!known) {
            if (WhisperBox.preferences.alarm1to1) Sound.play(ALARM_SOUND);
            openBeneath(() => opened.show());
        }
        opened.addLine(text, color);
        if (opened.isEditableFocused()) read.emit(name);
    },
};

spans.stay.onEnd(() => {
    WhisperBox.clearAll();
    drafts.clear();
});
