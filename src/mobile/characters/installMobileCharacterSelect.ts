import { Renderer } from '../../renderer/frame/Renderer';
import { CharSelectV4 } from '../../windows/login/CharSelect/CharSelect';
import { everyWhileVisible } from '../kit/everyWhileVisible';
import { installSheet } from '../kit/installSheet';
import { CharacterLobby } from './CharacterLobby';
import styles from './characterLobby.css?raw';
import { coverScreen } from './characterScreen';

const KEY_STEPS: Readonly<Partial<Record<string, number>>> = {
    ArrowLeft: -1,
    ArrowUp: -1,
    ArrowRight: 1,
    ArrowDown: 1,
};

const COUNTDOWN_MS = 1000;

const LOW_SCREEN_RULE = `@media (height <= 560px) {
    .charinfo .ok { bottom: 4px; height: 48px; align-content: center; background-size: contain; text-align: center; }
}`;

function buildLobby(wallpaper: string | undefined): void {
    if (!coverScreen(CharSelectV4, 'wo-character-select-style', styles, wallpaper)) return;
    const lobby = new CharacterLobby(CharSelectV4);
    CharSelectV4.getRoot()?.append(lobby.element);
    installSheet(lobby.element.getRootNode() as ShadowRoot, 'mobile-char-layout', LOW_SCREEN_RULE);
    CharSelectV4.onChange(() => lobby.update());
    CharSelectV4.keyFilter = (event) => {
        const step = KEY_STEPS[event.key];
        if (step) lobby.select(CharSelectV4.selectedSlot + step);
        return step !== undefined;
    };
    CharSelectV4.onShown(() => {
        Renderer.render(lobby.draw);
        CharSelectV4.whileShown.add(() => Renderer.stop(lobby.draw));
        CharSelectV4.whileShown.add(everyWhileVisible(COUNTDOWN_MS, lobby.countDown));
    });
}

/** Lays the lobby over the character select. */
export function installMobileCharacterSelect(wallpaper?: string): void {
    CharSelectV4.onBuilt(() => buildLobby(wallpaper));
}
