/*
 * Offers a volume slider and an on/off box for each entry of `AUDIO_OPTIONS`. `render` makes a row
 * for each group, and `init` finds that row again by its class and puts the two controls in. They
 * read from `AudioPreferences`, but write through the setters of the entry.
 */
import { AudioPreferences } from '../../../preferences/AudioPreferences';
import { Frame } from '../../../ui/kit/Frame';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { AUDIO_OPTIONS } from '../audioOptions';
import { bindSetting } from '../optionControls';
import styles from './SoundOption.css?raw';
import phoneStyles from './SoundOption.phone.css?raw';

class SoundOptionWindow extends GUIComponent {
    readonly frame = new Frame(this, { defaults: { x: 300, y: 300 } });

    override render(): string {
        const rows = AUDIO_OPTIONS.map(
            ({ group, label, message }) =>
                `<div class="row ${group}"><ui-text msg="${message}">${label}</ui-text><label>on</label></div>`,
        );
        return `<div id="SoundOption" class="ui-window">
            <ui-titlebar msg="1485">Sound Settings</ui-titlebar>
            <div class="panel">${rows.join('')}</div>
        </div>`;
    }

    override init(): void {
        for (const { group, label, setVolume, setPlaying } of AUDIO_OPTIONS) {
            const slider = bindSetting({
                name: `${group}.volume`,
                label,
                control: { kind: 'slider', min: 0, max: 100, step: 1 },
                // The preference counts from 0 to 1 and the slider from 0 to 100, so 0.5 is shown
                // as 50 and divided by 100 again when written.
                read: () => AudioPreferences[group].volume * 100,
                write: (percent) => setVolume(Number(percent) / 100),
            });
            const box = bindSetting({
                name: `${group}.play`,
                label: `${label} on`,
                control: { kind: 'checkbox' },
                read: () => AudioPreferences[group].play,
                write: (isOn) => setPlaying(Boolean(isOn)),
            });
            const caption = this.query(`.${group} label`);
            // The slider stays outside the label. The box goes inside it, before the word "on", so
            // that a click on the word switches it too.
            caption.before(slider.element);
            caption.prepend(box.element);
            // The values may have changed while the window was hidden, so both controls read them
            // again at each showing.
            this.onShown(slider.refresh);
            this.onShown(box.refresh);
        }
    }
}

export const SoundOption = UIManager.addComponent(new SoundOptionWindow('SoundOption', styles, { sheet: phoneStyles }));
