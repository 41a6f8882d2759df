import { Disposables } from '../../core/Disposables';
import { Hud } from '../../mobile/hud/Hud';
import { installSheet } from '../../mobile/kit/installSheet';
import { listCardLayouts } from '../../mobile/shell/installMobileHudShell';
import type { ReplayPlayer } from '../ReplayPlayer';
import { guardGame } from './guardGame';
import hidingStyles from './hideControls.css?raw';
import { PlaybackBar } from './PlaybackBar';
import { steerByPad } from './steerByPad';

/** Takes away the controls that make no sense in a recording, for as long as the bar is there. */
function hideControls(root: ShadowRoot | undefined): void {
    if (root) installSheet(root, 'hvl-watching-style', hidingStyles);
}

/** Replaces the game's controls by those for watching a recording. Returns a function that restores them. */
export function openControls(player: ReplayPlayer, leave: () => void): () => void {
    const owned = new Disposables();
    hideControls(Hud.root);
    for (const card of listCardLayouts()) owned.add(card.onBuilt(() => hideControls(card.getRoot())));
    const bar = new PlaybackBar(player, leave);
    owned.add(() => bar.dispose());
    owned.add(guardGame(bar));
    owned.add(steerByPad(bar));
    return () => owned.dispose();
}
